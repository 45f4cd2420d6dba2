import { randomBytes } from 'node:crypto';
import type { CardPaymentForm } from '../../model/contract/question-wizard';

export interface CardOrder {
  _id: string;
  questionId: string;
  /** The patient wants to pay with the same card again. */
  saveCard: boolean;
}

/** Keeps what patients are about to pay by card, under the secret that their browser takes to the payment page. */
export class CardProcessor {
  private readonly orders = new Map<string, CardOrder>();

  constructor(private readonly rootUrl: string) {}

  /** What the client posts to open the payment page. A further try keeps what the patient said about the card. */
  begin(questionId: string, saveCard = this.savesCard(questionId)): CardPaymentForm {
    const secret = () => randomBytes(24).toString('base64url');
    const data = secret();
    this.orders.set(data, { _id: secret(), questionId, saveCard });
    return { action: `${this.rootUrl}card-payment`, env_key: secret(), data };
  }

  order(data: string | null): CardOrder | undefined {
    return this.orders.get(data ?? '');
  }

  private savesCard(questionId: string): boolean {
    return [...this.orders.values()].some((order) => order.questionId === questionId && order.saveCard);
  }
}
