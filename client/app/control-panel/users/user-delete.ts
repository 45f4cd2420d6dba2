import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { answerOf } from '@app/data/answer-of';
import { currentTime } from '@app/data/clock';
import { Questions, Users } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';
import { isPaidInVain } from '@model/rules/calls';
import { toCents } from '@model/rules/prices';
import { awaitedTransfer } from '@model/rules/withdrawals';
import { DEFAULT_PAGE_SIZE } from '@model/tables/limits';
import { questionsInPanel } from '../shared/questions-in-panel';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';

/** Asks before an account is deleted for good. */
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
        @if (owed(); as lei) {
          <div class="ui warning message">
            <div class="header">Doctorul are de primit {{ lei }} lei!</div>
            <p>Plătește-i înainte: odată cu contul se șterg și onorariile.</p>
          </div>
        }
        @if (hasPaidInVain()) {
          <div class="ui warning message">
            <div class="header">Pacientul a plătit și nu a primit niciun răspuns!</div>
            <p>
              Restituie plata înainte:
              <a routerLink="/control-panel/questions" [queryParams]="questions()">vezi întrebările</a>.
            </p>
          </div>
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
  imports: [BusyDirective, RouterLink, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserDeleteComponent extends UserDialog {
  private readonly connection = inject(PlatformConnection);

  private readonly fees = answerOf('getDoctorNotTransferredFees', () =>
    this.user()?.doctorProfile ? [this.userId()] : null,
  );
  /** What would never be paid to a doctor, in lei: fees, and the withdrawals that were asked for. */
  protected readonly owed = computed(() => {
    const profile = this.user()?.doctorProfile;
    const awaited = profile && awaitedTransfer(profile);
    return toCents((awaited?.amount ?? 0) + (this.fees.value() ?? 0));
  });

  protected readonly questions = computed(() => questionsInPanel(this.userId()));
  private readonly latestPaid = subscribeTo('control-panel-questions', () =>
    this.user()?.patientProfile ? ['all', 'all', 'paid', this.userId(), 0, DEFAULT_PAGE_SIZE] : null,
  );
  protected readonly hasPaidInVain = computed(
    () =>
      this.latestPaid.ready() &&
      !!Questions.findOne(
        (question) => question.owner === this.userId() && isPaidInVain(question, currentTime()),
      ),
  );

  protected override news(): string {
    return this.deleteUser.isBusy() ? '' : super.news();
  }

  protected readonly deleteUser = userAction(async () => {
    const userId = this.userId()!;
    await createOnce(
      () => this.connection.call('deleteUser', userId),
      () => !Users.get(userId),
    );
    this.modal().hide();
  }, 'Contul nu a putut fi șters.');
}
