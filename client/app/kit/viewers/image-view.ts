/*
 * Turns an attachment's number, ids and type into the title, address and download name that the
 * file dialog in its template needs. The component keeps no record of what is shown: each call of
 * `open` hands the child dialog a complete description.
 */
import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { mediaFolder, mediaUrl } from '@app/kit/attachments/question-media';
import { fileKind, savedAs } from '@model/rules/file-types';
import { FileDialog } from './file-dialog';

/** Shows one picture attached to a question; any other file can be saved from here. */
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
    type?: string,
  ): void {
    // Built from both question ids and the follow-up flag, so the caller passes them unresolved.
    const folder = mediaFolder(questionId, duplicateQuestionId, isFollowUp);
    // `isFile` picks the word only, while the extension depends on `type`: number 2 with `isFile`
    // false and an image type gives `imagine-2.jpg` in Romanian.
    const name = `${this.translate.instant(isFile ? 'fisier' : 'imagine')}-${imageNumber}`;
    this.dialog().open({
      title: `${this.translate.instant(isFile ? 'Fișier' : 'Imagine')} ${imageNumber}`,
      address: mediaUrl(folder, fileId, 'default'),
      fileName: fileKind(type) === 'image' ? `${name}.jpg` : savedAs(name, type),
      type,
    });
  }
}
