/*
 * Puts together the part of the profile page that shows a doctor's standing. Verified doctors get
 * the availability switch and, depending on a flag, the link for inviting patients; the others get
 * the activation notice instead. The activity badges follow in both cases, if there are any.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { methodResource } from '@app/data/method-resource';
import { cachedFlagState } from '@app/services/feature-flag';
import type { User } from '@model/records/user';
import { ActivationNotice } from './activation-notice';
import { AvailabilitySwitch } from './availability-switch';
import { DoctorBadgesComponent } from './doctor-badges';

@Component({
  selector: 'doctor-state',
  template: `
    <div class="groups">
      @if (user().doctorProfile?.verified) {
        <availability-switch class="ui segment" [doctor]="user()" />
        @if (referrals() !== 'off') {
          <a
            class="ui fluid primary button"
            routerLink="doctor-referral"
            [style.visibility]="referrals() ? null : 'hidden'"
          >
            <i class="gift icon" aria-hidden="true"></i>
            Invită pacienți
            <span class="ui circular label">{{ doctorReferralsCount() | number }} utilizări</span>
          </a>
        }
      } @else {
        <activation-notice [isResident]="user().doctorProfile?.titleCategory === 'Medic Rezident'" />
      }
      @if (hasBadges()) {
        <h2>Activitate</h2>
        <doctor-badges [user]="user()" />
      }
    </div>
  `,
  styleUrl: './profile-groups.css',
  imports: [DecimalPipe, RouterLink, ActivationNotice, AvailabilitySwitch, DoctorBadgesComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorState {
  readonly user = input.required<User>();

  /**
   * Distinguishes three cases in the template: 'off' removes the link, any other falsy state keeps
   * it invisible but in place, and a truthy one shows it. Reserving the space keeps the content
   * below from jumping when the link appears.
   */
  protected readonly referrals = cachedFlagState('doctorReferralsFlag');
  /**
   * The arguments contain just the id, which stays the same when the record changes, so `reloadOn`
   * names the whole user.
   */
  protected readonly doctorReferralsCount = methodResource(
    'getDoctorReferralsCount',
    () => [this.user()._id],
    {
      reloadOn: this.user,
    },
  ).value;
  /**
   * Looks at the keys alone, so missing and empty badges both hide the heading.
   */
  protected readonly hasBadges = computed(
    () => !!Object.keys(this.user().doctorProfile?.badges ?? {}).length,
  );
}
