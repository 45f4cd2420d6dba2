import { inject, Injectable, Injector } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { Questions } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { onDevice } from '@app/data/kept';
import { PlatformConnection } from '@app/data/platform-connection';
import { isLost, NOT_SENT, Unanswered } from '@app/data/unanswered';
import { Drafts } from '@app/services/drafts';
import { HelpersService } from '@app/services/helpers.service';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { Question } from '@model/records/question';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import { paymentIsSuccessful } from '@model/rules/payments';
import { FlagTypes } from '@model/tables/feature-flags';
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

/** Beside a draft: when it was sent, while it isn't known whether it arrived. */
const markOf = (draftKey: string) => `${draftKey}-sent`;

/** Sends questions of every kind to the platform, each exactly once, whatever the connection does. */
@Injectable({ providedIn: 'root' })
export class QuestionSender {
  private readonly connection = inject(PlatformConnection);
  private readonly drafts = inject(Drafts);
  private readonly helpers = inject(HelpersService);
  private readonly injector = inject(Injector);

  /** Rejects when that can't be learned: then nothing is to be sent either. */
  async paymentsAreOn(): Promise<boolean> {
    try {
      return await this.connection.call('fetchFlagState', FlagTypes.PAYMENT);
    } catch (error) {
      throw isLost(error) ? new Unanswered(NOT_SENT) : error;
    }
  }

  async send(
    form: QuestionForm | ConsultationRequestForm,
    { doctorId, parentId, parentIndex, saveCard, draftKey = '' }: Addressee,
  ): Promise<CreateQuestionResult> {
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
        () => this.takeUp(env.date.getTime()),
      );
      this.drafts.remove(draftKey, markOf(draftKey));
      return answer;
    } catch (error) {
      if (!isLost(error)) this.drafts.remove(markOf(draftKey));
      throw error;
    }
  }

  /** The question that a draft has become after all, if its page was left before the answer came. */
  async sentEarlier(draftKey: string): Promise<Question | undefined> {
    const { sentAt } = this.drafts.read<{ sentAt: number }>(markOf(draftKey)) ?? {};
    if (!sentAt) return undefined;
    const question = await this.find(sentAt);
    this.drafts.remove(markOf(draftKey), ...(question ? [draftKey] : []));
    return question;
  }

  /** Goes on with a question whose answer was lost, from where the platform has it. */
  private async takeUp(sentAt: number): Promise<CreateQuestionResult | undefined> {
    const question = await this.find(sentAt);
    if (!question) return undefined;
    const { _id: questionId, type } = question;
    if (paymentIsSuccessful(question)) return { questionId, freeQuestion: true };
    const price = type?.price ?? 0;
    return { mobilpay: await this.connection.call('restorePayment', questionId, price, location.origin) };
  }

  /** The moment at which it was sent marks the question. */
  private async find(sentAt: number): Promise<Question | undefined> {
    const latest = this.connection.subscribe('questions', DEFAULT_PAGE_SIZE, questionFilters.PATIENT, '');
    try {
      await firstValueFrom(toObservable(latest.ready, { injector: this.injector }).pipe(filter(Boolean)));
      return Questions.findOne(({ userEnv }) => userEnv?.date.getTime() === sentAt);
    } finally {
      latest.stop();
    }
  }
}
