import { computed, inject, Signal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { answerOf } from '@app/data/answer-of';
import type { Question } from '@model/records/question';
import { paymentIsRefunded } from '@model/rules/payments';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';

/** What the signed-in doctor earns with the answer, in lei. Of several who were sent the question, each by the own tariff. */
export function doctorFee(question: () => Question): Signal<number | undefined> {
  const { role } = inject(Accounts);
  const ownFee = answerOf('computeDoctorFeeForDynamicQuestion', () => {
    const { _id, chosenDoctor, assignedDoctors = [] } = question();
    const isShared = chosenDoctor === dynamicDoctor._id && assignedDoctors.length > 1;
    return role() === 'doctor' && isShared ? [_id] : null;
  });
  // The fee goes with a refund.
  return computed(() => (paymentIsRefunded(question()) ? 0 : ownFee.value() || question().type?.doctorFee));
}
