import { DecimalPipe } from '@angular/common';
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { PdfDocumentComponent } from '@app/kit/pdf/pdf-document';
import { absoluteUrl } from '@model/deployment';
import { MAX_ATTACHMENTS } from '@model/tables/question-kinds';
import type { FileUploads, Upload } from './file-uploads';

let pickers = 0;

/**
 * Small pictures of what the user has uploaded, each with its progress and a way to remove it, and the button for more. What
 * is to be read below the pictures is its content.
 */
@Component({
  selector: 'file-picker',
  templateUrl: './file-picker.html',
  styleUrl: './file-picker.css',
  imports: [DecimalPipe, TranslatePipe, PdfDocumentComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FilePicker {
  private readonly translate = inject(TranslateService);

  readonly uploads = input.required<FileUploads>();
  /** What the button says, already translated: at first, and once there is a file. */
  readonly label = input.required<string>();
  readonly labelForMore = input('');
  /** As many files stand above already: the numbers go on from there. */
  readonly before = input(0);
  /** What a file is called under its picture. */
  readonly caption = input('');
  readonly max = input(MAX_ATTACHMENTS);
  /** What is counted, translated, where it is said that no more can be added: "imagini!". */
  readonly counted = input('');
  /** What is said, translated, of a file that reaches the limit. */
  readonly tooLarge = input('');
  readonly fieldId = input(`file-picker-${++pickers}`);
  /** Of the bar, where there is one file at most. */
  readonly progressId = input<string>();
  /** What the device's chooser offers first, as the browser's file field takes it. */
  readonly accept = input('');

  /** One file; whether it may go up is for the owner to check. */
  readonly chosen = output<File>();
  /** The place that the removed file had, from 0. */
  readonly removed = output<number>();

  protected readonly items = computed(() => this.uploads().items());
  /** What is under way, and then that it has arrived, for those who can't see it. Failures are told to everybody. */
  protected readonly news = linkedSignal<readonly Upload[], string>({
    source: this.items,
    computation: (items, before) => {
      const changed = items.findIndex(
        ({ uuid, state }) => before?.source.find((item) => item.uuid === uuid)?.state !== state,
      );
      // What was there from the start is no news.
      if (changed < 0 || !before) return before?.value ?? '';
      const text = { uploading: 'Se încarcă', stored: 'S-a încărcat', failed: '' }[items[changed]!.state];
      return text && `${this.translate.instant(text)} ${this.nameOf(changed)}`;
    },
  });
  protected readonly isFull = computed(() => this.items().length >= this.max());

  constructor() {
    const count = computed(() => this.items().length);
    // Each file pushes the button down that the user may press next.
    afterRenderEffect(() => {
      const chooser = count() ? document.activeElement : null;
      if (chooser?.id === this.fieldId()) chooser.nextElementSibling!.scrollIntoView({ block: 'nearest' });
    });
  }

  protected nameOf(at: number): string {
    const name = this.caption() || this.translate.instant('Fișier');
    return this.max() > 1 ? `${name} ${this.before() + at + 1}` : name;
  }

  protected choose(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    // The same file can be chosen again.
    chooser.value = '';
    if (file) this.chosen.emit(file);
  }

  protected remove({ uuid }: Upload, at: number): void {
    this.uploads().remove(uuid);
    this.removed.emit(at);
  }

  protected address({ uuid, type }: Upload): string {
    const folder = this.uploads().folder();
    // The pictures of a question are there in this size too.
    const small = folder.replace(/^questions/, 'questions/150x150');
    return absoluteUrl(`media/${type === 'application/pdf' ? folder : small}/${uuid}`);
  }
}
