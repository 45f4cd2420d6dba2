/*
 * Works out what the signed-in doctor earns from a question, and whether a colleague has taken
 * over its call. Both functions use `inject`, so they must be called in an injection context, and
 * both return signals that follow the question.
 */
import { computed, inject, Signal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { currentTime } from '@app/data/clock';
import type { Question } from '@model/records/question';
import { roundNumber } from '@model/rules/vat';
import { isHeldByColleague } from '@model/rules/calls';
import { answerFee, paymentIsRefunded } from '@model/rules/payments';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';

export function callTakenOver(question: () => Question): Signal<boolean> {
  const { role, userId } = inject(Accounts);
  return computed(() => role() === 'doctor' && isHeldByColleague(question(), userId() ?? '', currentTime()));
}

/** The signed-in doctor's fee in lei. 0 if another doctor has taken over the phone or video call. */
export function doctorFee(question: () => Question): Signal<number> {
  const { role } = inject(Accounts);
  const isLost = callTakenOver(question);
  // The server computes the fee only when several doctors share a question put to the first
  // available doctor. With one assigned doctor, or after a refund, the arguments are null.
  const ownFee = methodResource('computeDoctorFeeForDynamicQuestion', () => {
    const { _id, chosenDoctor, assignedDoctors = [] } = question();
    const isShared = chosenDoctor === dynamicDoctor._id && assignedDoctors.length > 1;
    return role() === 'doctor' && isShared && !paymentIsRefunded(question()) ? [_id] : null;
  });
  // While there is no computed fee, or if it is 0, `answerFee` supplies the amount.
  return computed(() => (isLost() ? 0 : roundNumber(ownFee.value() || answerFee(question()))));
}
