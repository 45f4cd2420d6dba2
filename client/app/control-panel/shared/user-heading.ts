/*
 * Shows a large portrait beside a user's name, summary and first email address, with an icon for
 * the way of signing in. It takes the whole record and looks nothing up, so the parent decides
 * which user appears.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { DisplaySummaryPipe } from '@app/pipes/display-summary.pipe';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import type { User } from '@model/records/user';

/**
 * Without a user the portrait is still drawn and the text beside it is left out. The template
 * writes `this.user()` because its own `user` variable hides the input's name. Facebook is tested
 * before Google, so an account with both shows the Facebook icon.
 */
@Component({
  selector: 'user-heading',
  template: `
    @let user = this.user();
    <doctor-portrait
      size="150"
      [picture]="user | profilePicture"
      [name]="'Poză de profil ' + (user | displayName)"
    />
    @if (user) {
      <div>
        <h2>{{ user | displayName }}</h2>
        <p class="muted">{{ user | displaySummary }}</p>
        <small>
          @if (user.services?.facebook) {
            <i class="facebook icon" role="img" aria-label="Facebook"></i>
          } @else if (user.services?.google) {
            <i class="google icon" role="img" aria-label="Google"></i>
          } @else {
            <i class="mail icon" aria-hidden="true"></i>
          }
          {{ user.emails?.[0]?.address }}
        </small>
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 1.25rem;
      margin-bottom: 1rem;
    }
    div {
      min-width: 0;
    }
    h2,
    p {
      margin: 0 0 0.25rem;
    }
    small {
      display: flex;
      gap: 0.25rem;
      align-items: baseline;
      overflow-wrap: anywhere;
    }
    @media (max-width: 767px) {
      doctor-portrait {
        font-size: 4rem !important;
      }
    }
  `,
  imports: [DisplayNamePipe, DisplaySummaryPipe, DoctorPortrait, ProfilePicturePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserHeading {
  readonly user = input.required<User | undefined>();
}
