import { effect, inject, Injectable, Injector } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { Questions } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { onDevice } from '@app/data/kept';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { isLost } from '@app/data/unanswered';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { Drafts } from '@app/services/drafts';
import { HelpersService } from '@app/services/helpers.service';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { Question } from '@model/records/question';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import { PAYMENT_AWAITED, paymentIsSuccessful } from '@model/rules/payments';
import { DEFAULT_PAGE_SIZE, questionFilters } from '@model/tables/limits';
import { filter, firstValueFrom } from 'rxjs';

export interface Addressee {
  doctorId: string;
  /** The question that is followed up, and its position in the thread. */
  parentId?: string | null;
  parentIndex?: number | null;
  saveCard: boolean;
  /** Where what is sent is kept until it has been accepted. */
  draftKey?: string;
}

const MARK = '-sent';
/** Beside a draft: when it was sent, while it isn't known whether it arrived. */
const markOf = (draftKey: string) => draftKey + MARK;

/** The patient's latest questions. */
const LATEST = [DEFAULT_PAGE_SIZE, questionFilters.PATIENT, ''] as const;

/** The moment at which it was sent marks a question. */
const isSentAt =
  (sentAt: number) =>
  ({ userEnv }: Question): boolean =>
    userEnv?.date.getTime() === sentAt;

/** The same words to the same doctor, who hasn't answered yet: another tab or device has sent them. */
const isAskedBy =
  (form: QuestionForm, { doctorId, parentId }: Addressee) =>
  (question: Question): boolean =>
    question.chosenDoctor === doctorId &&
    (question.parentId ?? null) === (parentId ?? null) &&
    question.title === form.title &&
    question.description === form.description &&
    question.videoMeetingDetails?.interval?.startingTime.getTime() ===
      form.videoMeetingDetails?.interval?.startingTime.getTime() &&
    !question.answers?.length &&
    !question.noAnswerNeeded;

/** Sends questions of every kind to the platform, each exactly once, whatever the connection does. */
@Injectable({ providedIn: 'root' })
export class QuestionSender {
  private readonly connection = inject(PlatformConnection);
  private readonly drafts = inject(Drafts);
  private readonly helpers = inject(HelpersService);
  private readonly injector = inject(Injector);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  async send(
    form: QuestionForm | ConsultationRequestForm,
    addressee: Addressee,
  ): Promise<CreateQuestionResult> {
    const { doctorId, parentId, parentIndex, saveCard, draftKey = '' } = addressee;
    const sentElsewhere = 'description' in form && (await this.takeUp(isAskedBy(form, addressee)));
    if (sentElsewhere) {
      this.forget(draftKey);
      return sentElsewhere;
    }
    const env = await this.helpers.getUserEnv();
    const source = onDevice.get('source');
    if (draftKey) this.drafts.write(markOf(draftKey), { sentAt: env.date.getTime() });
    try {
      const answer = await createOnce(
        () =>
          this.connection.call(
            'createQuestion',
            form,
            doctorId,
            parentId,
            parentIndex,
            location.origin,
            source,
            saveCard,
            env,
          ),
        () => this.takeUp(isSentAt(env.date.getTime())),
      );
      this.forget(draftKey);
      return answer;
    } catch (error) {
      if (!isLost(error)) this.drafts.remove(markOf(draftKey));
      throw error;
    }
  }

  /**
   * Has the calling component left for the question that its draft has become after all, if its page was left before the
   * answer came: also one that the platform stores only now.
   */
  leaveIfSentEarlier(draftKey: string, leaveFor: (address: string) => unknown): void {
    const { sentAt } = this.drafts.read<{ sentAt: number }>(markOf(draftKey)) ?? {};
    if (!sentAt) return;
    subscribeTo('questions', () => [...LATEST]);
    const arrived = effect(() => {
      const question = Questions.findOne(isSentAt(sentAt));
      if (!question) return;
      arrived.destroy();
      this.forget(draftKey);
      // One that isn't paid says so itself.
      if (paymentIsSuccessful(question)) {
        this.toasts.success(this.translate.instant('Întrebarea ta a fost deja trimisă.'));
      }
      leaveFor(`/conversations/${question._id}`);
    });
  }

  /** Whether this draft has become a question, if its page was left before the answer came. */
  async wasSentEarlier(draftKey: string): Promise<boolean> {
    const { sentAt } = this.drafts.read<{ sentAt: number }>(markOf(draftKey)) ?? {};
    return !!sentAt && !!(await this.find(isSentAt(sentAt)));
  }

  /** The patient has found this question by another way than the wizard, where its draft would still wait. */
  forgetDraftOf(question: Question): void {
    for (const mark of this.drafts.keys().filter((key) => key.endsWith(MARK))) {
      const { sentAt } = this.drafts.read<{ sentAt: number }>(mark) ?? {};
      if (sentAt && isSentAt(sentAt)(question)) this.forget(mark.slice(0, -MARK.length));
    }
  }

  /** The draft has become a question. */
  private forget(draftKey: string): void {
    this.drafts.remove(draftKey, markOf(draftKey));
  }

  /** Goes on with a question that the platform has already, from where it has it. */
  private async takeUp(isIt: (question: Question) => boolean): Promise<CreateQuestionResult | undefined> {
    const question = await this.find(isIt);
    if (!question) return undefined;
    const stored = { questionId: question._id, freeQuestion: true };
    if (paymentIsSuccessful(question)) return stored;
    return this.restore(question).catch((error) => {
      if (error.error === PAYMENT_AWAITED) return stored;
      throw error;
    });
  }

  /** Begins another payment of a question that waits for it. */
  async restore({ _id: questionId, type }: Question): Promise<CreateQuestionResult> {
    const begin = () => this.connection.call('restorePayment', questionId, type?.price ?? 0, location.origin);
    // Nobody could pay with what got lost: another one takes its place.
    return { questionId, mobilpay: await createOnce(begin, begin) };
  }

  private async find(isIt: (question: Question) => boolean): Promise<Question | undefined> {
    const latest = this.connection.subscribe('questions', ...LATEST);
    try {
      await firstValueFrom(toObservable(latest.ready, { injector: this.injector }).pipe(filter(Boolean)));
      return Questions.findOne(isIt);
    } finally {
      latest.stop();
    }
  }
}
