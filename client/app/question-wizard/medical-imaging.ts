import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { told } from '@app/services/told-fields';
import { AcceptedFiles, fileCheck, hasType, MEGABYTE } from '@app/services/uploads/file-checks';
import { FilePicker } from '@app/services/uploads/file-picker';
import type { MedicalTestSubtype } from '@model/records/medical-test';
import { MAX_ATTACHMENT_SIZE_GB } from '@model/tables/question-kinds';
import { InterpretationChoice } from './interpretation-choice';
import { MedicalImagisticRow, MOST_LINK_INFO_CHARS } from './interpretation-rows';
import { ReportPicker } from './report-picker';

const archives: AcceptedFiles = {
  isAccepted: hasType(
    'application/zip',
    'application/x-zip-compressed',
    'application/x-rar-compressed',
    'application/x-7z-compressed',
  ),
  supported: 'arhive de tipul ZIP, RAR sau 7z',
  largest: MAX_ATTACHMENT_SIZE_GB * 1024 * MEGABYTE - 1,
  largestName: `${MAX_ATTACHMENT_SIZE_GB}GB`,
  kind: 'arhivă imagistică medicală',
};

/** Medical imaging that the doctor is to interpret, segment by segment. */
@Component({
  selector: 'medical-imaging',
  templateUrl: './medical-imaging.html',
  styleUrl: './interpretation-row.css',
  styles: `
    .modes {
      display: grid;
      grid-template-columns: 1fr auto 1fr;
      gap: 0.5rem;
      align-items: center;
    }
    .modes > .button {
      margin: 0;
      padding-inline: 0.5rem;
    }
  `,
  imports: [
    BilingualPipe,
    FilePicker,
    FormField,
    InterpretationChoice,
    ReactiveFormsModule,
    ReportPicker,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MedicalImaging {
  private readonly analytics = inject(AnalyticsService);
  private readonly checked = fileCheck();
  protected readonly mostLinkInfo = MOST_LINK_INFO_CHARS;

  readonly row = input.required<MedicalImagisticRow>();
  /** The row's place, from 0. */
  readonly at = input.required<number>();
  readonly isChecked = input.required<boolean>();

  protected async addArchive(chosen: File): Promise<void> {
    const file = await this.checked(chosen, archives);
    if (!file || !(await this.row().archives.add(file))) return;
    this.analytics.log('AddMedicalImagisticArchive', told`{ item: ${this.at() + 1} }`);
  }

  protected tellRemovedArchive(): void {
    this.analytics.log(
      'RemoveMedicalImagisticArchive',
      told`{ item: ${this.at() + 1}, file: 1, newSize: 0 }`,
    );
  }

  protected toggleSegment(segment: MedicalTestSubtype): void {
    const row = this.row();
    row.toggleSegment(segment);
    row
      .value()
      .medicalImagisticSubtype?.forEach(({ name }) =>
        this.analytics.log(
          'ChangeImagerySubtype',
          told`{ item: ${this.at() + 1}, subtype: ${{ subtype: name?.ro.toLowerCase() }} }`,
        ),
      );
  }
}
