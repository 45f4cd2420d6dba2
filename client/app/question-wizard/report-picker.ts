/*
 * Wraps the shared file picker for one item of a question's medical files and logs additions and
 * removals. The parent owns the upload list and passes it in, together with the kind and the
 * position that determine the field's id and the logged data. A chosen file goes to the upload
 * list first and is logged only if the list accepts it.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { hasType } from '@app/services/uploads/file-checks';
import { FilePicker } from '@app/services/uploads/file-picker';
import type { FileUploads } from '@app/services/uploads/file-uploads';
import { MAX_ATTACHMENT_SIZE_MB } from '@model/tables/question-kinds';

/**
 * The keys are also the type of the `kind` input, so a kind added here becomes valid there and
 * needs both event names.
 */
const events = {
  'medical report': { added: 'AddMedicalTestReport', removed: 'RemoveMedicalTestReport' },
  'medical imagistic': { added: 'AddMedicalImagisticFile', removed: 'RemoveMedicalImagisticFile' },
};

/** Uploads the pages of a medical report, as pictures or PDF files. */
@Component({
  selector: 'report-picker',
  template: `
    <file-picker
      [fieldId]="kind().replace(' ', '-') + '-file-' + index()"
      [uploads]="uploads()"
      [label]="'Adaugă fișier' | i18n"
      [labelForMore]="'Adaugă încă un fișier' | i18n"
      [counted]="('fișiere!' | i18n) + ' ' + ('Mai multe pagini încap într-un singur PDF.' | i18n)"
      tooLarge="{{ 'Mărimea fișierelor nu trebuie să depășească' | i18n }} {{ largest }}MB!"
      (chosen)="add($event)"
      (removed)="trackRemoved($event)"
    />
  `,
  imports: [TranslatePipe, FilePicker],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReportPicker {
  private readonly analytics = inject(AnalyticsService);

  protected readonly largest = MAX_ATTACHMENT_SIZE_MB;

  readonly uploads = input.required<FileUploads>();
  readonly kind = input.required<keyof typeof events>();
  /**
   * Starts at 0: the first item of kind "medical report" gets the field id
   * "medical-report-file-0", but is logged as item 1.
   */
  readonly index = input.required<number>();

  protected async add(file: File): Promise<void> {
    // The types named in `supported` are plain text and don't follow from `isAccepted`, so the two
    // have to be changed together.
    const accepted = {
      isAccepted: hasType('image/png', 'image/jpeg', 'application/pdf'),
      supported: `${this.kind() === 'medical report' ? 'fișiere' : 'imagini'} de tipul PNG, JPEG sau PDF`,
      kind: this.kind(),
    };
    if (!(await this.uploads().add(file, accepted))) return;
    // Read after the wait, so it is the length of the list at that moment. With two files in the
    // list of the item at index 1, the log says item 2, file 2.
    const count = this.uploads().items().length;
    this.analytics.log(
      events[this.kind()].added,
      analyticsAction`{ item: ${this.index() + 1}, file: ${count} }`,
    );
  }

  protected trackRemoved(file: number): void {
    const newSize = this.uploads().items().length;
    // The picker passes a position that starts at 0, so removing the third file is logged as file
    // 3.
    this.analytics.log(
      events[this.kind()].removed,
      analyticsAction`{ item: ${this.index() + 1}, file: ${file + 1}, newSize: ${newSize} }`,
    );
  }
}
