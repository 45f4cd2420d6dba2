import { hasValidCardSaved } from '../../model/rules/payments';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import type { Backend } from '../backend';
import type { CardOrder } from '../payments/card-processor';
import { recordPayment } from '../questions/payment';
import { bodyOf, reply, RequestHandler } from './request-handler';
import { HTML, testPage } from './test-page';

const DELAY = 2000;
const YEAR = 365 * 24 * 3_600_000;

/** How a payment can end. */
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
    settle: (pay) => void setTimeout(pay, DELAY).unref(),
  },
  { value: 'leave', label: 'Lasă plata în așteptare', settle: () => undefined },
];

function pay(backend: Backend, { _id, questionId, saveCard }: CardOrder, result?: number): void {
  if (recordPayment(backend, questionId, result, _id) !== MobilpayErrorCode.APPROVED || !saveCard) return;
  const { _id: userId, patientProfile } = backend.users.get(backend.questions.get(questionId)?.owner) ?? {};
  if (!userId || !patientProfile || hasValidCardSaved({ patientProfile }, backend.now())) return;
  const tokenExpirationDate = new Date(backend.now().getTime() + YEAR);
  backend.users.update(userId, {
    patientProfile: { ...patientProfile, mobilpay: { panMasked: '4****4242', tokenExpirationDate } },
  });
}

/** Stands in for the card processor's page, and sends the patient back to the question's conversation. */
export const cardPayment: RequestHandler = async ({ platform, request, response, url }) => {
  if (url.pathname !== '/card-payment') return false;
  const { backend } = platform;
  const form = new URLSearchParams(request.method === 'POST' ? String(await bodyOf(request)) : '');
  const data = form.get('data') ?? '';
  const order = backend.cardProcessor.order(data);
  const question = backend.questions.get(order?.questionId);
  if (!order || !question) return reply(response, 'text/plain', 'Bad request', 400);
  response.setHeader('cache-control', 'no-store');

  const outcome = outcomes.find(({ value }) => value === form.get('outcome'));
  if (!outcome) {
    const amount = `${question.type?.price} lei pentru „${question.title}”. Cum se încheie plata?`;
    const hidden = { env_key: form.get('env_key') ?? '', data };
    return reply(response, HTML, testPage('Plată cu cardul', amount, 'outcome', outcomes, hidden));
  }
  outcome.settle((result) => pay(backend, order, result));
  response.setHeader('location', `${backend.rootUrl}conversations/${question._id}?orderId=${order._id}`);
  return reply(response, 'text/plain', '', 303);
};
