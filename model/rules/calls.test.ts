/*
 * Checks how a question's payment, answers, assigned doctors and failed calls determine the stage
 * of its phone or video call, and which doctors it names. Most tests pass a changed copy of one of
 * two base questions to callOf together with a fixed moment. A meeting stores its slot directly,
 * while a consultation takes its time from a doctor's answer. Both describe the same half hour, so
 * one table of expected stages fits both.
 */
import { expect, test } from 'vitest';
import type { Question } from '../records/question';
import { MobilpayErrorCode } from '../tables/payment-results';
import { agreedProposal, callAhead, callOf, isUnderWay } from './calls';

const at = (time: string) => new Date(`2024-01-10T${time}:00Z`);
/**
 * One hour before the call starts, and half an hour after it ends.
 */
const [before, after] = [at('09:00'), at('11:00')];
const { APPROVED, MANUAL_PAYMENT, PENDING, PAYMENT_REFUNDED } = MobilpayErrorCode;

const slot = { startingTime: at('10:00'), endingTime: at('10:30') };
const meeting: Question = {
  _id: 'q1',
  chosenDoctor: 'd1',
  assignedDoctors: [{ doctorId: 'd1' }],
  videoMeetingDetails: { date: at('00:00'), interval: slot },
  transactions: [{ errorCode: APPROVED }],
};
/**
 * Written in Romanian time, which is two hours ahead of UTC in January, so 12:00 here is the same
 * moment as the slot's 10:00 UTC.
 */
const time = { date: '10.01.2024', hour: '12', minute: '00' };
const agreement = { doctorId: 'd1', remoteConsultation: { finalConsultationDate: time } };
const consultation: Question = {
  _id: 'q2',
  transactions: [{ errorCode: APPROVED }],
  remoteConsultation: { voiceOrVideo: 'voice', maxDuration: 30 },
  answers: [agreement],
};
const withPayment = (errorCode: number) => ({ transactions: [{ errorCode }] });
const refunded = withPayment(PAYMENT_REFUNDED);
const closed = { noAnswerNeeded: true };
/**
 * A failure belongs to a call only if both ending times are equal to the millisecond. With another
 * ending time, the call would count as held afterwards.
 */
const failedCalls = [{ doctorId: 'd1', endingTime: slot.endingTime, failedAt: after }];

// Each pair holds the stages at 09:00 and 11:00. A call that is over and wasn't missed is judged
// before the closed check, so a closed question still gives "held" at 11:00. A recorded failure
// counts at either moment, which is why it gives "missed" even at 09:00.
test.each<[name: string, change: Partial<Question>, stages: [string?, string?]]>([
  ['is treated as completed once the scheduled time is over', {}, ['agreed', 'held']],
  ['is confirmed when marked as paid by an administrator', withPayment(MANUAL_PAYMENT), ['agreed', 'held']],
  ['is not confirmed while the payment is pending', withPayment(PENDING), [undefined, undefined]],
  ['that is still to come is cancelled by a refund', refunded, ['off', 'refunded']],
  ['that is still to come is cancelled if the question is closed', closed, ['off', 'held']],
  ['that never took place is marked as missed and needs a new time', { failedCalls }, ['missed', 'missed']],
  ['that failed is not rescheduled if the question is closed', { failedCalls, ...closed }, ['off', 'off']],
  ['that failed is not rescheduled after a refund', { failedCalls, ...refunded }, ['off', 'off']],
])('a phone or video call %s', (_name, change, stages) => {
  for (const question of [meeting, consultation]) {
    expect([before, after].map((now) => callOf({ ...question, ...change }, now)?.stage)).toEqual(stages);
  }
});

test('a phone or video call is treated as under way from the scheduled start to the scheduled end', () => {
  // Both ends are exclusive. At 10:30 the stage is still "agreed", but the call is no longer under
  // way; at 10:31 it is "held".
  const moments = [at('10:00'), at('10:01'), at('10:30'), at('10:31')];
  expect(moments.map((now) => isUnderWay(callOf(meeting, now)!, now))).toEqual([false, true, false, false]);
});

test('a phone or video call with an invalid time never counts as upcoming', () => {
  const odd = { ...agreement, remoteConsultation: { finalConsultationDate: { ...time, date: 'miercuri' } } };
  const interval = { startingTime: '10:00', endingTime: '10:30' } as never;
  for (const question of [
    { ...consultation, answers: [odd] },
    { ...meeting, videoMeetingDetails: { date: at('00:00'), interval } },
  ]) {
    // The choice still counts as agreed, but without a valid interval the call can't be over, even
    // at 11:00.
    expect(callOf(question, after)).toMatchObject({ stage: 'agreed', doctorIds: ['d1'] });
    expect(callAhead(question, before)).toBeUndefined();
  }
});

