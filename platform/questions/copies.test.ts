/*
 * Plays random courses in which a patient pays for a question and its copies from two devices, by
 * card or credits, with late results and refunds in between. The test keeps its own record of
 * orders, payment times and what the patient had read, and compares the platform's reactions with
 * it. Time is a variable that moves between steps, and randomness comes from a seed, so a failing
 * course can be replayed.
 */
import { expect, test } from 'vitest';
import type { Question } from '../../model/records/question';
import { CARD_RESULT_TIMEOUT, PAYMENT_AWAITED } from '../../model/rules/payments';
import { MINUTE, SECOND } from '../../model/tables/durations';
import { chanceOf } from '../../model/testing/chance';
import { FlagTypes } from '../../model/tables/feature-flags';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import type { RequestContext } from '../ddp/handlers';
import { finishCardPayment } from '../http/card-payment';
import { questionWizardMethods } from '../methods/question-wizard';
import type { CardOrder } from '../payments/card-processor';
import { createPlatform } from '../platform';
import { blankForm, userEnv } from './blank-form';
import { refundPayment, restorePayment } from './payment';

/**
 * The courses together have to produce each expected event at least once, so much lower numbers
 * could make the final comparison fail.
 */
const COURSES = 200;
const STEPS = 40;

const { APPROVED, PAYMENT_REFUNDED, TRANSACTION_DECLINED } = MobilpayErrorCode;
/**
 * Expects a first transaction with a result code on the question.
 */
const resultOf = ({ transactions }: Question) => transactions![0]!.errorCode!;
const isPaid = (question: Question) => resultOf(question) === APPROVED;
const isRefunded = (question: Question) => resultOf(question) === PAYMENT_REFUNDED;
/**
 * A declined or still unanswered payment leaves the question payable, but a refunded one doesn't.
 */
const isPayable = (question: Question) => !isPaid(question) && !isRefunded(question);

/** One of the patient's devices. The questions on its screen may be outdated. */
interface Device {
  questions: Question[];
  /**
   * Undefined unless the dialog "Alege alt doctor" is open. True if the page said before the dialog opened that the
   * question had been sent.
   */
  dialog?: boolean;
}
interface CardPayment {
  order: CardOrder;
  begunAt: number;
  /** True if the patient read before paying that the question had already been sent. */
  isInformed: boolean;
}

/**
 * Lets a patient pay for a question and its copies in a random order. Throws if the patient unknowingly pays twice, or if
 * a late payment isn't refunded.
 */
