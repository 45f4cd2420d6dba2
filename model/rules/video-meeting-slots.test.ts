import { afterEach, expect, test, vi } from 'vitest';
import type { Question } from '../records/question';
import { MobilpayErrorCode } from '../tables/payment-results';
import {
  checkIfTwoIntervalsOverlap,
  formatDate,
  generateMeetingDetails,
  generateTimeSlots,
  timeSlotIsAvailable,
} from './video-meeting-slots';

afterEach(() => vi.unstubAllEnvs());

const at = (time: string) => new Date(`2024-01-10T${time}:00Z`);
const interval = (start: string, end: string) => ({ startingTime: at(start), endingTime: at(end) });

test.each([
  ['10:00', '10:30', '10:30', '11:00', false],
  ['10:00', '10:31', '10:30', '11:00', true],
  ['10:00', '12:00', '10:30', '11:00', true],
  ['10:00', '10:30', '10:00', '10:30', true],
])('%s-%s and %s-%s overlap: %s', (start, end, otherStart, otherEnd, overlap) => {
  const [a, b] = [interval(start, end), interval(otherStart, otherEnd)];
  expect(checkIfTwoIntervalsOverlap(a, b)).toBe(overlap);
  expect(checkIfTwoIntervalsOverlap(b, a)).toBe(overlap);
});

test('only whole slots are offered', () => {
  expect(generateTimeSlots(at('09:00'), at('10:15'))).toEqual([
    interval('09:00', '09:30'),
    interval('09:30', '10:00'),
  ]);
  expect(generateTimeSlots(at('09:00'), at('09:30'))).toHaveLength(1);
  expect(generateTimeSlots(at('09:00'), at('09:29'))).toEqual([]);
});

test('an approved payment holds the slot, except against its own question', () => {
  const details = { date: at('00:00'), interval: interval('10:00', '10:30') };
  const booked: Question = {
    _id: 'q1',
    chosenDoctor: 'd1',
    videoMeetingDetails: structuredClone(details),
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
  };
  expect(timeSlotIsAvailable([booked], 'd1', details)).toBe(false);
  expect(timeSlotIsAvailable([booked], 'd1', details, 'q2')).toBe(false);
  expect(timeSlotIsAvailable([booked], 'd1', { ...details, date: at('08:00') })).toBe(false);
  expect(timeSlotIsAvailable([booked], 'd1', details, 'q1')).toBe(true);
  expect(timeSlotIsAvailable([booked], 'd2', details)).toBe(true);
  expect(timeSlotIsAvailable([booked], 'd1', { ...details, interval: interval('10:30', '11:00') })).toBe(
    true,
  );
  for (const errorCode of [MobilpayErrorCode.PENDING, MobilpayErrorCode.PAYMENT_REFUNDED]) {
    expect(timeSlotIsAvailable([{ ...booked, transactions: [{ errorCode }] }], 'd1', details)).toBe(true);
  }
});

test('times are those of Bucharest, days those of the device', () => {
  vi.stubEnv('TZ', 'UTC');
  const videoMeetingDetails = { date: at('00:00'), interval: interval('22:00', '22:30') };
  expect(generateMeetingDetails({ videoMeetingDetails })).toEqual({
    dateStr: 'Miercuri, 10 Ianuarie',
    intervalStr: '00:00 - 00:30',
  });
  vi.stubEnv('TZ', 'Europe/Bucharest');
  expect(formatDate(at('22:30'))).toBe('Joi, 11 Ianuarie');
});
