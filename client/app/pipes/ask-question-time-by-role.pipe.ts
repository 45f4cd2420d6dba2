import { inject, Pipe, PipeTransform } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import type { Question, QuestionTransaction } from '@model/records/question';
import { MobilpayErrorCode } from '@model/tables/payment-results';

const isRefund = ({ errorCode }: QuestionTransaction) => errorCode === MobilpayErrorCode.PAYMENT_REFUNDED;

/** Returns the time of assignment (for doctors), payment or creation. Impure, because the role may load late. */
@Pipe({ name: 'askQuestionTimeByRole', pure: false })
export class AskQuestionTimeByRolePipe implements PipeTransform {
  private readonly accounts = inject(Accounts);

  transform(question: Question | null | undefined): Date | undefined {
    const assignedAt = question && this.accounts.role() === 'doctor' && this.assignedAt(question);
    // Ignore refunds, because they don't make the question newer.
    const payment = question?.transactions?.find((transaction) => !isRefund(transaction));
    return assignedAt || payment?.updatedAt || question?.createdAt;
  }

  private assignedAt({ answers, assignedAt, assignedDoctors }: Question): Date | undefined {
    if (answers?.length && assignedAt) return assignedAt;
    return assignedDoctors?.find(({ doctorId }) => doctorId === this.accounts.userId())?.assignedAt;
  }
}