test('a missed phone consultation is no longer treated as missed once a doctor has proposed a new time', () => {
  const callAfter = (...answers: Question['answers'] & object) =>
    callOf({ ...consultation, answers, failedCalls }, after);
  // Without answers there is no agreed time, so no ending time that could match the recorded
  // failure.
  expect(callAfter()).toEqual({ questionId: 'q2', stage: 'requested', doctorIds: [] });
  const later = { ...time, date: '11.01.2024' };
  const proposal = { doctorId: 'd1', remoteConsultation: { consultationDates: [later] } };
  // The newest proposal offers only 11 January, so the former choice of 10 January no longer
  // stands.
  expect(callAfter(agreement, proposal)).toMatchObject({ stage: 'proposed', doctorIds: ['d1'] });
  const anew = { doctorId: 'd2', remoteConsultation: { finalConsultationDate: later } };
  expect(callAfter(agreement, anew)).toMatchObject({ stage: 'agreed', doctorIds: ['d2'] });
});

test('if several doctors are assigned to a video meeting, the responsible doctor is named first', () => {
  const holders = (change: Partial<Question>) => callOf({ ...meeting, ...change }, after)!.doctorIds;
  // The chosen doctor is d1 in all these cases, and leads the list if known from the assignments
  // or answers.
  const assigned = (...doctorIds: string[]) => ({
    assignedDoctors: doctorIds.map((doctorId) => ({ doctorId })),
  });
  expect([[], ['d1'], ['d2', 'd1'], ['d2']].map((ids) => holders(assigned(...ids)))).toEqual([
    [],
    ['d1'],
    ['d1', 'd2'],
    ['d2'],
  ]);
  const writtenAt = (createdAt: Date) => ({ answers: [{ doctorId: 'd2', createdAt }] });
  expect(holders({ ...assigned('d1'), ...writtenAt(before) })).toEqual(['d1', 'd2']);
  // An answer written after the 10:00 start suggests who held the call, so d2 overtakes the chosen
  // doctor. The answer from 09:00 above only adds d2 to the list.
  expect(holders({ ...assigned('d1'), ...writtenAt(after) })).toEqual(['d2', 'd1']);
  expect(holders({ ...assigned('d2'), ...writtenAt(before), formerDoctors: ['d1'] })).toEqual(['d2']);
  expect(callOf({ ...meeting, ...assigned() }, after)!.stage).toBe('missed');
  // Accepting by the end of the slot puts d2 before the chosen doctor, but only if d2 is still
  // known. In the next case d2 is neither assigned nor answering, so d1 leads again.
  expect(holders({ ...assigned('d1', 'd2'), acceptedBy: 'd2', acceptedAt: before })).toEqual(['d2', 'd1']);
  expect(holders({ ...assigned('d3', 'd1'), acceptedBy: 'd2', acceptedAt: before })).toEqual(['d1', 'd3']);
  expect(holders({ assignedDoctors: undefined })).toEqual(['d1']);
});

test('a moved consultation is agreed once the patient has chosen one of the newly proposed times', () => {
  const [first, second] = [time, { ...time, hour: '13' }];
  const propose = (doctorId: string, consultationDates: (typeof time)[], chosen?: typeof time) => ({
    doctorId,
    remoteConsultation: { consultationDates, finalConsultationDate: chosen },
  });
  const agreedHour = (...answers: Question['answers'] & object) =>
    agreedProposal({ ...consultation, answers })?.finalConsultationDate?.hour;
  expect(agreedHour(propose('d1', [first], first))).toBe('12');
  // The server may keep the former choice when it stores new times, or store a new choice in an earlier proposal.
  expect(agreedHour(propose('d1', [second], first))).toBeUndefined();
  // The newest proposal offers only 13:00, so the earlier choice of 12:00 is void.
  expect(agreedHour(propose('d1', [first], first), propose('d1', [second]))).toBeUndefined();
  expect(agreedHour(propose('d1', [first], second), propose('d1', [second]))).toBe('13');
  // Doctor d2 never offered 13:00, so this choice must refer to the newer proposal of d1. Below,
  // d2 did offer the chosen 12:00, so it isn't taken as agreed with d1.
  expect(agreedHour(propose('d2', [first], second), propose('d1', [second]))).toBe('13');
  expect(agreedHour(propose('d2', [first], first), propose('d1', [first]))).toBeUndefined();
});
