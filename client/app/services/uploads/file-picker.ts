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
  signal,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { PdfDocumentComponent } from '@app/kit/pdf/pdf-document';
import { absoluteUrl } from '@model/deployment';
import { MAX_ATTACHMENTS } from '@model/tables/question-kinds';
import { takeChosenFile } from './chosen-file';
import type { FileUploads, Upload } from './file-uploads';

let pickers = 0;

/** Shows uploaded files with their progress, and a button to add more. Projected content appears above this button. */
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
  /** The button's text, already translated. `labelForMore` replaces `label` once there is a file. */
  readonly label = input.required<string>();
  readonly labelForMore = input('');
  /** The number of files listed above this component. This component continues their numbering. */
  readonly before = input(0);
  /** The name below each file. The default is "Fișier". */
  readonly caption = input('');
  readonly max = input(MAX_ATTACHMENTS);
  /** The end of the message "Ai atins limita maximă de 5 …", already translated, such as "imagini!". */
  readonly counted = input('');
  /** Error message for a file that is too large, already translated. */
  readonly tooLarge = input('');
  readonly fieldId = input(`file-picker-${++pickers}`);
  readonly progressId = input<string>();
  readonly accept = input('');

  /** Emits the chosen file. The parent checks and uploads it. */
  readonly chosen = output<File>();
  /** Emits the index of the removed file. */
  readonly removed = output<number>();

  protected readonly items = computed(() => this.uploads().items());
  protected readonly announcement = linkedSignal<readonly Upload[], string>({
    source: this.items,
    computation: (items, before) => {
      const changed = items.findIndex(
        ({ uuid, state }) => before?.source.find((item) => item.uuid === uuid)?.state !== state,
      );
      // Don't announce files that were already in the list when the component was created.
      if (!before || items.length < before.source.length) return '';
      if (changed < 0) return before.value;
      const text = { uploading: 'Se încarcă', stored: 'S-a încărcat', failed: '' }[items[changed]!.state];
      return text && `${this.translate.instant(text)} ${this.nameOf(changed)}`;
    },
  });
  protected readonly retriedId = signal('');
  protected readonly isFull = computed(() => this.items().length >= this.max());

  constructor() {
    const count = computed(() => this.items().length);
    // Each new file pushes the button down: keep a focused button on screen.
    afterRenderEffect(() => {
      const chooser = count() ? document.activeElement : null;
      if (chooser?.id === this.fieldId()) chooser.nextElementSibling!.scrollIntoView({ block: 'nearest' });
    });
  }

  protected nameOf(at: number): string {
    const caption = this.caption() || this.translate.instant('Fișier');
    const numbered = this.max() > 1 ? `${caption} ${this.before() + at + 1}` : caption;
    const { type, name } = this.items()[at]!;
    return type === 'application/pdf' && name ? `${numbered}: ${name}` : numbered;
  }

  protected choose(chooser: HTMLInputElement): void {
    const file = takeChosenFile(chooser);
    if (file) this.chosen.emit(file);
  }

  protected remove({ uuid }: Upload, at: number): void {
    this.uploads().remove(uuid);
    this.removed.emit(at);
  }

  protected address({ uuid, type }: Upload): string {
    const folder = this.uploads().folder();
    // For a question's pictures, use the small versions in the storage.
    const small = folder.replace(/^questions/, 'questions/150x150');
    return absoluteUrl(`media/${type === 'application/pdf' ? folder : small}/${uuid}`);
  }
}
