/*
 * Puts the login panel on a page of its own and connects its events to the password recovery and
 * to `ReturnUrl`. Signed-in users are sent on, and refusals named in the URL are explained.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { LoginPanelComponent } from './login-panel';
import { PasswordRecoveryComponent } from './password-recovery';
import { explainRefusedLogins } from './refused-logins';
import { ReturnUrl } from './return-url';

/** The login page, where new users can also sign up. */
@Component({
  selector: 'signup-page',
  template: `
    <div class="ui segment">
      <login-panel
        (hideModalEvent)="routeToPreviousUrl()"
        (showRecoverPasswordModalEvent)="recovery.open()"
      />
    </div>
    <password-recovery #recovery />
  `,
  host: { class: 'lone-form' },
  imports: [LoginPanelComponent, PasswordRecoveryComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class SignupPageComponent {
  private readonly returnUrl = inject(ReturnUrl);

  constructor() {
    this.returnUrl.leaveOnceSignedIn();
    explainRefusedLogins('drServiceLoginError', 'nameError');
  }

  /**
   * Does nothing while a navigation is running, so it does not cancel one that `leaveOnceSignedIn`
   * has started.
   */
  protected routeToPreviousUrl(): void {
    this.returnUrl.leaveTemporaryPage();
  }
}
