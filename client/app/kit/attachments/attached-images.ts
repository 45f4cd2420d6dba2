import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ImageViewComponent } from '@app/kit/viewers/image-view';
import { PdfViewComponent } from '@app/kit/viewers/pdf-view';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import type { Question, QuestionAnswer, QuestionFile } from '@model/records/question';
import { AttachmentGridComponent, isPdf, NumberedFile } from './attachment-grid';
import { isFollowUp, mediaFolder } from './question-media';

/** The files of a question or, with `questionId`, of one of its answers. Without files it draws nothing. */
@Component({
  selector: 'attached-images',
  host: { class: 'attachments' },
  template: `
    @if (files().length) {
      <h3>{{ (containsStrictlyImages() ? 'Imagini atașate' : 'Fișiere atașate') | i18n }}</h3>
      @if (folder(); as folder) {
        <attachment-grid
          [files]="files()"
          [folder]="folder"
          [loading]="isLoading()"
          [removable]="userIsAdmin()"
          (opened)="open($event)"
          (removed)="removeImageByAdmin($event)"
        />
      }
      <image-view />
      <pdf-view />
    }
  `,
  imports: [TranslatePipe, AttachmentGridComponent, ImageViewComponent, PdfViewComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AttachedImagesComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly imageView = viewChild.required(ImageViewComponent);
  private readonly pdfView = viewChild.required(PdfViewComponent);

  readonly question = input<Question | null>();
  readonly answer = input<QuestionAnswer | null>();
  readonly questionId = input<string | null>();
  readonly containsStrictlyImages = input(false, { transform: booleanAttribute });
  /** Shows loaders in place of the pictures, from a change on: the value at the start doesn't count. */
  readonly loading = input(false);

  protected readonly isLoading = linkedSignal<boolean, boolean>({
    source: this.loading,
    computation: (loading, before) => !!before && loading,
  });
  protected readonly userIsAdmin = computed(() => this.accounts.role() === 'admin');
  protected readonly files = computed(() => this.question()?.files ?? this.answer()?.files ?? []);
  private readonly id = computed(() => this.questionId() || this.question()?._id);
  protected readonly folder = computed(() => {
    const id = this.id();
    return id && mediaFolder(id, this.question()?.type?.duplicateQuestionId, isFollowUp(this.question()));
  });

  protected open({ file, number }: NumberedFile): void {
    const question = this.question();
    if (isPdf(file)) return this.pdfView().open(number, file, this.folder()!);
    const { duplicateQuestionId } = question?.type ?? {};
    this.imageView().open(
      number,
      file.uuid,
      this.id()!,
      !file.type,
      duplicateQuestionId,
      isFollowUp(question),
      file.type,
    );
  }

  protected removeImageByAdmin({ uuid }: QuestionFile): void {
    void this.connection.call('removeImageByAdmin', this.id()!, uuid);
  }
}
