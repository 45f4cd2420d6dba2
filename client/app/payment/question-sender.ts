import { inject, Injectable } from '@angular/core';
import { Questions } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { onDevice } from '@app/data/kept';
import { PlatformConnection } from '@app/data/platform-connection';
import { HelpersService } from '@app/services/helpers.service';
import { SOURCE } from '@app/services/source-keeper';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import { isEqual } from '@model/ddp/ejson';
import type { Question } from '@model/records/question';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import type { Asked } from '@model/rules/order-lines';
import { isClosed, PAYMENT_AWAITED, paymentIsSuccessful } from '@model/rules/payments';
import { isSameText } from '@model/rules/same-text';

type AnyForm = QuestionForm | ConsultationRequestForm;

/** In milliseconds, by the platform's clock. */
export const createdAt = (question: Question | undefined): number => question?.createdAt?.getTime() ?? 0;

/** Tells the question that an order has become from the patient's others: by its words and files, and by its time. */
export function isOrder(
  form: Partial<QuestionForm> & Partial<ConsultationRequestForm>,
  { doctorId, parent }: Asked,
  begunAt: number,
): (question: Question) => boolean {
  const { title, description, nickname, age, files = [], videoMeetingDetails: slot } = form;
  const since = Math.max(begunAt, createdAt(parent));
  return (question) =>
    // What was paid back may be asked again.
    !isClosed(question) &&
    createdAt(question) > since &&
    // Whoever has asked for a clarification may be relieved by a colleague.
    (parent ? question.baseId === (parent.baseId ?? parent._id) : question.chosenDoctor === doctorId) &&
    isSameText(question.title, title) &&
    isSameText(question.description, description) &&
    isSameText(question.patientDetails?.nickname, nickname) &&
    (question.patientDetails?.age ?? undefined) === (age ?? undefined) &&
    isEqual(question.videoMeetingDetails?.interval?.startingTime, slot?.interval?.startingTime) &&
    files.every(({ uuid }) => question.files?.some((file) => file.uuid === uuid) ?? true);
}

/** Has questions of every kind created, each exactly once, and begins their payments. */
@Injectable({ providedIn: 'root' })
export class QuestionSender {
  private readonly connection = inject(PlatformConnection);
  private readonly helpers = inject(HelpersService);

  async send(form: AnyForm, asked: Asked, begunAt: number, saveCard: boolean): Promise<CreateQuestionResult> {
    const { doctorId, parent } = asked;
    const userEnv = await this.helpers.getUserEnv();
    const source = onDevice.get(SOURCE);
    const parentIndex = parent && (parent.index ?? 0);
    const { origin } = location;
    return createOnce(
      () =>
        this.connection.call(
          'createQuestion',
          form,
          doctorId,
          parent?._id,
          parentIndex,
          origin,
          source,
          saveCard,
          userEnv,
        ),
      () => this.takeUp(Questions.findOne(isOrder(form, asked, begunAt))),
    );
  }

  /** Begins another payment of a question that waits for it, at the price that the patient has read. */
  async restore({ _id: questionId, type }: Question): Promise<CreateQuestionResult> {
    const begin = () => this.connection.call('restorePayment', questionId, type?.price ?? 0, location.origin);
    // Nobody could pay with what got lost: another one takes its place.
    return { questionId, mobilpay: await createOnce(begin, begin) };
  }

  /** Goes on with a question that the platform has after all, from where it has it. */
  private async takeUp(question: Question | undefined): Promise<CreateQuestionResult | undefined> {
    if (!question) return undefined;
    const stored = { questionId: question._id };
    if (paymentIsSuccessful(question)) return stored;
    return this.restore(question).catch((error) => {
      if (error.error === PAYMENT_AWAITED) return stored;
      throw error;
    });
  }
}
