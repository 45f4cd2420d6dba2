import { computed, inject, Signal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { currentTime } from '@app/data/clock';
import type { Question } from '@model/records/question';
import { isColleagues } from '@model/rules/calls';
import { answerFee, paymentIsRefunded } from '@model/rules/payments';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';

/** The signed-in doctor no longer has the question's call: its hour, its room and its fee are a colleague's. */
export function callTakenOver(question: () => Question): Signal<boolean> {
  const { role, userId } = inject(Accounts);
  return computed(() => role() === 'doctor' && isColleagues(question(), userId() ?? '', currentTime()));
}

/**
 * What the signed-in doctor earns with the answer, in lei. Of several who were sent the question, each by the own tariff;
 * nothing with a call that a colleague holds.
 */
export function doctorFee(question: () => Question): Signal<number> {
  const { role } = inject(Accounts);
  const isLost = callTakenOver(question);
  const ownFee = methodResource('computeDoctorFeeForDynamicQuestion', () => {
    const { _id, chosenDoctor, assignedDoctors = [] } = question();
    const isShared = chosenDoctor === dynamicDoctor._id && assignedDoctors.length > 1;
    return role() === 'doctor' && isShared && !paymentIsRefunded(question()) ? [_id] : null;
  });
  return computed(() => (isLost() ? 0 : ownFee.value() || answerFee(question())));
}
