import { expect, test } from 'vitest';
import type { Question } from '../../model/records/question';
import { CARD_RESULT_TIMEOUT, PAYMENT_AWAITED } from '../../model/rules/payments';
import { MINUTE, SECOND } from '../../model/tables/durations';
import { FlagTypes } from '../../model/tables/feature-flags';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import type { RequestContext } from '../ddp/handlers';
import { finishCardPayment } from '../http/card-payment';
import { questionWizardMethods } from '../methods/question-wizard';
import type { CardOrder } from '../payments/card-processor';
import { createPlatform } from '../platform';
import { blankForm, userEnv } from './blank-form';
import { refundPayment, restorePayment } from './payment';

const { APPROVED, PAYMENT_REFUNDED, TRANSACTION_DECLINED } = MobilpayErrorCode;
const stateOf = ({ transactions }: Question) => transactions![0]!.errorCode!;
const isPaid = (question: Question) => stateOf(question) === APPROVED;
const isPayable = (question: Question) =>
  stateOf(question) !== APPROVED && stateOf(question) !== PAYMENT_REFUNDED;

/** Returns a function that returns the same sequence of numbers from 0 to 1 for the same seed. */
const randomNumbers = (seed: number) => () => {
  seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0;
  return seed / 2 ** 32;
};

interface Payment {
  order: CardOrder;
  begunAt: number;
  /** True if the patient had read before that the question was sent to another doctor. */
  knowsOfCopy: boolean;
}

/** Lets a patient pay for a question and its copies in a random order, on two devices. Throws at the first fault. */
function payAtRandom(seed: number): string[] {
  const random = randomNumbers(seed);
  const pick = <T>(items: readonly T[]): T | undefined => items[Math.floor(random() * items.length)];
  let time = Date.UTC(2030, 0, 1);
  const { backend } = createPlatform({ port: 0, clientFolder: '', now: () => new Date(time) });
  backend.flags.insert({ label: FlagTypes.PAYMENT.label, active: true });
  const name = { firstName: 'Ana', lastName: 'Pop' };
  const user = backend.users.insert({ roles: ['patient'], patientProfile: { ...name, credits: 1000 } });
  const doctorProfile = { ...name, verified: true, status: 'green' as const };
  const doctors = [1, 2, 3].map(() => backend.users.insert({ roles: ['doctor'], doctorProfile })._id);

  const log: string[] = [];
  const payments: Payment[] = [];
  const paidAt = new Map<string, number>();
  const devices = [0, 1].map(() => ({
    questions: [] as Question[],
    dialog: undefined as boolean | undefined,
  }));
  const isWaiting = ({ order: { state, sentAt } }: Payment) =>
    state === 'sent' && time - sentAt!.getTime() < CARD_RESULT_TIMEOUT;

  /** Starts a payment, unless the device learns only now that the question was sent. */
  function press(
    device: (typeof devices)[number],
    knowsOfCopy: boolean,
    begin: () => string | undefined,
  ): void {
    device.questions = backend.questions.find();
    if (!knowsOfCopy && device.questions.some(isPaid)) return void log.push('stopped');
    const isAwaited = payments.some(isWaiting);
    try {
      const data = begin();
      expect(isAwaited, 'paid while a card had no result').toBe(false);
      const asked = backend.questions.find().at(-1)!;
      if (data) payments.push({ order: backend.cardProcessor.order(data)!, begunAt: time, knowsOfCopy });
      else paidAt.set(asked._id, time);
      log.push(data ? 'begun' : 'credits');
    } catch (error) {
      if ((error as { error?: string }).error !== PAYMENT_AWAITED) throw error;
      expect(isAwaited, 'refused although no card was waiting').toBe(true);
      log.push('awaited');
    }
  }
  function ask(doctorId: string, duplicateQuestionId?: string): string | undefined {
    const form = {
      ...blankForm,
      duplicateQuestionId,
      userCredits: duplicateQuestionId && random() < 0.2 ? 60 : 0,
    };
    const call = { ...backend, user } as unknown as RequestContext;
    const result = questionWizardMethods.createQuestion(
      call,
      form,
      doctorId,
      null,
      0,
      '',
      null,
      false,
      userEnv,
    );
    return 'mobilpay' in result ? result.mobilpay?.data : undefined;
  }
  function end({ order, begunAt, knowsOfCopy }: Payment, result: number): void {
    const question = backend.questions.get(order.charged._id)!;
    const others = backend.questions.find(({ _id }) => _id !== question._id).filter(isPaid);
    const isWanted = isPayable(question) && others.every(({ _id }) => paidAt.get(_id)! < begunAt);
    finishCardPayment(backend, order, result);
    log.push(order.state);
    if (result !== APPROVED) return;
    expect(order.state, 'money of a late card').toBe(isWanted ? 'paid' : 'refunded');
    expect(isPaid(backend.questions.get(question._id)!)).toBe(isWanted || isPaid(question));
    if (!isWanted) return;
    expect(knowsOfCopy || !others.length, 'paid twice unknowingly').toBe(true);
    paidAt.set(question._id, time);
  }

  const steps = [
    () => (pick(devices)!.questions = backend.questions.find()),
    function retry() {
      const device = pick(devices)!;
      const question = pick(device.questions.filter(isPayable));
      if (!question || !isPayable(backend.questions.get(question._id)!)) return;
      press(
        device,
        device.questions.some(isPaid),
        () => restorePayment(backend, backend.questions.get(question._id)!, question.type!.price!, '').data,
      );
    },
    function openDialog() {
      const device = pick(devices)!;
      device.dialog = device.questions.some(isPaid);
    },
    function askAnother() {
      const device = pick(devices)!;
      const question = pick(device.questions.filter((shown) => stateOf(shown) !== PAYMENT_REFUNDED));
      if (!question || device.dialog === undefined) return;
      press(device, device.dialog, () => ask(pick(doctors)!, question._id));
      device.dialog = undefined;
    },
    function submitCard() {
      const payment = pick(payments.filter(({ order }) => order.state === 'open'));
      if (!payment) return;
      Object.assign(payment.order, { state: 'sent', sentAt: new Date(time) });
      if (random() < 0.5) end(payment, random() < 0.6 ? APPROVED : TRANSACTION_DECLINED);
    },
    function receiveResult() {
      const payment = pick(payments.filter(({ order }) => order.state === 'sent'));
      if (payment) end(payment, random() < 0.7 ? APPROVED : TRANSACTION_DECLINED);
    },
    function refund() {
      const question = pick(backend.questions.find().filter(isPaid));
      if (question && random() < 0.3) refundPayment(backend, question);
    },
  ];
  press(devices[0]!, false, () => ask(doctors[0]!));
  for (let left = 40; left; left--) {
    time += random() < 0.2 ? 16 * MINUTE : SECOND;
    pick(steps)!();
  }
  return log;
}

test('a patient pays twice only after reading that the question was sent, and gets late money back', () => {
  const seen = new Set<string>();
  for (let seed = 1; seed <= Number(process.env['COURSES'] ?? 100); seed++) {
    try {
      payAtRandom(seed).forEach((event) => seen.add(event));
    } catch (error) {
      throw new Error(`Course ${seed}`, { cause: error });
    }
  }
  expect([...seen].sort()).toEqual(['awaited', 'begun', 'credits', 'paid', 'refunded', 'refused', 'stopped']);
});
