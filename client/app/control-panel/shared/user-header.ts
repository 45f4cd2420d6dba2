/*
 * Looks up a user by id and shows whose account it is. The name, picture, address and icon all
 * derive from the one `user` signal, so a new id updates them together.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { Users } from '@app/data/collections';
import { DoctorPortrait } from '@app/doctor-profile/doctor-portrait';
import { displayName } from '@app/pipes/display-name.pipe';
import { DisplaySummaryPipe } from '@app/pipes/display-summary.pipe';
import { profilePicture } from '@app/pipes/profile-picture.pipe';

/** Whom a dialog of the control panel is about: the picture, the name, the role, and how the account signs in. */
@Component({
  selector: 'user-header',
  template: `
    <doctor-portrait size="72" [picture]="picture()" />
    <div>
      <h2>{{ name() }}</h2>
      <p class="muted">{{ user() | displaySummary }}</p>
      @if (address()) {
        <p><i [class]="signInIcon() + ' icon'" aria-hidden="true"></i>{{ address() }}</p>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      gap: 1rem;
      align-items: center;
      margin-bottom: 1.25rem;
    }
    h2,
    p {
      margin: 0;
    }
  `,
  imports: [DisplaySummaryPipe, DoctorPortrait],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserHeader {
  /**
   * Undefined is allowed, as for a dialog with no record open.
   */
  readonly userId = input.required<string | undefined>();

  protected readonly user = computed(() => Users.get(this.userId()));
  protected readonly name = computed(() => displayName(this.user()));
  protected readonly picture = computed(() => profilePicture(this.user()));
  /**
   * Only the first address counts. Without one, the template leaves out the whole line, including
   * the icon.
   */
  protected readonly address = computed(() => this.user()?.emails?.[0]?.address);
  protected readonly signInIcon = computed(() => {
    const { facebook, google } = this.user()?.services ?? {};
    // Facebook wins if both services are present, and an account with neither gets the mail icon.
    return facebook ? 'facebook' : google ? 'google' : 'mail';
  });
}
