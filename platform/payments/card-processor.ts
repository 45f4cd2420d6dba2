import { randomBytes } from 'node:crypto';
import type { CardPaymentForm } from '../../model/contract/question-wizard';
import type { Question } from '../../model/records/question';
import { CARD_RESULT_TIMEOUT } from '../../model/rules/payments';

export interface CardOrder {
  _id: string;
  /** The question as it was when the payment began. Later price changes don't affect this order. */
  charged: Question;
  saveCard: boolean;
  /** Origin of the client, where the patient returns after paying. */
  origin: string;
  /** `refunded`: the payment was approved, but couldn't be used. */
  state: 'open' | 'sent' | 'paid' | 'refused' | 'refunded' | 'replaced';
  sentAt?: Date;
}

/** Origin of the phone app, or of a website that runs on the same machine. */
const OWN_DEVICE = /^(https?|app):\/\/(localhost|127\.0\.0\.1|10\.0\.2\.2)(:\d+)?(?=\/?$)/;

/** Stores card payments under random keys, so that strangers can't open a payment page. */
export class CardProcessor {
  private readonly orders = new Map<string, CardOrder>();

  constructor(private readonly rootUrl: string) {}

  begin(charged: Question, origin: string, saveCard = this.savesCard(charged._id)): CardPaymentForm {
    for (const order of this.ordersOf(charged._id)) if (order.state === 'open') order.state = 'replaced';
    const [client = new URL(this.rootUrl).origin] = OWN_DEVICE.exec(origin) ?? [];
    const secret = () => randomBytes(24).toString('base64url');
    const data = secret();
    this.orders.set(data, { _id: secret(), charged, saveCard, origin: client, state: 'open' });
    return { action: `${this.rootUrl}card-payment`, env_key: secret(), data };
  }

  order(data: string | null): CardOrder | undefined {
    return this.orders.get(data ?? '');
  }

  /** True after the patient has submitted the card, until a result arrives or the time limit is over. */
  awaitsResult(questionId: string, now: Date): boolean {
    return this.ordersOf(questionId).some(
      ({ state, sentAt }) => state === 'sent' && now.getTime() - sentAt!.getTime() < CARD_RESULT_TIMEOUT,
    );
  }

  private savesCard(questionId: string): boolean {
    return this.ordersOf(questionId).some(({ saveCard }) => saveCard);
  }

  private ordersOf(questionId: string): CardOrder[] {
    return [...this.orders.values()].filter(({ charged }) => charged._id === questionId);
  }
}
