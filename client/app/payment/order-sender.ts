import { computed, DestroyRef, inject, signal } from '@angular/core';
import { safeLocalStorage, safeSessionStorage } from '@app/data/browser-storage';
import { currentTime } from '@app/data/clock';
import { Questions } from '@app/data/collections';
import { CONNECTION_LOST, ConnectionError, isOutcomeUnknown } from '@app/data/connection-errors';
import { exactlyOnce, repeatIfLost } from '@app/data/exactly-once';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { Drafts } from '@app/services/drafts';
import { HelpersService } from '@app/services/helpers.service';
import { SOURCE } from '@app/services/source-keeper';
import type { CardPaymentForm, CreateQuestionResult } from '@model/contract/question-wizard';
import type { Question } from '@model/records/question';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import type { PricingContext } from '@model/rules/price-lines';
import { isClosed, originalId, paymentIsSuccessful } from '@model/rules/payments';
import { isSameText } from '@model/rules/same-text';
import { DAY } from '@model/tables/durations';
import { DEFAULT_PAGE_SIZE, questionFilters } from '@model/tables/limits';
import type { OrderTerms } from './order-terms';

const EARLIER_ORDER_TIMEOUT_MS = 30_000;

/** Returns the session storage key for login instructions to medical images. The instructions may contain passwords. */
export const linkInfoKey = (drafts: Drafts, draftKey: string): string =>
  `${drafts.userId()}-${draftKey}-link-info`;

/** In milliseconds, by the server's clock. */
export const creationTime = (question: Question | undefined): number => question?.createdAt?.getTime() ?? 0;
const latestCreationTime = () => Math.max(0, ...Array.from(Questions.all(), creationTime));

/** Returns a function that checks whether a question was created from the order. */
export function matchesOrder(
  form: Partial<QuestionForm> & Partial<ConsultationRequestForm>,
  { doctorId, parent }: Pick<PricingContext, 'doctorId' | 'parent'>,
  startedAt: number,
): (question: Question) => boolean {
  const { title, description, nickname, age, gender, isVideoMeeting } = form;
  const copied = Questions.get(form.duplicateQuestionId);
  const since = Math.max(startedAt, creationTime(parent));
  return (question) =>
    // Ignore closed questions, because the patient may send the same question again.
    !isClosed(question) &&
    creationTime(question) > since &&
    // Match a follow-up by its conversation, because the server may choose another doctor.
    (parent ? question.baseId === (parent.baseId ?? parent._id) : question.chosenDoctor === doctorId) &&
    (!copied || [copied._id, originalId(copied)].includes(question.type?.duplicateQuestionId ?? '')) &&
    !!question.videoMeetingDetails?.interval === !!isVideoMeeting &&
    isSameText(question.title, title) &&
    isSameText(question.description, description) &&
    isSameText(question.patientDetails?.nickname, nickname) &&
    (question.patientDetails?.age ?? undefined) === (age ?? undefined) &&
    (question.patientDetails?.gender ?? undefined) === (gender ?? undefined);
}

/** Starts another payment for the question. Resolves with the form that opens the card page. */
export const retryPayment = (
  connection: PlatformConnection,
  { _id, type }: Question,
): Promise<CardPaymentForm> =>
  repeatIfLost(() => connection.call('restorePayment', _id, type?.price ?? 0, location.origin));

/**
 * Sends an order only once, even if the response gets lost, the page is reloaded or another tab sends it too. After 30
 * seconds without a result, the next click may send it again.
 */
export class OrderSender {
  private readonly connection = inject(PlatformConnection);
  private readonly destroyRef = inject(DestroyRef);
  private readonly drafts = inject(Drafts);
  private readonly helpers = inject(HelpersService);

  /** Only questions created after this time can be the result of this order. */
  readonly startedAt = signal(Infinity);
  /** The question created from this order, even if it was sent from another tab. */
  readonly sent = computed(() =>
    Questions.findOne(matchesOrder(this.terms.form(), this.terms.pricing(), this.startedAt())),
  );

  constructor(private readonly terms: OrderTerms) {
    const questions = subscribeTo('questions', () => [DEFAULT_PAGE_SIZE, questionFilters.PATIENT, '']);
    const { startedAt } = this.drafts.read<{ startedAt: number }>(terms.draftKey) ?? {};
    if (startedAt) this.startedAt.set(startedAt);
    else {
      onFirstValue(questions.ready, () => {
        const latest = latestCreationTime();
        // The order may already exist if the page was closed before the response, or if it's a second opinion that awaits
        // its payment. In both cases, also consider questions of the last day.
        const mayBeSent = this.drafts.read(this.sendingKey) || terms.form().duplicateQuestionId;
        this.startedAt.set(mayBeSent ? Math.min(latest, currentTime().getTime() - DAY) : latest);
      });
    }
  }

  /**
   * Waits until a newer question arrives, at most until 30 seconds after an attempt without a response: the server may
   * still be creating its question.
   */
  async awaitEarlierOrder(): Promise<void> {
    const { sentAt = 0, latest = 0 } =
      this.drafts.read<{ sentAt: number; latest: number }>(this.sendingKey) ?? {};
    const isOver = () => latestCreationTime() > latest || Date.now() > sentAt + EARLIER_ORDER_TIMEOUT_MS;
    while (!isOver()) {
      // Don't send the order if the form was closed during this wait. The earlier order may still succeed, so the outcome
      // is unknown.
      if (this.destroyRef.destroyed) throw new ConnectionError(CONNECTION_LOST);
      await new Promise((resolve) => setTimeout(resolve, 500));
    }
  }

  async send(form: QuestionForm | ConsultationRequestForm, saveCard: boolean): Promise<CreateQuestionResult> {
    const pricing = this.terms.pricing();
    const isCreated = matchesOrder(form, pricing, this.startedAt());
    this.drafts.write(this.sendingKey, { sentAt: Date.now(), latest: latestCreationTime() });
    const result = await exactlyOnce(
      () => this.create(form, pricing, saveCard),
      async () => {
        const question = Questions.findOne(isCreated);
        if (!question) return undefined;
        const mobilpay = paymentIsSuccessful(question)
          ? undefined
          : await retryPayment(this.connection, question);
        return { questionId: question._id, mobilpay };
      },
    );
    this.removeDrafts();
    return result;
  }

  removeDrafts(): void {
    this.drafts.remove(this.terms.draftKey, this.sendingKey);
    safeSessionStorage.remove(linkInfoKey(this.drafts, this.terms.draftKey));
  }

  /** The storage key of the note that the server may still be creating the question. */
  private get sendingKey(): string {
    return `${this.terms.draftKey}-sending`;
  }

  private async create(
    form: QuestionForm | ConsultationRequestForm,
    { doctorId, parent }: PricingContext,
    saveCard: boolean,
  ): Promise<CreateQuestionResult> {
    const parentIndex = parent && (parent.index ?? 0);
    const source = safeLocalStorage.get(SOURCE);
    try {
      const userEnv = await this.helpers.getUserEnv();
      const args = [doctorId, parent?._id, parentIndex, location.origin, source, saveCard, userEnv] as const;
      return await this.connection.call('createQuestion', form, ...args);
    } catch (error) {
      // After a lost response, keep the note, because the server may still be creating the question.
      if (!isOutcomeUnknown(error)) this.drafts.remove(this.sendingKey);
      throw error;
    }
  }
}
