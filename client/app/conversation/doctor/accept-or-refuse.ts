/*
 * Lets a doctor decide whether to take a question, with the refusal handled by a child component.
 * The computed values describe the kind of request to the template, and they follow the question
 * in the shared `ConversationStore`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, viewChild } from '@angular/core';
import { BusyDirective } from '@app/kit/busy';
import { DiscountType } from '@model/tables/codes';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';
import { ConversationStore } from '../conversation-store';
import { OwnAnswer } from './own-answer';
import { RejectQuestionComponent } from './reject-question';

@Component({
  selector: 'accept-or-refuse',
  templateUrl: './accept-or-refuse.html',
  styles: `
    :host {
      display: contents;
    }
    .foot-bar {
      display: flex;
      flex-wrap: wrap;
      justify-content: center;
      margin-block: 1.5rem;
    }
    .foot-bar > .ui.button {
      flex: 1 0 auto;
      max-width: 12rem;
    }
    ol {
      margin: 0;
      padding-left: 1.5rem;
    }
    li {
      margin-bottom: 0.35rem;
    }
  `,
  imports: [BusyDirective, RejectQuestionComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AcceptOrRefuse {
  protected readonly ownAnswer = inject(OwnAnswer);
  protected readonly store = inject(ConversationStore);
  protected readonly refusal = viewChild(RejectQuestionComponent);
  /** True while the refusal is being sent and the next page opens. */
  readonly isRefusing = computed(() => !!this.refusal()?.rejectQuestion.isBusy());

  /**
   * A question for whichever doctor is available first carries the id of a pseudo-doctor in
   * `chosenDoctor`, so this compares ids instead of looking for an empty field.
   */
  protected readonly isForFirstAvailable = computed(
    () => this.store.question().chosenDoctor === dynamicDoctor._id,
  );
  /**
   * A question without `discountProperties` compares undefined with the code and gives false.
   */
  protected readonly isInvited = computed(
    () => this.store.question().discountProperties?.discountType === DiscountType.DOCTOR,
  );
  protected readonly isConsultation = computed(() => !!this.store.question().remoteConsultation);
}
