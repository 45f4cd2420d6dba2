/*
 * Connects the general file picker to the question's shared list of images. Chosen files go
 * through QuestionAttachments, which adds them, and removals are reported to it. The wording
 * switches between files and images with the context, and the projected content shows only once
 * the list has an item.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FilePicker } from '@app/services/uploads/file-picker';
import { MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';
import { QuestionAttachments } from './question-attachments';
import { WizardContext } from './wizard-context';

@Component({
  selector: 'image-picker',
  template: `
    <file-picker
      [fieldId]="fieldId()"
      [uploads]="attachments.images"
      [label]="(takesDocuments() ? 'Adaugă fișier' : 'Adaugă imagine') | i18n"
      [labelForMore]="(takesDocuments() ? 'Adaugă încă un fișier' : 'Adaugă încă o imagine') | i18n"
      [caption]="takesDocuments() ? '' : caption()"
      [counted]="(takesDocuments() ? 'fișiere!' : 'imagini!') | i18n"
      tooLarge="{{ 'Mărimea imaginilor nu trebuie să depășească' | i18n }} {{ largest }}MB!"
      (chosen)="attachments.addImage($event)"
      (removed)="attachments.trackRemovedImage($event)"
    >
      @if (attachments.images.items().length) {
        <ng-content />
      }
    </file-picker>
  `,
  imports: [FilePicker, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImagePicker {
  protected readonly attachments = inject(QuestionAttachments);
  /**
   * Serves only the text about files that are too large; this component compares no sizes itself.
   */
  protected readonly largest = MAX_ATTACHMENT_SIZE_MB;

  readonly fieldId = input.required<string>();
  /**
   * Has no effect while documents are taken, because the template then passes an empty caption.
   */
  readonly caption = input('');
  protected readonly takesDocuments = inject(WizardContext).takesDocuments;
}
