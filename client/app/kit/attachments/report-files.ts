/*
 * Shows the files of a medical report in an attachment grid, whichever format they are stored in.
 * Both inputs are converted before they reach the grid, which handles only the newer file shape.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import type { OlderMedicalTestFile, Question, QuestionFile } from '@model/records/question';
import { AttachmentGridComponent } from './attachment-grid';
import { folderOf } from './question-media';

/**
 * `{ fileId: 'old.jpg', fileType: 'jpg' }` becomes `{ uuid: 'old.jpg', type: undefined }`. Only
 * "pdf" is translated to a MIME type.
 */
const asQuestionFile = (file: QuestionFile | OlderMedicalTestFile): QuestionFile =>
  'fileId' in file
    ? { uuid: file.fileId, type: file.fileType === 'pdf' ? 'application/pdf' : undefined }
    : file;

@Component({
  selector: 'report-files',
  template: `<attachment-grid areReports [files]="reports()" [folder]="folder()" />`,
  imports: [AttachmentGridComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReportFilesComponent {
  readonly question = input.required<Question>();
  /**
   * The parent must bind this, but the value may be undefined, which gives an empty grid.
   */
  readonly files = input.required<readonly (QuestionFile | OlderMedicalTestFile)[] | undefined>();

  protected readonly reports = computed(() => (this.files() ?? []).map(asQuestionFile));
  protected readonly folder = computed(() => folderOf(this.question()));
}
