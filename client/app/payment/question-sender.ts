import { inject, Injectable, Injector } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { Questions } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { isLost, NOT_SENT, Unanswered } from '@app/data/unanswered';
import { HelpersService } from '@app/services/helpers.service';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import type { UserEnv } from '@model/records/user';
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
}

/** Sends questions of every kind to the platform, each exactly once, whatever the connection does. */
@Injectable({ providedIn: 'root' })
export class QuestionSender {
  private readonly connection = inject(PlatformConnection);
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
    { doctorId, parentId, parentIndex, saveCard }: Addressee,
  ): Promise<CreateQuestionResult> {
    const env = await this.helpers.getUserEnv();
    const source = localStorage.getItem('source');
    return createOnce(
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
      () => this.find(env),
    );
  }

  /** The moment at which it was sent marks the question. */
  private async find({ date }: UserEnv): Promise<CreateQuestionResult | undefined> {
    const latest = this.connection.subscribe('questions', DEFAULT_PAGE_SIZE, questionFilters.PATIENT, '');
    try {
      await firstValueFrom(toObservable(latest.ready, { injector: this.injector }).pipe(filter(Boolean)));
      const found = Questions.findOne(({ userEnv }) => userEnv?.date.getTime() === date.getTime());
      if (!found) return undefined;
      const { _id: questionId, type } = found;
      if (paymentIsSuccessful(found)) return { questionId, freeQuestion: true };
      const price = type?.price ?? 0;
      return { mobilpay: await this.connection.call('restorePayment', questionId, price, location.origin) };
    } finally {
      latest.stop();
    }
  }
}
