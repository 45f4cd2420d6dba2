/*
 * Brings together the parts of one medical imaging row: its type, segments, source and reports.
 * The row passed in holds all the state, so this component only forwards the patient's choice of
 * segments to it and logs the result.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import type { MedicalTestSubtype } from '@model/records/medical-test';
import { ImagingSource } from './imaging-source';
import { InterpretationChoice } from './interpretation-choice';
import type { MedicalImagisticRow } from './interpretation-rows';
import { ReportPicker } from './report-picker';

@Component({
  selector: 'medical-imaging',
  templateUrl: './medical-imaging.html',
  styleUrl: './interpretation-row.css',
  imports: [BilingualPipe, ImagingSource, InterpretationChoice, ReportPicker, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MedicalImaging {
  private readonly analytics = inject(AnalyticsService);

  readonly row = input.required<MedicalImagisticRow>();
  readonly index = input.required<number>();
  readonly wasSubmitted = input.required<boolean>();

  /**
   * Toggles first and then logs one event for every segment that is selected afterwards, not just
   * for the one that changed. Adding a third segment to two logs three events, and removing the
   * last one logs none. The names are logged in lower-case Romanian.
   */
  protected toggleSegment(segment: MedicalTestSubtype): void {
    const row = this.row();
    row.toggleSegment(segment);
    row
      .value()
      .medicalImagisticSubtype?.forEach(({ name }) =>
        this.analytics.log(
          'ChangeImagerySubtype',
          analyticsAction`{ item: ${this.index() + 1}, subtype: ${{ subtype: name?.ro.toLowerCase() }} }`,
        ),
      );
  }
}
