import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ExistingUserService } from '@app/services/existing-user.service';
import { PasswordRecoveryComponent } from './password-recovery';
import { explainRefusedLogins } from './refused-logins';
import { SignupPanelComponent } from './signup-panel';
import { WayBack } from './way-back';

/** The sign-up on a page of its own; a refused social login comes here to accept the terms. */
@Component({
  selector: 'signup-finish',
  template: `
    <div class="ui segment">
      <signup-panel (showRecoverPasswordModalEvent)="recovery.open()" />
    </div>
    <password-recovery #recovery />
  `,
  host: { class: 'lone-form' },
  imports: [SignupPanelComponent, PasswordRecoveryComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class SignupFinishComponent {
  constructor() {
    inject(WayBack).leaveOnceSignedIn();
    inject(ExistingUserService).restorePending();
    explainRefusedLogins('agreementError');
  }
}
