/*
 * Wraps a PDF viewer for files attached to questions: `open` works out the media folder from the
 * question's ids and passes it to the viewer with the file.
 */
import { ChangeDetectionStrategy, Component, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { mediaFolder } from '@app/kit/attachments/question-media';
import type { QuestionFile } from '@model/records/question';
import { PdfViewComponent } from './pdf-view';

/** Shows one PDF document of a question's medical tests or imaging, wherever a copied question keeps it. */
@Component({
  selector: 'file-view',
  template: `<pdf-view [savedAs]="'fișier' | i18n" />`,
  imports: [TranslatePipe, PdfViewComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FileViewComponent {
  private readonly viewer = viewChild.required(PdfViewComponent);

  /**
   * A question that isn't a copy can leave out the last two arguments. The view must exist before
   * the first call, because the viewer is a required child.
   */
  open(
    fileNumber: number,
    file: QuestionFile,
    questionId: string,
    duplicateQuestionId: string | null = null,
    isFollowUp = false,
  ): void {
    this.viewer().open(fileNumber, file, mediaFolder(questionId, duplicateQuestionId, isFollowUp));
  }
}
