/*
 * Asks an administrator to confirm the deletion of a user, then has the server delete the account.
 * The dialog warns about what is lost, depending on the profile: a patient's credits, a doctor's
 * unanswered questions or fees not yet transferred. The warnings are computed from the loaded
 * user, and they don't block the button.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL } from '@app/kit/modal/modal';
import { getNetAmountVal } from '@model/rules/prices';
import { awaitedTransfer } from '@model/rules/withdrawals';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';

@Component({
  selector: 'user-delete',
  template: `
    <kv-modal class="small" title="Ești sigur că vrei să ștergi utilizatorul?">
      <modal-content>
        <user-heading [user]="user()" />
        <div class="ui icon error message">
          <i class="warning sign icon" aria-hidden="true"></i>
          <div>
            <div class="header">Pot să apară erori în aplicație!</div>
            <p>Dacă există date asociate (întrebări, răspunsuri, etc.), anumite secțiuni vor crăpa.</p>
          </div>
        </div>
        @if (user()?.patientProfile; as patient) {
          <p>
            Întrebările și testimonialele rămân, dar pacientul nu își mai poate deschide întrebările, nici
            dintr-un cont nou. Dacă pacientul cere ștergerea lor, șterge mai întâi întrebările. Doctorii pierd
            atunci onorariile neretrase pentru ele.
          </p>
          @if (patient.credits) {
            <p>Pacientul pierde creditele de {{ patient.credits | number: '1.2-2' }} lei.</p>
          }
        }
        @if (user()?.doctorProfile) {
          <p>Dacă doctorul are întrebări fără răspuns, dă-le mai întâi altui doctor.</p>
        }
        @if (requestedFees(); as fees) {
          <p>Doctorul a cerut {{ fees | number: '1.0-0' }} lei, care nu i-au fost încă transferați.</p>
        }
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button type="button" class="ui negative button" [busy]="deleteUser" (click)="deleteUser()">
          <i class="remove icon" aria-hidden="true"></i>
          Șterge
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, DecimalPipe, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserDeleteComponent extends UserDialog {
  private readonly connection = inject(PlatformConnection);

  /** The doctor's unpaid withdrawal in lei, after any tax. */
  protected readonly requestedFees = computed(() => {
    // Each step passes on a missing value, so a user without a doctor profile or an awaited
    // transfer yields nothing and the template omits the paragraph. The gross amount is used only
    // if there is no net one; a net amount of 0 would be kept by `??`.
    const profile = this.user()?.doctorProfile;
    const transfer = profile && awaitedTransfer(profile);
    return transfer && (getNetAmountVal(transfer) ?? transfer.amount);
  });

  /**
   * Skips the base class's check while the deletion is running, because the action itself can
   * change the record that the dialog is about. `deleteUser` is initialised after the base
   * constructor, which therefore must not call this method.
   */
  protected override obstacle(): string {
    return this.deleteUser.isBusy() ? '' : super.obstacle();
  }

  /**
   * The dialog closes only once the server has confirmed; a failed call throws before `close` is
   * reached.
   */
  protected readonly deleteUser = this.action(async (userId) => {
    await this.connection.call('deleteUser', userId);
    this.close(userId);
  }, 'Contul nu a putut fi șters.');
}
