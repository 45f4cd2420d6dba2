/*
 * Decides which doctors are asked to answer a question, and keeps its call and the notifications
 * in step with that. Assigning and unassigning both update the question's record and pass the
 * change on to the call. A question for the first available doctor goes to one group of its
 * specialty at a time, with the next search put on the schedule. When such a question loses a
 * doctor and no further group is on its way, the search continues at once.
 */
import type { Question } from '../../model/records/question';
import { callAhead, callOf } from '../../model/rules/calls';
import { awaitsAnswer, isWaitingFor } from '../../model/rules/awaited-answers';
import { takesQuestions } from '../../model/rules/question-doctors';
import { doctorIsFree } from '../../model/rules/video-meeting-slots';
import { settings } from '../../model/tables/limits';
import { dynamicDoctor } from '../../model/tables/pseudo-doctors';
import type { Backend } from '../backend';
import { settingsNamed } from '../data/settings';
import { notifyAboutQuestion } from '../notifications/notify';
import { nextGroupEvent, scheduleLateReminders, scheduleNextGroup } from '../scheduled-events/schedule';
import { beginCallAnew, handleDoctorLeavingCall, handOverCall } from './calls';
import { withDoctors, withoutDoctors } from './former-doctors';
import { alreadyBooked, callsOf } from './slots';

/**
 * The order decides: a consultation that is also a follow-up is announced as a consultation, and a
 * clarification isn't announced as a follow-up although it has a parent.
 */
function newsOf({ remoteConsultation, isFreeClarification, parentId }: Question) {
  if (remoteConsultation) return 'consultationRequested';
  if (isFreeClarification) return 'clarified';
  return parentId ? 'followUpAsked' : 'asked';
}

/**
 * The question must exist. Doctors who are already assigned are skipped, so they aren't notified
 * again.
 */
export function assignDoctors(backend: Backend, questionId: string, doctorIds: string[]): void {
  const question = backend.questions.get(questionId)!;
  const { assignedDoctors = [] } = question;
  const added = doctorIds.filter((id) => !assignedDoctors.some(({ doctorId }) => doctorId === id));
  const meeting = question.videoMeetingDetails && callAhead(question, backend.now());
  const isFree = (doctorId: string) =>
    !meeting || doctorIsFree(callsOf(backend, doctorId), meeting, questionId);
  // Checked for all new doctors before anything is written: one who is busy at the time of the
  // meeting stops the whole assignment.
  if (!added.every(isFree)) throw alreadyBooked();
  // Receives the question as it was before the new doctors were added.
  if (added.length) handOverCall(backend, question, added);
  const assignedAt = backend.now();
  // The update works on the current record, not on `question`, so that changes made while handing
  // over the call aren't overwritten.
  const assigned = backend.questions.update(questionId, (current) =>
    withDoctors(current, added, assignedAt),
  )!;
  // A missed video meeting first needs a new time, so don't notify its new doctor yet.
  if (callOf(assigned, assignedAt)?.stage === 'missed' && assigned.isVideoMeeting) return;
  const topic = question.chosenDoctor === dynamicDoctor._id ? 'dynamic' : 'account';
  const call = callAhead(assigned, assignedAt);
  for (const doctorId of added) {
    const to = doctorId === call?.doctorIds[0] ? undefined : 'doctor';
    const news = call?.doctorIds.includes(doctorId) ? 'callAgreed' : newsOf(assigned);
    notifyAboutQuestion(backend, assigned, news, { doctorId, topic, to });
  }
  if (!meeting) scheduleLateReminders(backend, assigned);
}

