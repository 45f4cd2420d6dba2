import { randomBytes } from 'node:crypto';
import type { CardPaymentForm } from '../../model/contract/question-wizard';
import type { Question } from '../../model/records/question';
import { CARD_RESULT_TIMEOUT } from '../../model/rules/payments';

export interface CardOrder {
  _id: string;
  /** The question as it was when the payment began: this bill is paid, whatever happens to its price meanwhile. */
  charged: Question;
  /** The patient wants to pay with the same card again. */
  saveCard: boolean;
  /** Where the client runs that the patient comes back to. */
  origin: string;
  /** Money that was not needed (any more) goes back. A question has one order at a time that can still be paid. */
  state: 'open' | 'sent' | 'paid' | 'refused' | 'refunded' | 'replaced';
  /** When the patient gave the card: from then on a result is awaited. */
  sentAt?: Date;
}

/**
 * Where the phone app's page lies on any system, and a page that is served on the same machine. From anywhere else the
 * patient comes back to the platform's own address.
 */
const OWN_DEVICE = /^(https?|app):\/\/(localhost|127\.0\.0\.1|10\.0\.2\.2)(:\d+)?(?=\/?$)/;

/** Keeps what patients are about to pay by card, under the secret that their browser takes to the payment page. */
export class CardProcessor {
  private readonly orders = new Map<string, CardOrder>();

  constructor(private readonly rootUrl: string) {}

  /**
   * What the client posts to open the payment page, which leads back to the client's own origin: the phone app has
   * another one than the platform. A further try keeps what the patient said about the card.
   */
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

  /** The patient has given the card for a question, and its result may still come. */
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
