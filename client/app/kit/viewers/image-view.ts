import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { mediaFolder, mediaUrl } from '@app/kit/attachments/question-media';
import { FileDialog } from './file-dialog';

/** Shows one picture attached to a question. */
@Component({
  selector: 'image-view',
  template: `<file-dialog />`,
  imports: [FileDialog],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImageViewComponent {
  private readonly translate = inject(TranslateService);
  private readonly dialog = viewChild.required(FileDialog);

  /** `imageNumber` counts from 1. */
  open(
    imageNumber: number,
    fileId: string,
    questionId: string,
    isFile = true,
    duplicateQuestionId: string | null = null,
    isFollowUp = false,
  ): void {
    const folder = mediaFolder(questionId, duplicateQuestionId, isFollowUp);
    this.dialog().open({
      title: `${this.translate.instant(isFile ? 'Fișier' : 'Imagine')} ${imageNumber}`,
      address: mediaUrl(folder, fileId, 'default'),
      fileName: `${this.translate.instant(isFile ? 'fisier' : 'imagine')}-${imageNumber}.jpg`,
    });
  }
}
