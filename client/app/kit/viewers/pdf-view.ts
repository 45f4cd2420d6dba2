import { ChangeDetectionStrategy, Component, inject, input, viewChild } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { mediaUrl } from '@app/kit/attachments/question-media';
import type { QuestionFile } from '@model/records/question';
import { FileDialog } from './file-dialog';

/** Shows one PDF document attached to a question. */
@Component({
  selector: 'pdf-view',
  template: `<file-dialog />`,
  imports: [FileDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PdfViewComponent {
  private readonly translate = inject(TranslateService);
  private readonly dialog = viewChild.required(FileDialog);

  /** What a saved document is called, before its number; translated already. */
  readonly savedAs = input<string>();

  /** `fileNumber` counts from 1; the document is read from the given question's own folder. */
  open(fileNumber: number, file: QuestionFile, questionId: string): void {
    this.dialog().open({
      title: `${this.translate.instant('Fișier')} ${fileNumber}`,
      address: mediaUrl(questionId, file.uuid),
      fileName: `${this.savedAs() ?? this.translate.instant('fisier')}-${fileNumber}.pdf`,
      type: 'application/pdf',
    });
  }
}
