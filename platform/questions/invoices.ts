/*
 * Creates numbered invoices for payments and refunds, with the patient's details copied in at the
 * time of issue.
 */
import type { Invoice } from '../../model/records/invoice';
import type { Question } from '../../model/records/question';
import { VAT } from '../../model/tables/prices';
import type { Backend } from '../backend';

const FIRST_NUMBER = 10_001;

/** Creates the invoice for a payment, or for a refund if the price is negative. */
export function issueInvoice(
  { users, invoices, now }: Backend,
  question: Question,
  transaction: string,
  price = question.type?.price ?? 0,
  fullName?: string,
): Invoice {
  const { _id, baseId, index, owner, patientDetails, type } = question;
  const { firstName, lastName } = users.get(owner)?.patientProfile ?? {};
  // The next number is the highest so far plus one. With no invoices, the maximum is 10,000, so
  // the first gets 10,001. Invoices without a number count as 0.
  const latest = Math.max(FIRST_NUMBER - 1, ...invoices.find().map(({ number = 0 }) => number));
  return invoices.insert({
    number: latest + 1,
    createdAt: now(),
    transaction,
    question: _id,
    base: baseId,
    index,
    owner,
    fullName: fullName ?? `${firstName ?? ''} ${lastName ?? ''}`.trim(),
    city: patientDetails?.city,
    type: type?.name,
    price,
    vat: VAT,
  });
}
