/*
 * Picks a doctor's activity figures out of the user record for the badges template. All of them
 * derive from the optional `user` input through `profile`, so a missing user, profile or badge
 * gives undefined instead of an error.
 */
import { PercentPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ParseTimePipe } from '@app/pipes/parse-time.pipe';
import { ResponseTimePipe } from '@app/pipes/response-time.pipe';
import type { User } from '@model/records/user';
import { responseTimeBands } from '@model/rules/response-time';
import { HelpButton } from '@app/kit/help-button';

@Component({
  selector: 'doctor-badges',
  templateUrl: './doctor-badges.html',
  styleUrl: './doctor-badges.css',
  imports: [PercentPipe, RouterLink, ParseTimePipe, ResponseTimePipe, HelpButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorBadgesComponent {
  readonly user = input<User>();

  private readonly profile = computed(() => this.user()?.doctorProfile);
  protected readonly thumbsRatio = computed(() => this.profile()?.badges?.greatFeedback?.thumbsRatio);
  protected readonly meanResponseTime = computed(
    () => this.profile()?.badges?.fastResponses?.meanResponseTime,
  );
  protected readonly activity = computed(() => this.profile()?.activity);
  /**
   * Counts only the feedbacks that are visible to all: three feedbacks with one hidden give 2.
   * Undefined means that the profile has no list, which differs from 0, a list without visible
   * ones.
   */
  protected readonly noFeedbacks = computed(
    () => this.profile()?.feedbacks?.filter(({ visibleToAll }) => visibleToAll).length,
  );
  protected readonly responseTimeBands = responseTimeBands;
}
