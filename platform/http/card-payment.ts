/*
 * Simulates a card processor: shows a page with possible outcomes of a payment and records the
 * chosen one. `cardPayment` looks up the order by the form's `data`, marks it as sent and lets the
 * outcome call `finishCardPayment` at once, later or not at all. That function sets the order's
 * final state, sends a notification about a refund and may save a card. The order's `state`
 * decides what a repeated request gets, since only an open order shows the page.
 */
import { copyPaidSince, hasValidCardSaved, isClosed, paymentIsSuccessful } from '../../model/rules/payments';
import { DAY } from '../../model/tables/durations';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import type { Backend } from '../backend';
import { notifyAboutQuestion } from '../notifications/notify';
import type { CardOrder } from '../payments/card-processor';
import { recordPayment } from '../questions/payment';
import { bodyOf, reply, RequestHandler } from './request-handler';
import { HTML, standInPage } from './stand-in-page';

const DELAY = 2000;
const YEAR = 365 * DAY;

const outcomes: { value: string; label: string; settle(pay: (result?: number) => void): void }[] = [
  { value: 'approve', label: 'Aprobă plata', settle: (pay) => pay() },
  {
    value: 'refuse',
    label: 'Refuză plata',
    settle: (pay) => pay(MobilpayErrorCode.TRANSACTION_DECLINED_),
  },
  {
    value: 'approve-later',
    label: 'Aprobă plata după 2 secunde',
    // Without `unref`, the pending timer would keep the process alive. The timer passes no result,
    // so the default, approved, applies.
    settle: (pay) => void setTimeout(pay, DELAY).unref(),
  },
  { value: 'leave', label: 'Lasă plata în așteptare', settle: () => undefined },
];

/** Records the result of a card payment. Refunds an approved payment that can't be used. */
export function finishCardPayment(
  backend: Backend,
  order: CardOrder,
  result: number = MobilpayErrorCode.APPROVED,
): void {
  const { _id, charged, saveCard } = order;
  const isApproved = result === MobilpayErrorCode.APPROVED;
  const question = backend.questions.get(charged._id);
  // A payment isn't needed if the question is already paid or `copyPaidSince` finds a paid copy of
  // it.
  const isNeeded = !paymentIsSuccessful(question) && !copyPaidSince(backend.questions.find(), charged);
  const needed = isNeeded || !isApproved ? result : MobilpayErrorCode.TRANSACTION_DECLINED;
  const recorded = recordPayment(backend, charged._id, needed, _id, charged);
  // An approved payment can still fail here, either because it wasn't needed or because
  // `recordPayment` returned another result. Both cases end as `refunded`, while a result that
  // wasn't approved ends as `refused`.
  const isPaid = recorded === MobilpayErrorCode.APPROVED && isNeeded;
  order.state = isPaid ? 'paid' : isApproved ? 'refunded' : 'refused';
  if (order.state === 'refunded') {
    const late = !question || isClosed(question) ? 'paidAfterEnd' : 'paidTooLate';
    notifyAboutQuestion(backend, charged, isNeeded ? late : 'paidTwice');
  }
  if (!isPaid || !saveCard) return;
  const { _id: userId, patientProfile } = backend.users.get(charged.owner) ?? {};
  // A valid saved card is kept, so a later payment with `saveCard` doesn't replace it.
  if (!userId || !patientProfile || hasValidCardSaved({ patientProfile }, backend.now())) return;
  const tokenExpirationDate = new Date(backend.now().getTime() + YEAR);
  backend.users.update(userId, {
    patientProfile: { ...patientProfile, mobilpay: { panMasked: '4****4242', tokenExpirationDate } },
  });
}

/** Simulates the card processor's payment page, and redirects the patient to the conversation afterwards. */
export const cardPayment: RequestHandler = async ({ platform, request, response, url }) => {
  if (url.pathname !== '/card-payment') return false;
  const { backend } = platform;
  const form =
    request.method === 'POST' ? new URLSearchParams(String(await bodyOf(request))) : url.searchParams;
  const data = form.get('data') ?? '';
  const order = backend.cardProcessor.order(data);
  if (!order) return reply(response, 'text/plain', 'Bad request', 400);
  const { _id: questionId, title, type } = order.charged;
  response.setHeader('cache-control', 'no-store');

  const goOnAt = (address: string) => {
    response.setHeader('location', address);
    return reply(response, 'text/plain', '', 303);
  };
  const conversation = `${order.origin}/conversations/${questionId}`;

  if (!backend.questions.get(questionId) || order.state === 'replaced') return goOnAt(conversation);
  if (order.state !== 'open') return goOnAt(`${conversation}?orderId=${order._id}`);
  const outcome = request.method === 'POST' && outcomes.find(({ value }) => value === form.get('outcome'));
  if (outcome) {
    // The state must change before `settle`, because an immediate outcome sets the final state
    // during that call, which `sent` would otherwise overwrite. It also makes a second POST stop
    // at the check above instead of settling the order twice.
    Object.assign(order, { state: 'sent', sentAt: backend.now() });
    outcome.settle((result) => finishCardPayment(backend, order, result));
    return goOnAt(`${conversation}?orderId=${order._id}`);
  }
  const hidden = { env_key: form.get('env_key') ?? '', data };
  // Redirect after the POST, so that "back" doesn't resubmit the form.
  if (request.method === 'POST')
    return goOnAt(`${backend.rootUrl}card-payment?${new URLSearchParams(hidden)}`);
  const amount = `${type?.price} lei pentru „${title}”. Cum se încheie plata?`;
  return reply(response, HTML, standInPage('Plată cu cardul', amount, 'outcome', outcomes, hidden));
};
