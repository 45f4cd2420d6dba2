/*
 * Asks a doctor for a reason before refusing a question, then sends the refusal and leaves the
 * conversation. Before the form, the modal may show one hint, chosen from the stage of the call
 * and the live time. `open` only shows the modal; the refusal itself runs in `rejectQuestion`,
 * which closes the modal and navigates after the server has accepted.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal, viewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { Router } from '@angular/router';
import { liveTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { AnalyticsService } from '@app/services/analytics.service';
import { userAction } from '@app/services/user-action';
import { callOf, isUnderWay } from '@model/rules/calls';
import { ConversationStore } from '../conversation-store';

/**
 * The hint about proposing other times comes first, so the warning about ending a call appears
 * only when `needsTime` is false. The refuse button needs a reason with more than spaces, a check
 * that `rejectQuestion` doesn't repeat for other callers.
 */
@Component({
  selector: 'reject-question',
  template: `
    <kv-modal keepsText class="small" title="Ești sigur că vrei să refuzi întrebarea?">
      <modal-content>
        @if (needsTime()) {
          <p>Dacă doar orele nu ți se potrivesc, acceptă cererea: apoi poți propune altele.</p>
        } @else if (endsCall()) {
          <p>Dacă refuzi, pacientul nu mai poate intra în apel, chiar dacă doar a întârziat.</p>
        }
        <div class="ui form">
          <form-field
            label="Motivul refuzului"
            placeholder="Ex: Specializare este greșită. Întrebarea ar trebui trimisă către un medic cu specializarea X."
            hint="Îl citește doar echipa Kelvora, nu și pacientul."
          >
            <textarea rows="4" [(ngModel)]="reason"></textarea>
          </form-field>
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button
          type="button"
          class="ui negative button"
          [busy]="rejectQuestion"
          [disabled]="!reason().trim()"
          (click)="rejectQuestion()"
        >
          <i class="close icon" aria-hidden="true"></i> Refuză
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, FormField, FormsModule, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RejectQuestionComponent {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly store = inject(ConversationStore);
  /**
   * Both hints depend on this, so they can change while the modal is open, for example when a call
   * gets under way.
   */
  private readonly now = liveTime();
  readonly rejectQuestionModal = viewChild.required(KvModalComponent);

  protected readonly reason = signal('');
  private readonly call = computed(() => callOf(this.store.question(), this.now()));
  /**
   * Without a call the stage becomes an empty string, which isn't in the list, so the result is
   * false.
   */
  protected readonly needsTime = computed(
    () =>
      !!this.store.question().remoteConsultation &&
      !this.store.shows('takenByOther') &&
      ['requested', 'proposed', 'missed'].includes(this.call()?.stage ?? ''),
  );
  /** True during a call that no other doctor can hold. */
  protected readonly endsCall = computed(() => {
    // Without a call, `?.` gives undefined and the result is false. With doctors "a" and "b" on
    // the call, it is also false for "a", because "b" could still hold it. `every` is true for an
    // empty list too.
    const call = this.call();
    const isOwn = (doctorId: string) => doctorId === this.store.userId();
    return !!call?.doctorIds.every(isOwn) && isUnderWay(call, this.now());
  });

  open(): void {
    this.rejectQuestionModal().show();
  }

  /** After a successful refusal, stays busy until the next page has opened. */
  readonly rejectQuestion = userAction(async () => {
    // Taken before the call, so the refusal and the analytics event name the same question even if
    // the store changes meanwhile.
    const { questionId } = this.store;
    // Everything below depends on this succeeding. If it rejects, no event is tracked, and the
    // modal stays open with the reason kept.
    await this.connection.call('rejectQuestion', questionId, this.reason());
    this.analytics.segmentTrack('Reject Question', { questionId });
    this.rejectQuestionModal().hide();
    // Returns the navigation as a function instead of starting it here, which is how the action
    // learns what it still has to wait for.
    return () => this.router.navigateByUrl('/conversations');
  }, 'Întrebarea nu a putut fi refuzată.');
}