export function unassignDoctor(
  backend: Backend,
  questionId: string,
  doctorId: string,
  needsNotice = true,
): void {
  const question = backend.questions.get(questionId);
  // Makes a repeated call harmless: a doctor who isn't assigned causes no update and no
  // notification.
  if (!question?.assignedDoctors?.some((assigned) => assigned.doctorId === doctorId)) return;
  const released = backend.questions.update(questionId, withoutDoctors(question, [doctorId]))!;
  handleDoctorLeavingCall(backend, question, doctorId);
  // Uses the question from before the removal, since the doctor no longer appears in the released
  // one.
  if (needsNotice && !question.videoMeetingDetails && isWaitingFor(question, doctorId)) {
    notifyAboutQuestion(backend, question, 'answerNotNeeded', { doctorId });
  }
  // If other doctors remain and the next group is already scheduled, that event continues the
  // search. With nobody left, waiting for it would only delay the patient.
  const isAhead = !!released.assignedDoctors?.length && !!nextGroupEvent(backend, questionId);
  if (isOpenToAll(released) && !isAhead) assignNextGroup(backend, questionId);
}

/**
 * Goes through all questions. Those waiting for the doctor are unassigned without notifying this
 * doctor, and in the rest only a call may have to be arranged again.
 */
export function releaseDoctor(backend: Backend, doctorId: string): void {
  for (const question of backend.questions.find()) {
    if (isWaitingFor(question, doctorId)) unassignDoctor(backend, question._id, doctorId, false);
    else beginCallAnew(backend, question, doctorId);
  }
}

/** True while the question waits for the first available doctor. */
export const isOpenToAll = (question: Question): boolean =>
  question.chosenDoctor === dynamicDoctor._id && !question.acceptedBy && awaitsAnswer(question);

/**
 * Sends the question to the specialty's next group with available doctors who haven't been asked. The groups take
 * turns. If there is no such group, searches again later, unless the question already has a doctor.
 */
export function assignNextGroup(backend: Backend, questionId: string): void {
  const question = backend.questions.get(questionId);
  if (!question) return;
  const { preference = '', assignedDoctors = [], formerDoctors = [], numberOfGroupsAssigned = 0 } = question;
  const record = settingsNamed(backend, settings.DYNAMIC_DOCTORS_GROUPS);
  const { groups = [], currentGroupPointer = 0 } = record?.categories?.[preference] ?? {};
  // With three groups and the pointer at 2, the order is 2, 0, 1. Without groups the list is empty
  // and nothing is divided by zero.
  const inTurn = groups.map((_, turn) => (currentGroupPointer + turn) % groups.length);
  // Includes former doctors, so that somebody who was removed from the question isn't asked again.
  const asked = [...assignedDoctors.map(({ doctorId }) => doctorId), ...formerDoctors];
  const availableIn = (group: string[]) =>
    group.filter(
      (doctorId) => !asked.includes(doctorId) && takesQuestions(backend.users.get(doctorId)?.doctorProfile),
    );
  const next = inTurn.find((index) => availableIn(groups[index]!).length);
  // Compared with undefined because 0 is a valid group index.
  if (!record || next === undefined) {
    if (!assignedDoctors.length) scheduleNextGroup(backend, question);
    return;
  }

  const group = groups[next]!;
  // The pointer moves past the group that was found: after group 2 of three it returns to 0.
  // Groups skipped for having nobody available lose their turn.
  backend.settings.update(record._id, {
    categories: {
      ...record.categories,
      [preference]: { groups, currentGroupPointer: (next + 1) % groups.length },
    },
  });
  // A group counts once. If it is chosen again because another of its members has become
  // available, the number stays the same.
  const isNewGroup = !group.some((doctorId) => asked.includes(doctorId));
  backend.questions.update(questionId, {
    numberOfGroupsAssigned: numberOfGroupsAssigned + Number(isNewGroup),
  });
  assignDoctors(backend, questionId, availableIn(group));
  scheduleNextGroup(backend, question);
}

/** Does nothing if an administrator has to choose the doctor. */
export function assignChosenDoctor(backend: Backend, { _id, chosenDoctor }: Question): void {
  if (chosenDoctor === dynamicDoctor._id) assignNextGroup(backend, _id);
  else if (backend.users.get(chosenDoctor)?.doctorProfile) assignDoctors(backend, _id, [chosenDoctor!]);
}
