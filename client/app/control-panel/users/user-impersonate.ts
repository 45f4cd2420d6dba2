/*
 * Lets an administrator sign in to a user's account after confirming, then opens that account's
 * profile page. While the switch is in progress the modal is locked and its button is busy.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';

@Component({
  selector: 'user-impersonate',
  template: `
    <kv-modal
      class="small"
      title="Ești sigur că vrei să te autentifici în contul utilizatorul"
      [isLocked]="impersonateUser.isBusy()"
    >
      <modal-content>
        <user-heading [user]="user()" />
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button type="button" class="ui primary button" [busy]="impersonateUser" (click)="impersonateUser()">
          <i class="open lock icon" aria-hidden="true"></i>
          Autentifică-te
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserImpersonateComponent extends UserDialog {
  private readonly accounts = inject(Accounts);
  private readonly router = inject(Router);

  /**
   * Reads the user's id at the moment of the click. The `!` relies on the button being reachable
   * only while the dialog shows a user.
   */
  protected readonly impersonateUser = userAction(async () => {
    try {
      await this.accounts.impersonate(this.userId()!);
    } finally {
      // Hides the dialog after a failure too, so it can't stay open over the page.
      this.modal().hide();
    }
    // Reached only if the impersonation succeeded, since an error leaves the function right after
    // the `finally` block.
    await this.router.navigateByUrl('/profile/overview');
  }, 'Impersonarea nu a putut începe.');
}
