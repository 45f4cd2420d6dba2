/*
 * Words in Romanian what is said about a question assigned to a doctor: a short state with the
 * doctor's name, and the text of the notification itself. Both functions start from the same
 * lookup, which takes the first of the doctor's notifications whose link contains the question's
 * id. As the list is stored newest first, that is the latest one. Finding one turns the
 * notification into a reminder, and finding none makes it an announcement.
 */
import type { Question } from '../records/question';
import type { User } from '../records/user';
import { doctorName } from './doctor-title';
import { getHumanRelativeTime } from './relative-time';
import { formatDate, HOME_ZONE } from './time-zones';
import { slotOf } from './video-meeting-slots';
import { HOUR } from '../tables/durations';

/** Doctors need a reminder if their last notification about a question is older than this. */
const REMINDER_PAUSE = 8 * HOUR;

/** Notifications are stored newest first. */
const lastNotice = ({ _id }: Question, doctor: User | undefined): Date | undefined =>
  doctor?.notifications?.notifications?.find(({ link }) => link?.includes(_id))?.createdAt;

export function assignedDoctorState(
  question: Question,
  doctor: User | undefined,
  now: Date,
): { text: string; needsReminder: boolean } {
  const noticed = lastNotice(question, doctor);
  const state = noticed ? `notificare acum ${getHumanRelativeTime(noticed, true, now)}` : 'nicio notificare';
  // A doctor without any notice counts as needing one at once. After a notice the pause must be
  // exceeded, so at exactly 8 hours no reminder is due yet.
  return {
    text: `${doctorName(doctor?.doctorProfile)} [${state}]`.trim(),
    needsReminder: !noticed || now.getTime() - noticed.getTime() > REMINDER_PAUSE,
  };
}

export function noticeToDoctor(question: Question, doctor: User | undefined, now: Date): string {
  const { title = '', index, remoteConsultation, isVideoMeeting, assignedDoctors } = question;
  if (lastNotice(question, doctor)) {
    // Counts from the doctor's own assignment and not from the last notice, so the waiting time
    // keeps growing from one reminder to the next.
    const since = assignedDoctors?.find(({ doctorId }) => doctorId === doctor?._id)?.assignedAt;
    const waiting = getHumanRelativeTime(since, true, now);
    return `${remoteConsultation ? 'Cerere de consultație' : 'Întrebare'} în așteptare de ${waiting} în conversația: ${title}`;
  }
  if (remoteConsultation) {
    const kind = remoteConsultation.voiceOrVideo === 'video' ? 'video' : 'telefonică';
    return `Ai o nouă cerere de consultație ${kind}: ${title}`;
  }
  const slot = slotOf(question);
  if (isVideoMeeting && slot) {
    return `Ai o nouă consultație video (${formatDate(slot.startingTime, 'ro-RO', HOME_ZONE)}): ${title}`;
  }
  // A missing index or 0 means the first question, which opens a conversation; from 1 on it
  // continues one.
  return index ? `Ai o nouă întrebare în conversația: ${title}` : `Ai o nouă conversație: ${title}`;
}
