import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { AcceptedFiles, fileCheck, hasType } from '@app/services/uploads/file-checks';
import { FilePicker } from '@app/services/uploads/file-picker';
import type { FileUploads } from '@app/services/uploads/file-uploads';
import { QuestionAttachments } from './question-attachments';

/** Takes the pages of a written report, as pictures or documents. */
@Component({
  selector: 'report-picker',
  template: `
    <file-picker
      [fieldId]="kind().replace(' ', '-') + '-file-' + at()"
      [uploads]="uploads()"
      [folder]="folder"
      [label]="'Adaugă fișier' | i18n"
      [labelForMore]="'Adaugă încă un fișier' | i18n"
      [counted]="'fișiere!' | i18n"
      (chosen)="add($event)"
      (removed)="removed.emit($event)"
    />
  `,
  imports: [TranslatePipe, FilePicker],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReportPicker {
  private readonly isFit = fileCheck();
  protected readonly folder = inject(QuestionAttachments).folder();

  readonly uploads = input.required<FileUploads>();
  /** What is chosen here, for the statistics. */
  readonly kind = input.required<AcceptedFiles['kind']>();
  /** The place of the test or of the imaging among those of the question, from 0. */
  readonly at = input.required<number>();
  readonly added = output();
  readonly removed = output<number>();

  protected async add(file: File): Promise<void> {
    const accepted = {
      isAccepted: hasType('image/png', 'image/jpeg', 'application/pdf'),
      supported: `${this.kind() === 'medical report' ? 'fișiere' : 'imagini'} de tipul PNG, JPEG sau PDF`,
      kind: this.kind(),
    };
    if ((await this.isFit(file, accepted)) && (await this.uploads().add(file))) this.added.emit();
  }
}
