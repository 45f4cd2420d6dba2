/*
 * Shows one doctor as a row of the list. The template's data derives from the `doctor` input
 * through computed signals, so a new doctor object updates the profile, badges and rating
 * together.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { DisplayCityPipe } from '@app/pipes/display-city.pipe';
import { DoctorProfileStatusTextPipe } from '@app/pipes/doctor-profile-status-text.pipe';
import { LanguageOfPipe } from '@app/pipes/language-of.pipe';
import { ResponseTimePipe } from '@app/pipes/response-time.pipe';
import type { ListedDoctor } from '@model/contract/directory';

@Component({
  selector: 'doctor-row',
  templateUrl: './doctor-row.html',
  styleUrl: './doctor-row.css',
  imports: [
    TranslatePipe,
    KvTooltipDirective,
    DisplayCityPipe,
    DoctorProfileStatusTextPipe,
    LanguageOfPipe,
    ResponseTimePipe,
    DoctorPortrait,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorRow {
  readonly doctor = input.required<ListedDoctor>();
  /** Hides the rating and the response time of doctors without feedback. */
  readonly needsFeedback = input(false);

  protected readonly profile = computed(() => this.doctor().doctorProfile);
  protected readonly badges = computed(() => {
    const badges = this.profile().badges;
    // Badges need `fastResponses` in any case. With `needsFeedback`, they also need
    // `greatFeedback`; otherwise the whole object is withheld, not just the rating.
    const isShown = badges?.fastResponses && (badges.greatFeedback || !this.needsFeedback());
    return isShown ? badges : undefined;
  });
  /**
   * A whole percentage: a ratio of 0.956 gives 96. Hidden badges or missing feedback give 0.
   */
  protected readonly satisfied = computed(() =>
    Math.round((this.badges()?.greatFeedback?.thumbsRatio ?? 0) * 100),
  );
}
