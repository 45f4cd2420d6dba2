/*
 * Decides whether feedback on an answer is shown, and in which form: patients get the component
 * for rating, doctors the one for reading. Both decisions start from `answer`, which is set only
 * for the one answer of the question that the call rules name as rated. The live time feeds into
 * this, so a bubble can appear without any change to the question.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { liveTime } from '@app/data/clock';
import type { Question } from '@model/records/question';
import { callOf, isUnderWay, ratedAnswer } from '@model/rules/calls';
import { DoctorFeedback } from './doctor/doctor-feedback';
import { PatientFeedback } from './patient/patient-feedback';

/** Shows the patient's feedback on an answer. Doctors see only approved feedback. */
@Component({
  selector: 'feedback-bubble',
  template: `
    @if (patientSees()) {
      <patient-feedback class="card" [question]="question()" [answerIndex]="answerIndex()" />
    } @else if (doctorSees()) {
      <doctor-feedback class="card" [question]="question()" [answerIndex]="answerIndex()" />
    }
  `,
  styles: `
    :host {
      display: block;
      max-width: 92%;
    }
    :host(.own) {
      margin-left: auto;
    }
    .card {
      position: relative;
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 0.75rem;
      margin: -0.25rem 0 1rem;
      padding: var(--gap);
      border: 1px solid var(--line);
      border-radius: var(--radius);
      background: var(--surface);
      overflow-wrap: anywhere;
    }
    .card::before {
      content: '';
      position: absolute;
      top: -0.45rem;
      left: calc(50% - 0.4rem);
      width: 0.8rem;
      height: 0.8rem;
      border: solid var(--line);
      border-width: 1px 0 0 1px;
      background: var(--surface);
      rotate: 45deg;
    }
  `,
  host: { '[class.own]': "role() === 'doctor'" },
  imports: [DoctorFeedback, PatientFeedback],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FeedbackBubbleComponent {
  protected readonly role = inject(Accounts).role;

  readonly question = input.required<Question>();
  readonly answerIndex = input.required<number>();

  private readonly now = liveTime();
  /**
   * Undefined for an answer that isn't the rated one, which hides the bubble for both roles. If
   * answer 1 is rated, the bubble with index 0 stays empty.
   */
  private readonly answer = computed(() => {
    const isRated = this.answerIndex() === ratedAnswer(this.question(), this.now());
    return isRated ? this.question().answers?.[this.answerIndex()] : undefined;
  });
  /**
   * False for questions without a remote consultation, so these can be rated without waiting for a
   * call. With one, a call in the stage `proposed` counts as unstarted, a `held` or `refunded` one
   * doesn't.
   */
  private readonly hasUnstartedConsultation = computed(() => {
    const question = this.question();
    const call = callOf(question, this.now());
    if (!question.remoteConsultation || !call) return false;
    return !['held', 'refunded'].includes(call.stage) && !isUnderWay(call, this.now());
  });
  protected readonly patientSees = computed(() => {
    const answer = this.answer();
    // A thumb that was already given keeps the bubble visible, even if the question has since got
    // a `childId` or its consultation hasn't started. A free clarification that is still required
    // hides it in any case.
    const canRate =
      (!this.question().childId && !this.hasUnstartedConsultation()) || !!answer?.feedback?.thumbsUpOrDown;
    return this.role() === 'patient' && !!answer && canRate && !answer.freeClarificationRequired;
  });
  /**
   * One approval is enough to show the card. `DoctorFeedback` then checks `thumbApproved` and
   * `approved` separately, so the part that isn't approved stays hidden.
   */
  protected readonly doctorSees = computed(() => {
    const { thumbApproved, approved } = this.answer()?.feedback ?? {};
    return this.role() === 'doctor' && !!(thumbApproved || approved);
  });
}
