/*
 * Backs the general how-it-works dialog with a base price, a feature flag and an estimated
 * response time. The selection comes from HowItWorksBase through two signals, the chosen id and
 * the doctor record, and the computed fields here follow them. The estimate is a default for the
 * automatic choice, a calculated value for a doctor with answers, and undefined for the rest.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { featureFlag } from '@app/services/feature-flag';
import { calculateResponseTimeEstimate } from '@model/rules/response-time';
import { DEFAULT_AUTO_RESPONSE_TIME_HOURS } from '@model/tables/limits';
import { DefaultPriceSettings } from '@model/tables/prices';
import { autoDoctor } from '@model/tables/pseudo-doctors';
import { ChooseDoctorStep } from './choose-doctor-step';
import { DialogStep } from './dialog-step';
import { HowItWorksBase } from './how-it-works-base';
import { HowItWorksDialog } from './how-it-works-dialog';
import { ValueTable } from './value-table';

/**
 * The listed imports are what the template may use. ResponseTimePipe is absent because the
 * estimate is already prepared for display in the class.
 */
@Component({
  selector: 'how-it-works',
  templateUrl: './how-it-works.html',
  imports: [TranslatePipe, ChooseDoctorStep, DialogStep, HowItWorksDialog, ValueTable],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HowItWorksComponent extends HowItWorksBase {
  /**
   * Field initializers run while Angular constructs the component, so this call happens inside an
   * injection context. Moving it into a later callback would lose that context.
   */
  protected readonly videoConsultFlag = featureFlag('videoConsultFlag');
  /**
   * Read once at construction from the default settings, so it is the same whichever doctor is
   * selected and doesn't react to a change of selection.
   */
  protected readonly consultationPrice = DefaultPriceSettings.videoConsultationBasePrice;

  /**
   * A missing doctor, profile or activity counts as not having answered, and so does a helped
   * value of 0. With helped at 3 the result is true.
   */
  protected readonly hasAnswered = computed(() => !!this.doctor()?.doctorProfile?.activity?.helped);
  /**
   * Three outcomes are possible: the default hours for the automatic doctor, the human form of the
   * calculated estimate for a doctor who has answered, or undefined. The template must handle
   * undefined as "no estimate to show".
   */
  protected readonly estimate = computed(() => {
    // Checked before the doctor record is touched, because the automatic choice is recognised by
    // its id alone. While it is selected this computed depends on selectedDoctor and not on
    // doctor, so a change of the record doesn't recompute it.
    if (this.selectedDoctor() === autoDoctor._id) return DEFAULT_AUTO_RESPONSE_TIME_HOURS;
    // The fallback to an empty object is needed because destructuring undefined throws. Without a
    // profile, badges is simply undefined.
    const { badges } = this.doctor()?.doctorProfile ?? {};
    // The gate is on answers given, not on the badge: a doctor who has helped someone but has no
    // fastResponses badge still reaches the calculation, with undefined as the mean time.
    return this.hasAnswered()
      ? calculateResponseTimeEstimate(badges?.fastResponses?.meanResponseTime).human
      : undefined;
  });
}
