import { inject, Injectable } from '@angular/core';
import { Questions } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { onDevice } from '@app/data/kept';
import { PlatformConnection } from '@app/data/platform-connection';
import { Drafts } from '@app/services/drafts';
import { HelpersService } from '@app/services/helpers.service';
import { SOURCE } from '@app/services/source-keeper';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { Question } from '@model/records/question';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import type { Asked } from '@model/rules/order-lines';
import { PAYMENT_AWAITED, paymentIsSuccessful } from '@model/rules/payments';
import { isSameText } from '@model/rules/same-text';

/** Marks an order, its draft and the question that it becomes: the moment at which it was begun, in milliseconds. */
export interface Begun {
  begunAt: number;
}

/**
 * Tells an order's question from all others, whatever they say. The tabs of one draft share its mark; one in which the
 * patient has written something else since then holds another question.
 */
export const isOrder =
  ({ begunAt }: Begun, form: Partial<QuestionForm> | Partial<ConsultationRequestForm>) =>
  ({ userEnv, title, description, patientDetails }: Question): boolean =>
    userEnv?.date?.getTime() === begunAt &&
    isSameText(title, form.title) &&
    isSameText(description, 'description' in form ? form.description : '') &&
    isSameText(patientDetails?.nickname, form.nickname) &&
    (patientDetails?.age ?? undefined) === (form.age ?? undefined);

/** Has questions of every kind created, each exactly once, and begins their payments. */
@Injectable({ providedIn: 'root' })
export class QuestionSender {
  private readonly connection = inject(PlatformConnection);
  private readonly drafts = inject(Drafts);
  private readonly helpers = inject(HelpersService);

  async send(
    form: QuestionForm | ConsultationRequestForm,
    { doctorId, parent }: Asked,
    order: Begun,
    saveCard: boolean,
  ): Promise<CreateQuestionResult> {
    const userEnv = { ...(await this.helpers.getUserEnv()), date: new Date(order.begunAt) };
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
      () => this.takeUp(Questions.findOne(isOrder(order, form))),
    );
  }

  /** Begins another payment of a question that waits for it, at the price that the patient has read. */
  async restore({ _id: questionId, type }: Question): Promise<CreateQuestionResult> {
    const begin = () => this.connection.call('restorePayment', questionId, type?.price ?? 0, location.origin);
    // Nobody could pay with what got lost: another one takes its place.
    return { questionId, mobilpay: await createOnce(begin, begin) };
  }

  /** The patient has found this question by another way than the dialog in which its draft would still wait. */
  forgetDraftOf({ userEnv }: Question): void {
    const sentAt = userEnv?.date?.getTime();
    const isSent = (key: string) => !!sentAt && this.drafts.read<Begun>(key)?.begunAt === sentAt;
    this.drafts.remove(...this.drafts.keys().filter(isSent));
  }

  /** Goes on with a question that the platform has after all, from where it has it. */
  private async takeUp(question: Question | undefined): Promise<CreateQuestionResult | undefined> {
    if (!question) return undefined;
    const stored = { questionId: question._id, freeQuestion: true };
    if (paymentIsSuccessful(question)) return stored;
    return this.restore(question).catch((error) => {
      if (error.error === PAYMENT_AWAITED) return stored;
      throw error;
    });
  }
}
