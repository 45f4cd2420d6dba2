/*
 * Lets a doctor propose other consultation times, with a form that opens in place of a button.
 * Everything is hidden while the call is under way. The call is derived from the question and the
 * live time, so the warning and the button's wording change as time passes. `isOpen` is set by the
 * buttons and by sending, but also starts anew when the standing proposal gets another date.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal, untracked } from '@angular/core';
import { liveTime } from '@app/data/clock';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import { Drafts } from '@app/services/drafts';
import { callOf, isUnderWay, standingProposal } from '@model/rules/calls';
import { havePassed } from '@model/rules/consultation-dates';
import { ConversationStore } from '../conversation-store';
import { keptTimes } from './answer-draft';
import { ConsultationDatesForm } from './consultation-dates-form';

/**
 * `isOpen` isn't touched when a call gets under way, so a form that was open then is shown again
 * afterwards, unless the proposal has changed.
 */
@Component({
  selector: 'other-consultation-dates',
  template: `
    @if (!isUnderWay()) {
      @if (isSpent()) {
        <div class="ui warning message">
          Niciuna dintre ore nu mai poate fi aleasă. Propune altele: pacientul așteaptă.
        </div>
      }
      @if (isOpen()) {
        <consultation-dates-form opensInPlace #form (sent)="isOpen.set(false)" />
        <button
          type="button"
          class="ui fluid button"
          [disabled]="form.onConfirmConsultationDates.isBusy()"
          (click)="form.removeDraft(); isOpen.set(false)"
        >
          Renunță
        </button>
      }
      <button
        type="button"
        class="ui basic primary fluid button"
        [hidden]="isOpen()"
        (click)="isOpen.set(true)"
      >
        <i class="calendar plus icon" aria-hidden="true"></i>
        {{ isOver() ? 'Consultația nu a avut loc? Propune alte ore' : 'Propune alte ore' }}
      </button>
    }
  `,
  styles: `
    .button {
      margin-top: 1rem;
    }
  `,
  imports: [ConsultationDatesForm, OpensInPlace],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OtherConsultationDates {
  private readonly store = inject(ConversationStore);
  private readonly drafts = inject(Drafts);
  private readonly now = liveTime();

  private readonly call = computed(() => callOf(this.store.question(), this.now()));
  /**
   * Inside the class, the bare `isUnderWay` is the imported rule and `this.isUnderWay` is this
   * signal.
   */
  protected readonly isUnderWay = computed(() => !!this.call() && isUnderWay(this.call()!, this.now()));
  protected readonly isOver = computed(() => this.call()?.stage === 'held');
  /**
   * Both conditions are needed: past times matter only while the call still waits in the stage
   * `proposed`. Once it has moved on, the warning would be wrong.
   */
  protected readonly isSpent = computed(() => {
    const { consultationDates } = standingProposal(this.store.question())?.remoteConsultation ?? {};
    return this.call()?.stage === 'proposed' && havePassed(consultationDates, this.now());
  });
  /** A `computed`, because a `linkedSignal` also starts anew when its source function returns an equal value. */
  private readonly proposedAt = computed(() => standingProposal(this.store.question())?.updatedAt?.getTime());
  /** True while the form is open. Initially true if a draft can be restored. */
  protected readonly isOpen = linkedSignal<unknown, boolean>({
    source: this.proposedAt,
    // On the first run `before` is undefined, so a kept draft opens the form. On later runs it is
    // set, so the result is false: a proposal date going from 1000 to 2000 closes an open form.
    // `untracked` keeps changes to the drafts or to the rest of the question from closing it while
    // the doctor types.
    computation: (_since, before) =>
      !before && !!untracked(() => keptTimes(this.drafts, this.store.question())),
  });
}
