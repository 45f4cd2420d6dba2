import { computed, inject, Signal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { answerOf } from '@app/data/answer-of';
import type { Question } from '@model/records/question';
import { isWaitingFor } from '@model/rules/awaited-answers';
import { standingProposal } from '@model/rules/calls';
import { answerFee, paymentIsRefunded } from '@model/rules/payments';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';

/**
 * What the signed-in doctor earns with the answer, in lei. Of several who were sent the question, each by the own tariff;
 * nothing with a consultation that a colleague holds.
 */
export function doctorFee(question: () => Question): Signal<number> {
  const { role, userId } = inject(Accounts);
  const ownFee = answerOf('computeDoctorFeeForDynamicQuestion', () => {
    const { _id, chosenDoctor, assignedDoctors = [] } = question();
    const isShared = chosenDoctor === dynamicDoctor._id && assignedDoctors.length > 1;
    return role() === 'doctor' && isShared && !paymentIsRefunded(question()) ? [_id] : null;
  });
  const isColleagues = () => {
    const holder = standingProposal(question())?.doctorId;
    return !!holder && holder !== userId() && !isWaitingFor(question(), userId() ?? '');
  };
  return computed(() => (isColleagues() ? 0 : ownFee.value() || answerFee(question())));
}