function payAtRandom(seed: number): string[] {
  const random = chanceOf(seed);
  // Gives undefined for an empty list, so callers have to allow for having nothing to choose.
  const pick = <T>(items: readonly T[]): T | undefined => items[Math.floor(random() * items.length)];
  let time = Date.UTC(2030, 0, 1);
  // The platform asks for the time on each call, so raising the variable moves its clock too.
  const { backend } = createPlatform({ port: 0, clientFolder: '', now: () => new Date(time) });
  const { cardProcessor, questions, users } = backend;
  backend.flags.insert({ label: FlagTypes.PAYMENT.label, active: true });
  const name = { firstName: 'Ana', lastName: 'Pop' };
  const user = users.insert({ roles: ['patient'], patientProfile: { ...name, credits: 1000 } });
  const doctorProfile = { ...name, verified: true, status: 'green' as const };
  const doctors = [1, 2, 3].map(() => users.insert({ roles: ['doctor'], doctorProfile })._id);

  const events: string[] = [];
  const payments: CardPayment[] = [];
  // Tells when each question was last paid, which decides whether a late result for a copy is
  // still wanted.
  const paidAt = new Map<string, number>();
  const devices: Device[] = [{ questions: [] }, { questions: [] }];
  // The test's own idea of an unanswered card: sent, and less than the timeout ago. An order that
  // is merely open doesn't block another payment.
  const lacksResult = ({ order: { state, sentAt } }: CardPayment) =>
    state === 'sent' && time - sentAt!.getTime() < CARD_RESULT_TIMEOUT;

  /** Updates the device first, like the client. Doesn't pay if this update brings the news that the question was sent. */
  function pay(device: Device, isInformed: boolean, begin: () => string | undefined): void {
    device.questions = questions.find();
    if (!isInformed && device.questions.some(isPaid)) return void events.push('not begun');
    // Has to be worked out before begin(), which may change the orders.
    const isAwaited = payments.some(lacksResult);
    try {
      // Data for the card page means that a card order was opened. Without it, credits covered the
      // price and the question is paid at once.
      const data = begin();
      expect(isAwaited, 'begun while a card had no result').toBe(false);
      events.push(data ? 'begun' : 'paid by credits');
      if (data) payments.push({ order: cardProcessor.order(data)!, begunAt: time, isInformed });
      else paidAt.set(questions.find().at(-1)!._id, time);
    } catch (error) {
      // Other errors are passed on, including that of the failed expectation inside the try block.
      if ((error as { error?: string }).error !== PAYMENT_AWAITED) throw error;
      expect(isAwaited, 'refused although every card had a result').toBe(true);
      events.push('awaited');
    }
  }
  function ask(duplicateQuestionId?: string, userCredits = 0): string | undefined {
    const call = { ...backend, user } as unknown as RequestContext;
    const form = { ...blankForm, duplicateQuestionId, userCredits };
    const terms = [form, pick(doctors)!, null, 0, '', null, false, userEnv] as const;
    // The default lets mobilpay be read even if the method's result has no such field.
    const { mobilpay } = { mobilpay: undefined, ...questionWizardMethods.createQuestion(call, ...terms) };
    return mobilpay?.data;
  }
  function receiveResult({ order, begunAt, isInformed }: CardPayment, result: number): void {
    const question = questions.get(order.charged._id)!;
    const copies = questions.find(({ _id }) => _id !== question._id).filter(isPaid);
    // Has to be judged before the result is processed. If this payment began at second 5 and a
    // copy was paid at second 8, the approval comes too late and must be refunded. Had the copy
    // been paid at second 3, the patient would have begun knowing of it, and the payment would
    // stand.
    const isWanted = isPayable(question) && copies.every(({ _id }) => paidAt.get(_id)! < begunAt);
    finishCardPayment(backend, order, result);
    events.push(order.state);
    if (result !== APPROVED) return;
    expect(order.state).toBe(isWanted ? 'paid' : 'refunded');
    // If another order had already paid for this question, it stays paid although this order is
    // refunded.
    expect(isPaid(questions.get(question._id)!)).toBe(isWanted || isPaid(question));
    if (!isWanted) return;
    // An accepted payment next to a paid copy is allowed only if the patient had read that the
    // question was sent.
    expect(isInformed || !copies.length, 'paid twice without knowing').toBe(true);
    paidAt.set(question._id, time);
  }

  const steps: ((device: Device) => unknown)[] = [
    (device) => (device.questions = questions.find()),
    function retry(device) {
      const shown = pick(device.questions.filter(isPayable));
      // The device may show an outdated state, so the stored question decides whether a retry is
      // possible.
      const question = questions.get(shown?._id);
      if (!question || !isPayable(question)) return;
      const begin = () => restorePayment(backend, question, question.type!.price!, '').data;
      // The second argument is evaluated before pay() refreshes the device, so it reflects what
      // the patient saw on the old screen.
      pay(device, device.questions.some(isPaid), begin);
    },
    function openDialog(device) {
      // Keeps what the page said at this moment, even if the device is refreshed before the
      // patient chooses a doctor.
      device.dialog = device.questions.some(isPaid);
    },
    function askAnotherDoctor(device) {
      const question = pick(device.questions.filter((shown) => !isRefunded(shown)));
      if (!question || device.dialog === undefined) return;
      // In about one case out of five, the patient offers 60 credits, which makes payments without
      // a card possible.
      pay(device, device.dialog, () => ask(question._id, random() < 0.2 ? 60 : 0));
      device.dialog = undefined;
    },
    function submitCard() {
      const payment = pick(payments.filter(({ order }) => order.state === 'open'));
      if (!payment) return;
      Object.assign(payment.order, { state: 'sent', sentAt: new Date(time) });
      // About half of the cards get their result at once. The others stay sent until
      // receiveLateResult picks them, perhaps after the timeout.
      if (random() < 0.5) receiveResult(payment, random() < 0.6 ? APPROVED : TRANSACTION_DECLINED);
    },
    function receiveLateResult() {
      const payment = pick(payments.filter(({ order }) => order.state === 'sent'));
      if (payment) receiveResult(payment, random() < 0.7 ? APPROVED : TRANSACTION_DECLINED);
    },
    function refund() {
      const question = pick(questions.find().filter(isPaid));
      if (question && random() < 0.3) refundPayment(backend, question);
    },
  ];
  // The first question is asked before the random steps, so that there is something to retry, copy
  // or refund.
  pay(devices[0]!, false, () => ask());
  for (let left = STEPS; left; left--) {
    // Most steps take a second, and about one in five takes 16 minutes, so that quick successions
    // mix with long waits.
    time += random() < 0.2 ? 16 * MINUTE : SECOND;
    pick(steps)!(pick(devices)!);
  }
  return events;
}

test('nobody pays a second time without having read that the question is sent, and late payments are refunded', () => {
  const events = new Set<string>();
  for (let seed = 1; seed <= COURSES; seed++) {
    try {
      payAtRandom(seed).forEach((event) => events.add(event));
    } catch (error) {
      // Names the seed, with which payAtRandom repeats the same course.
      throw new Error(`Course ${seed}`, { cause: error });
    }
  }
  // Listed in sorted order for the comparison. An event that no course reached fails the test as
  // well, so it can't pass by missing a case.
  const possible = ['awaited', 'begun', 'not begun', 'paid', 'paid by credits', 'refunded', 'refused'];
  expect([...events].sort()).toEqual(possible);
});
