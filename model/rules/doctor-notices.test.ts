/*
 * Checks the Romanian texts about doctors' notifications: a doctor's state with regard to a
 * question, and the notice sent to that doctor. All ages are counted back from one fixed moment,
 * so the hours in the texts are predictable.
 */
import { expect, test } from 'vitest';
import type { Question } from '../records/question';
import { assignedDoctorState, noticeToDoctor } from './doctor-notices';
import { HOUR } from '../tables/durations';

const now = new Date('2026-03-10T12:00Z');
const ago = (hours: number) => new Date(now.getTime() - hours * HOUR);
const ana = { firstName: 'Ana', lastName: 'Pop', prefix: 'Dr.' };

test('a doctor needs a reminder about a question if eight hours have passed since the last notification about it', () => {
  const doctor = (...notifications: { link?: string; createdAt: Date }[]) => ({
    _id: 'D',
    doctorProfile: ana,
    notifications: { notifications },
  });
  const state = (...notifications: { link?: string; createdAt: Date }[]) =>
    assignedDoctorState({ _id: 'Q' }, doctor(...notifications), now);
  const about = (link: string | undefined, hours: number) => ({ link, createdAt: ago(hours) });

  // Notifications without a link or about another conversation don't count, however recent they
  // are.
  expect(state(about(undefined, 1), about('conversations/other', 1))).toEqual({
    text: 'Dr. Ana Pop [nicio notificare]',
    needsReminder: true,
  });
  // The more recent of the two decides: 7.9 hours is still under the limit of eight, although the
  // other is older.
  expect(state(about('conversations/Q', 7.9), about('conversations/Q', 9)).needsReminder).toBe(false);
  expect(state(about('conversations/Q', 8.1))).toEqual({
    text: 'Dr. Ana Pop [notificare acum 8 ore]',
    needsReminder: true,
  });
});

// The meeting starts at midnight in Romania, which is still 9 March in UTC, so the expected "10
// Martie" shows that the Romanian day is used.
test.each<[string, Partial<Question>, string]>([
  ['a first question', {}, 'Ai o nouă conversație: Tuse'],
  ['a follow-up', { index: 1 }, 'Ai o nouă întrebare în conversația: Tuse'],
  ['a phone call', { remoteConsultation: {} }, 'Ai o nouă cerere de consultație telefonică: Tuse'],
  [
    'a video meeting',
    {
      isVideoMeeting: true,
      videoMeetingDetails: {
        date: now,
        interval: { startingTime: new Date('2026-03-10T00:00+02:00'), endingTime: now },
      },
    },
    'Ai o nouă consultație video (Marți, 10 Martie): Tuse',
  ],
])('the notification to a doctor about %s contains the title of the question', (_, question, text) => {
  const asked = {
    _id: 'Q',
    title: 'Tuse',
    assignedDoctors: [{ doctorId: 'D', assignedAt: ago(3) }],
    ...question,
  };
  // This doctor has no notification about the question yet, so the text announces it as new.
  expect(noticeToDoctor(asked, { _id: 'D' }, now)).toBe(text);
  // With an earlier notification linked to the same question, the text becomes a reminder that
  // states the waiting time.
  const told = {
    _id: 'D',
    notifications: { notifications: [{ link: 'conversations/Q', createdAt: ago(3) }] },
  };
  // Only phone consultations have their own wording here; a video meeting is called "Întrebare"
  // like the other questions.
  const what = question.remoteConsultation ? 'Cerere de consultație' : 'Întrebare';
  expect(noticeToDoctor(asked, told, now)).toBe(`${what} în așteptare de 3 ore în conversația: Tuse`);
});
