import { ChangeDetectionStrategy, Component, computed, input, viewChild } from '@angular/core';
import { FileViewComponent } from '@app/kit/viewers/file-view';
import { ImageViewComponent } from '@app/kit/viewers/image-view';
import type { OlderMedicalTestFile, Question, QuestionFile } from '@model/records/question';
import { AttachmentGridComponent, isPdf, NumberedFile } from './attachment-grid';
import { folderOf, isFollowUp } from './question-media';

const asQuestionFile = (file: QuestionFile | OlderMedicalTestFile): QuestionFile =>
  'fileId' in file
    ? { uuid: file.fileId, type: file.fileType === 'pdf' ? 'application/pdf' : undefined }
    : file;

/** The medical reports of one test or imaging that a question brings along. */
@Component({
  selector: 'report-files',
  template: `
    <attachment-grid [files]="reports()" [folder]="folder()" (opened)="open($event)" />
    <image-view />
    <file-view />
  `,
  imports: [AttachmentGridComponent, ImageViewComponent, FileViewComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReportFilesComponent {
  private readonly imageView = viewChild.required(ImageViewComponent);
  private readonly fileView = viewChild.required(FileViewComponent);

  readonly question = input.required<Question>();
  readonly files = input.required<readonly (QuestionFile | OlderMedicalTestFile)[] | undefined>();

  protected readonly reports = computed(() => (this.files() ?? []).map(asQuestionFile));
  protected readonly folder = computed(() => folderOf(this.question()));

  protected open({ file, number }: NumberedFile): void {
    const question = this.question();
    const copy = [question.type?.duplicateQuestionId, isFollowUp(question)] as const;
    if (isPdf(file)) this.fileView().open(number, file, question._id, ...copy);
    else this.imageView().open(number, file.uuid, question._id, true, ...copy);
  }
}
