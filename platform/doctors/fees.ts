import type { InvoiceData } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { Backend } from '../backend';

/** The latest answer that earns the doctor something; a request for a clarification doesn't. */
const answeredAt = ({ answers = [] }: Question, doctorId: string): Date | undefined =>
  answers.findLast((answer) => answer.doctorId === doctorId && !answer.freeClarificationRequired)?.createdAt;

/** What the doctor has earned since the last withdrawal, in lei, and what an invoice says of it. */
export function feesOwed({ users, questions, now }: Backend, doctorId: string) {
  const { feeTransfers = [] } = users.get(doctorId)?.doctorProfile ?? {};
  const since = feeTransfers.findLast(({ amount }) => amount)?.date ?? new Date(0);
  const earning = questions.find((question) => !!answeredAt(question, doctorId));
  const sumOf = (answers: Question[]) => answers.reduce((sum, { type }) => sum + (type?.doctorFee ?? 0), 0);
  const answered = earning.filter((question) => answeredAt(question, doctorId)! > since);
  // Withdrawals are over whole lei.
  const leftOver = sumOf(earning.filter((question) => !answered.includes(question))) % 1;
  const dates = answered.map((question) => answeredAt(question, doctorId)!.getTime());
  const invoiceData: InvoiceData = {
    numberOfQuestions: answered.length,
    startingDate: new Date(Math.min(now().getTime(), ...dates)),
  };
  return { amount: sumOf(answered) + leftOver, invoiceData };
}
