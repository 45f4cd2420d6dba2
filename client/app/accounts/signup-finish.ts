/*
 * Puts the sign-up panel on a page of its own. The constructor arranges the exit for signed-in
 * users, asks for a pending social sign-up to be restored, and explains a refusal named in the
 * URL. Later, the panel's events open the password recovery or start again at the login page.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ExistingUserService } from '@app/services/existing-user.service';
import { PasswordRecoveryComponent } from './password-recovery';
import { explainRefusedLogins } from './refused-logins';
import { SignupPanelComponent } from './signup-panel';
import { ReturnUrl } from './return-url';

/** The page `/signup`. New users of a social login accept the terms here. */
@Component({
  selector: 'signup-finish',
  template: `
    <div class="ui segment">
      <signup-panel (onExpiredSignup)="beginAnew()" (showRecoverPasswordModalEvent)="recovery.open()" />
    </div>
    <password-recovery #recovery />
  `,
  host: { class: 'lone-form' },
  imports: [SignupPanelComponent, PasswordRecoveryComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class SignupFinishComponent {
  private readonly router = inject(Router);

  constructor() {
    inject(ReturnUrl).leaveOnceSignedIn();
    inject(ExistingUserService).restorePending();
    explainRefusedLogins('agreementError');
  }

  /**
   * Replaces the history entry, so that the Back button does not lead to the expired sign-up.
   */
  protected beginAnew(): void {
    void this.router.navigateByUrl('/login', { replaceUrl: true });
  }
}
