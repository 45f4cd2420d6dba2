import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal } from '@angular/core';
import { movingTime } from '@app/data/clock';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import { callAhead, standingProposal } from '@model/rules/calls';
import { ConversationStore } from '../conversation-store';
import { ConsultationDatesForm } from './consultation-dates-form';

/** A doctor who has proposed times for a consultation proposes others, until the call begins. */
@Component({
  selector: 'other-consultation-dates',
  template: `
    @if (!isUnderWay()) {
      @if (isOpen()) {
        <consultation-dates-form opensInPlace />
      }
      <button
        type="button"
        class="ui basic primary fluid button"
        [hidden]="isOpen()"
        (click)="isOpen.set(true)"
      >
        <i class="calendar plus icon" aria-hidden="true"></i> Propune alte ore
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
  private readonly now = movingTime();

  protected readonly isUnderWay = computed(() => {
    const call = callAhead(this.store.question(), this.now());
    return !!call && call.startingTime <= this.now();
  });
  /** What was sent closes it. */
  protected readonly isOpen = linkedSignal<unknown, boolean>({
    source: () => standingProposal(this.store.question())?.updatedAt?.getTime(),
    computation: () => false,
  });
}
