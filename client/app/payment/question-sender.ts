import { inject, Injectable } from '@angular/core';
import { Questions } from '@app/data/collections';
import { exactlyOnce } from '@app/data/exactly-once';
import { safeLocalStorage } from '@app/data/browser-storage';
import { PlatformConnection } from '@app/data/platform-connection';
import { HelpersService } from '@app/services/helpers.service';
import { SOURCE } from '@app/services/source-keeper';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import { isEqual } from '@model/ddp/ejson';
import type { Question, QuestionFile } from '@model/records/question';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import type { PricingContext } from '@model/rules/price-lines';
import { isClosed, originalId, paymentIsSuccessful, sentCopies } from '@model/rules/payments';
import { isSameText } from '@model/rules/same-text';

type AnyForm = QuestionForm | ConsultationRequestForm;

/** In milliseconds, by the server's clock. */
export const creationTime = (question: Question | undefined): number => question?.createdAt?.getTime() ?? 0;

/** Returns the files that the server stores in each field of the question. */
function filesOf(form: Partial<QuestionForm>): [keyof Question, QuestionFile[]][] {
  const tests = (form.medicalTestsInterpretation && form.medicalTests) || [];
  const imaging = (form.medicalImagisticsInterpretation && form.medicalImagistics) || [];
  return [
    ['files', form.files ?? []],
    ['medicalTests', tests.flatMap(({ files }) => files)],
    // If the patient sends a link, the server may leave out an archive that was uploaded before.
    [
      'medicalImagistics',
      imaging.flatMap(({ uploadMode, archive, files }) =>
        uploadMode === 'link' ? files : [...files, ...archive],
      ),
    ],
  ];
}

/** Returns a function that checks whether a question was created from the order. */
export function matchesOrder(
  form: Partial<QuestionForm> & Partial<ConsultationRequestForm>,
  { doctorId, parent }: Pick<PricingContext, 'doctorId' | 'parent'>,
  startedAt: number,
): (question: Question) => boolean {
  const { title, description, nickname, age, gender, videoMeetingDetails: slot } = form;
  const files = filesOf(form);
  const copied = Questions.get(form.duplicateQuestionId);
  const since = Math.max(startedAt, creationTime(parent));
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
    isEqual(question.videoMeetingDetails?.interval?.startingTime, slot?.interval?.startingTime) &&
    // Ignore missing fields, because the server may not send them in lists of questions.
    files.every(([field, sent]) => {
      const stored = JSON.stringify(question[field]);
      return !stored || sent.every(({ uuid }) => stored.includes(uuid));
    });
}

/** Returns a function that checks whether the question or a copy of it has been sent to a doctor since this call. */
export function sentSinceNow(question: Question | undefined): () => boolean {
  const isSent = () => !!question && sentCopies(Questions.all(), question).length > 0;
  const wasSent = isSent();
  return () => !wasSent && isSent();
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
    const isSentMeanwhile = sentSinceNow(Questions.get((form as QuestionForm).duplicateQuestionId));
    const userEnv = await this.helpers.getUserEnv();
    const source = safeLocalStorage.get(SOURCE);
    const parentIndex = parent && (parent.index ?? 0);
    const { origin } = location;
    const create = async () => {
      const terms = [doctorId, parent?._id, parentIndex, origin, source, saveCard, userEnv] as const;
      const result = await this.connection.call('createQuestion', form, ...terms);
      return isSentMeanwhile() ? { ...result, mobilpay: undefined } : result;
    };
    return exactlyOnce(create, () => {
      const question = Questions.findOne(matchesOrder(form, pricing, startedAt));
      if (!question) return undefined;
      const isDone = paymentIsSuccessful(question) || isSentMeanwhile();
      return isDone ? { questionId: question._id } : this.retryPayment(question, isSentMeanwhile);
    });
  }

  /**
   * Starts another payment for the question. If `isCancelled()` is true when the response arrives, the result has no
   * `mobilpay`, so that the patient can't pay.
   */
  retryPayment(question: Question, isCancelled: () => boolean): Promise<CreateQuestionResult> {
    const { _id: questionId, type } = question;
    const begin = async () => {
      const price = type?.price ?? 0;
      const mobilpay = await this.connection.call('restorePayment', questionId, price, location.origin);
      return { questionId, mobilpay: isCancelled() ? undefined : mobilpay };
    };
    // The payment page can't open without the response, so start again if it is lost.
    return exactlyOnce(begin, () => (isCancelled() ? { questionId } : begin()));
  }
}
