/*
 * Shows the how-it-works dialog for the video case. The component inherits its doctor selection
 * from HowItWorksBase and adds one computed value, read from the selected doctor's record. It
 * leaves that value unformatted and makes ResponseTimePipe available to the template, unlike
 * HowItWorksComponent, which works out its estimate in the class.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ResponseTimePipe } from '@app/pipes/response-time.pipe';
import { ChooseDoctorStep } from './choose-doctor-step';
import { DialogStep } from './dialog-step';
import { HowItWorksBase } from './how-it-works-base';
import { HowItWorksDialog } from './how-it-works-dialog';
import { ValueTable } from './value-table';

/**
 * With OnPush, the view refreshes when a signal read by the template changes, so values derived
 * from the doctor belong in computed fields and not in plain ones set at construction.
 */
@Component({
  selector: 'how-it-works-video',
  templateUrl: './how-it-works-video.html',
  imports: [TranslatePipe, ResponseTimePipe, ChooseDoctorStep, DialogStep, HowItWorksDialog, ValueTable],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HowItWorksVideoComponent extends HowItWorksBase {
  /**
   * Every step of the path is optional, so the result is undefined while no doctor is loaded, or
   * when the doctor has no profile, no badges or no fastResponses badge. The template therefore
   * has to cope with a missing value.
   */
  protected readonly meanResponseTime = computed(
    () => this.doctor()?.doctorProfile?.badges?.fastResponses?.meanResponseTime,
  );
}
