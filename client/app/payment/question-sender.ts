/*
 * Sends an order to the server and finds the question again if it already exists there. `send`
 * passes two functions to `exactlyOnce`: one creates the question, the other searches the local
 * collection with `matchesOrder`. A question found unpaid goes through `retryPayment`, so both
 * ways can end with a form for the card page.
 */
import { inject, Injectable } from '@angular/core';
import { Questions } from '@app/data/collections';
import { exactlyOnce, repeatIfLost } from '@app/data/exactly-once';
import { safeLocalStorage } from '@app/data/browser-storage';
import { PlatformConnection } from '@app/data/platform-connection';
import { HelpersService } from '@app/services/helpers.service';
import { SOURCE } from '@app/services/source-keeper';
import type { CardPaymentForm, CreateQuestionResult } from '@model/contract/question-wizard';
import { isEqual } from '@model/ddp/ejson';
import type { Question } from '@model/records/question';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import type { PricingContext } from '@model/rules/price-lines';
import { isClosed, originalId, paymentIsSuccessful } from '@model/rules/payments';
import { isSameText } from '@model/rules/same-text';

type AnyForm = QuestionForm | ConsultationRequestForm;

/** In milliseconds, by the server's clock. */
export const creationTime = (question: Question | undefined): number => question?.createdAt?.getTime() ?? 0;

/** Returns a function that checks whether a question was created from the order. */
export function matchesOrder(
  form: Partial<QuestionForm> & Partial<ConsultationRequestForm>,
  { doctorId, parent }: Pick<PricingContext, 'doctorId' | 'parent'>,
  startedAt: number,
): (question: Question) => boolean {
  const { title, description, nickname, age, gender, videoMeetingDetails: slot } = form;
  // Looked up once, when the function is created. If nothing is found, the check on the duplicate
  // is skipped.
  const copied = Questions.get(form.duplicateQuestionId);
  // A follow-up must be newer than its parent too. With a start at 5000 and a parent created at
  // 8000, only questions after 8000 match, which rules out the parent itself. A question without a
  // creation time counts as 0 and never matches.
  const since = Math.max(startedAt, creationTime(parent));
  // All conditions must hold. A parent without `baseId` is the start of its conversation, so its
  // own id is used. Null and undefined count as equal for age and gender.
  return (question) =>
    // Ignore closed questions, because the patient may send the same question again.
    !isClosed(question) &&
    creationTime(question) > since &&
    // Match a follow-up by its conversation, because the server may choose another doctor.
    (parent ? question.baseId === (parent.baseId ?? parent._id) : question.chosenDoctor === doctorId) &&
    (!copied || [copied._id, originalId(copied)].includes(question.type?.duplicateQuestionId ?? '')) &&
    isSameText(question.title, title) &&
    isSameText(question.description, description) &&
    isSameText(question.patientDetails?.nickname, nickname) &&
    (question.patientDetails?.age ?? undefined) === (age ?? undefined) &&
    (question.patientDetails?.gender ?? undefined) === (gender ?? undefined) &&
    isEqual(question.videoMeetingDetails?.interval?.startingTime, slot?.interval?.startingTime);
}

@Injectable({ providedIn: 'root' })
export class QuestionSender {
  private readonly connection = inject(PlatformConnection);
  private readonly helpers = inject(HelpersService);

  async send(
    form: AnyForm,
    pricing: PricingContext,
    startedAt: number,
    saveCard: boolean,
  ): Promise<CreateQuestionResult> {
    const { doctorId, parent } = pricing;
    const userEnv = await this.helpers.getUserEnv();
    const source = safeLocalStorage.get(SOURCE);
    // Undefined without a parent, but 0 for a parent that has no index.
    const parentIndex = parent && (parent.index ?? 0);
    const { origin } = location;
    // Gathered before `exactlyOnce`, so that every call sends the same values. They are passed by
    // position, so their order matters.
    const terms = [doctorId, parent?._id, parentIndex, origin, source, saveCard, userEnv] as const;
    return exactlyOnce(
      () => this.connection.call('createQuestion', form, ...terms),
      async () => {
        const question = Questions.findOne(matchesOrder(form, pricing, startedAt));
        // Undefined means that no question from this order is known here.
        if (!question) return undefined;
        // A paid question gets no form, so that the patient isn't sent to pay twice.
        const mobilpay = paymentIsSuccessful(question) ? undefined : await this.retryPayment(question);
        return { questionId: question._id, mobilpay };
      },
    );
  }

  /** Starts another payment for the question. Resolves with the form that opens the card page. */
  retryPayment({ _id, type }: Question): Promise<CardPaymentForm> {
    // Passed as a function, so that the call can be made again. A question without a price is sent
    // with 0.
    return repeatIfLost(() => this.connection.call('restorePayment', _id, type?.price ?? 0, location.origin));
  }
}
