/*
 * Checks videoMeetingStatus against one paid meeting with a doctor and a room, from 10:00 to
 * 10:30. The first test moves only the clock, to pin both ends of the slot. The second mostly
 * holds the clock at 10:10 and overrides parts of the meeting to reach the other results.
 */
import { expect, test } from 'vitest';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { videoMeetingStatus } from './video-meeting-status';

/**
 * Months count from 0, so this is January 5 in local time; at(0, 1) is one millisecond past 10:00.
 */
const at = (minute: number, millisecond = 0) => new Date(2026, 0, 5, 10, minute, 0, millisecond);
const room = { url: 'https://example.org/room', dailyCoRoomName: 'room' };
const meeting = {
  _id: 'Q',
  isVideoMeeting: true,
  assignedDoctors: [{ doctorId: 'D' }],
  transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
  videoMeetingDetails: {
    date: at(0),
    interval: { startingTime: at(0), endingTime: at(30) },
    ...room,
  },
};

// Both ends are exclusive for joining: exactly 10:00 and exactly 10:30 give meetingNotStarted, and
// the meeting expires one millisecond later.
test.each([
  ['meetingNotStarted', at(0)],
  ['canJoin', at(0, 1)],
  ['canJoin', at(29)],
  ['meetingNotStarted', at(30)],
  ['meetingExpired', at(30, 1)],
])('%s at %s', (status, now) => {
  expect(videoMeetingStatus(meeting, now)).toBe(status);
});

test('without a payment, a doctor, a room or a slot there is nothing to join', () => {
  const { interval, date } = meeting.videoMeetingDetails;
  // The spread is shallow, so an override of videoMeetingDetails replaces the whole object,
  // including the room.
  const status = (more: object) => videoMeetingStatus({ ...meeting, ...more }, at(10));
  expect(status({ transactions: [{ errorCode: MobilpayErrorCode.PENDING }] })).toBe('questionNotPaid');
  const refunded = { transactions: [{ errorCode: MobilpayErrorCode.PAYMENT_REFUNDED }] };
  expect(status(refunded)).toBe('meetingCancelled');
  expect(videoMeetingStatus({ ...meeting, ...refunded }, at(31))).toBe('meetingExpired');
  const failedCalls = [{ doctorId: 'D', endingTime: at(30), failedAt: at(40) }];
  expect(status({ failedCalls })).toBe('meetingMissed');
  expect(status({ assignedDoctors: [] })).toBe('doctorMissing');
  // An answer's author counts as the doctor even without an assignment, unless formerDoctors lists
  // that id.
  const written = { assignedDoctors: [], answers: [{ doctorId: 'D' }] };
  expect(status(written)).toBe('canJoin');
  expect(status({ ...written, formerDoctors: ['D'] })).toBe('doctorMissing');
  expect(status({ videoMeetingDetails: { date, interval } })).toBe('meetingNotCreated');
  expect(status({ videoMeetingDetails: undefined })).toBeUndefined();
  expect(status({ isVideoMeeting: false })).toBeUndefined();
});
