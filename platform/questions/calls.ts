/*
 * Carries a phone or video consultation from proposed times to an agreed, moved, missed or
 * abandoned call. The stage isn't stored here: callOf derives it from the question and the current
 * time, and most decisions branch on it. Proposed times live in a doctor's answer, agreeOnTime
 * turns one of them into the final date, and handleAgreedCall then sets reminders and looks for
 * other proposals that the new call has spoilt. A question passed in is a snapshot, so code that
 * needs the state after a write uses the returned record or fetches the question again, while code
 * that needs the former stage keeps the old one.
 */
import { PlatformError } from '../../model/ddp/messages';
import type { Question } from '../../model/records/question';
import type { ConsultationDate, VideoMeetingDetails } from '../../model/records/video-meeting';
import {
  callAhead,
  callOf,
  consultationInterval,
  hasFailed,
  isCallProven,
  isTimed,
  standingProposal,
} from '../../model/rules/calls';
import { isClosed } from '../../model/rules/payments';
import { consultationMoment, distinctTimes } from '../../model/rules/consultation-dates';
import { awaitedDoctors } from '../../model/rules/awaited-answers';
import { checkIfTwoIntervalsOverlap, doctorIsFree } from '../../model/rules/video-meeting-slots';
import { DAY } from '../../model/tables/durations';
import type { Backend } from '../backend';
import { notAllowed } from '../ddp/handlers';
import { refused } from '../ddp/shapes';
import { isActiveDoctor } from '../doctors/doctor-profile';
import { notifyAboutQuestion } from '../notifications/notify';
import {
  cancelCallReminders,
  scheduleCallReminders,
  scheduleLateReminders,
} from '../scheduled-events/schedule';
import { answerQuestion } from './answers';
import { withDoctors, withoutDoctors } from './former-doctors';
import { alreadyBooked, callsOf, freeSlot } from './slots';

/**
 * Undefined if callOf finds no call. The same question can give another stage later, because the
 * clock is part of the input.
 */
const stageOf = ({ now }: Backend, question: Question) => callOf(question, now())?.stage;

export const callIsOpen = (backend: Backend, question: Question): boolean =>
  ['proposed', 'agreed'].includes(stageOf(backend, question) ?? '');

/** Records that a phone or video call was missed or cancelled, so that the doctor gets no fee. */
export function callFailed({ questions, now }: Backend, question: Question): Question {
  // The caller has to make sure that the question has a call with an ending time, since neither is
  // checked here.
  const { doctorIds, endingTime } = callOf(question, now())!;
  const failed = { doctorId: doctorIds[0], endingTime: endingTime!, failedAt: now() };
  // Appends to the list as stored at the time of the update, so failures recorded since the
  // question was read are kept.
  return questions.update(question._id, ({ failedCalls = [] }) => ({
    failedCalls: [...failedCalls, failed],
  }))!;
}

/**
 * Returns one flag per time, in the order of the times, so that callers can match flags to times.
 * An inactive doctor gets false throughout.
 */
export function openTimes(
  backend: Backend,
  question: Question,
  doctorId: string,
  times: readonly ConsultationDate[],
): boolean[] {
  const calls = callsOf(backend, doctorId);
  const isActive = isActiveDoctor(backend, doctorId);
  return times.map((time) => {
    const interval = consultationInterval(time, question);
    // A time that starts exactly now is no longer open.
    return isActive && interval.startingTime > backend.now() && doctorIsFree(calls, interval, question._id);
  });
}

/** True if the patient can't choose any of the proposed times any more. */
function proposalIsSpent(backend: Backend, question: Question): boolean {
  if (stageOf(backend, question) !== 'proposed') return false;
  const { doctorId, remoteConsultation } = standingProposal(question)!;
  // A proposal without dates counts as spent too, because the empty list contains no true.
  return !openTimes(backend, question, doctorId, remoteConsultation.consultationDates ?? []).includes(true);
}

/** True if administrators have to find a new time, because a consultation was missed or its doctor proposes no time. */
export function lacksTimes(backend: Backend, question: Question): boolean {
  const isMissed = stageOf(backend, question) === 'missed';
  // A missed video meeting needs a new time even if other doctors are still awaited, so this comes
  // before the check for them.
  if (isMissed && question.isVideoMeeting) return true;
  // An awaited doctor can still propose times, so administrators don't have to step in yet.
  if (awaitedDoctors(question).length) return false;
  if (!proposalIsSpent(backend, question)) return isMissed;
  const { doctorId, remoteConsultation } = standingProposal(question)!;
  if (!isActiveDoctor(backend, doctorId)) return true;
  const proposed = remoteConsultation.consultationDates ?? [];
  const last = Math.max(...proposed.map((time) => consultationMoment(time).getTime()));
  // The doctor has a day after the last proposed time to propose others. If that time was 10:00 on
  // Monday, this becomes true just after 10:00 on Tuesday. Without dates, the maximum is -Infinity
  // and the result is true at once.
  return backend.now().getTime() > last + DAY;
}

/**
 * Expects the agreed or moved call to be stored already, because the search for spoilt proposals
 * compares them with the doctor's calls in the backend. Reminders are scheduled even if no call
 * lies ahead.
 */
export function handleAgreedCall(backend: Backend, question: Question): void {
  scheduleCallReminders(backend, question);
  const call = callAhead(question, backend.now());
  if (!call) return;
  // The time for the doctor's written answer starts at the end of the video meeting.
  if (question.videoMeetingDetails) scheduleLateReminders(backend, question, call.endingTime);
  for (const other of backend.questions.find()) {
    const { doctorId, remoteConsultation } = standingProposal(other) ?? {};
    // Skips questions without a standing proposal, as well as those proposed by doctors who don't
    // take part in this call.
    if (!call.doctorIds.includes(doctorId ?? '')) continue;
    const isConcerned = remoteConsultation!.consultationDates?.some((time) =>
      checkIfTwoIntervalsOverlap(consultationInterval(time, other), call),
    );
    // An overlap alone isn't enough. If a patient was offered 10:00 and 15:00 and this call takes
    // 10:00, nothing is sent while 15:00 is still open.
    if (isConcerned && proposalIsSpent(backend, other))
      notifyAboutQuestion(backend, other, 'timesGone', { doctorId });
  }
}

/** Saves the times that a doctor proposes for a consultation. Throws while an agreed consultation is taking place. */
export function proposeTimes(
  backend: Backend,
  question: Question,
  doctorId: string,
  times: ConsultationDate[],
): void {
  const { _id, answers = [] } = question;
  const now = backend.now();
  const call = callOf(question, now);
  if (!question.remoteConsultation || !call) throw notAllowed();
  if (isClosed(question)) throw new PlatformError(409, 'Consultația nu mai are loc.');
  const isAgreed = call.stage === 'agreed';
  // Before its starting time, an agreed call can still be replaced by new proposals. A call that
  // is over has another stage and passes this check.
  if (isAgreed && call.startingTime! <= now) throw new PlatformError(409, 'Consultația a început deja.');
  const standing = standingProposal(question);
  const isOwn = standing?.doctorId === doctorId;
  // The doctor's own proposal still stands, but other doctors have been asked meanwhile, so it
  // can't be renewed.
  if (isOwn && awaitedDoctors(question).length) {
    throw new PlatformError(409, 'Între timp, consultația a fost dată altui doctor.');
  }
  const consultationDates = distinctTimes(times);
  const isAhead = (time: ConsultationDate) => consultationInterval(time, question).startingTime > now;
  // The length is checked separately because every() is true for an empty list.
  if (!consultationDates.length || !consultationDates.every(isAhead)) throw refused();
  // Times in the past were refused above, so a false here means that the doctor is inactive or not
  // free.
  if (openTimes(backend, question, doctorId, consultationDates).includes(false)) throw alreadyBooked();

  // The doctor proposes new times after the call's time, so the call didn't take place.
  const isOver = call.stage === 'held';
  const news = isAgreed ? 'timesProposedAnew' : isOver ? 'timesProposedAfterAll' : 'timesProposed';
  if (!isOwn) {
    answerQuestion(backend, _id, doctorId, { files: [], remoteConsultation: { consultationDates } }, news);
  } else {
    // Replacing remoteConsultation as a whole also drops a final date agreed earlier, so the
    // patient has to choose again. The old feedback is cleared because it belonged to the former
    // times.
    const renewed = {
      ...standing,
      updatedAt: now,
      seen: false,
      remoteConsultation: { consultationDates },
      feedback: undefined,
    };
    // Finds the answer by identity, so standingProposal has to return the very object from this
    // question's answers, not a copy.
    backend.questions.update(_id, {
      answers: answers.map((answer) => (answer === standing ? renewed : answer)),
      updatedAt: now,
    });
    notifyAboutQuestion(backend, question, news, { doctorId });
  }
  // Passes the question as it was before the new times, since the held call and its ending time
  // have to be found in it.
  if (isOver) callFailed(backend, question);
  // Notify the former doctor, who was keeping the proposed or agreed time free.
  const farewell = isAgreed ? 'callOff' : call.stage === 'proposed' && 'answerNotNeeded';
  if (standing && !isOwn && farewell) {
    notifyAboutQuestion(backend, question, farewell, { doctorId: standing.doctorId, to: 'doctor' });
  }
  // Fetches the question again because the local one still holds the former times.
  scheduleCallReminders(backend, backend.questions.get(_id)!);
}

/** Saves which of the proposed times the patient has chosen. Throws if this time is no longer available. */
export function agreeOnTime(backend: Backend, question: Question, chosen: ConsultationDate): void {
  const { _id, answers = [], remoteConsultation } = question;
  const standing = standingProposal(question);
  const stage = stageOf(backend, question);
  if (!standing || !stage) throw notAllowed();
  if (stage === 'off' || stage === 'refunded') throw new PlatformError(409, 'Consultația nu mai are loc.');
  // Compares the parts of the time, because the chosen time is a different object from the stored
  // one. The stored one is what gets saved.
  const isChosen = (time: ConsultationDate) =>
    (['date', 'hour', 'minute'] as const).every((part) => time[part] === chosen[part]);
  const time = standing.remoteConsultation.consultationDates?.find(isChosen);
  if (stage !== 'proposed') throw new PlatformError(409, 'Ora consultației este deja stabilită.');
  if (!time) {
    throw new PlatformError(409, 'Între timp, doctorul a propus alte ore. Alege una dintre ele.');
  }
  // Doesn't return here: if no proposed time is open, the chosen one isn't either, so one of the
  // next two checks throws. The notification goes out before that, provided cancelCallReminders
  // reports success.
  if (proposalIsSpent(backend, question) && cancelCallReminders(backend, question)) {
    notifyAboutQuestion(backend, question, 'timesGone', { doctorId: standing.doctorId });
  }
  if (consultationInterval(time, question).startingTime <= backend.now()) {
    throw new PlatformError(409, 'Ora aleasă a trecut. Alege alta.');
  }
  if (!openTimes(backend, question, standing.doctorId, [time])[0]) throw alreadyBooked();
  // For a phone call the condition gives false, and spreading false adds no fields.
  const agreed = {
    ...standing,
    remoteConsultation: {
      ...standing.remoteConsultation,
      finalConsultationDate: time,
      ...(remoteConsultation?.voiceOrVideo === 'video' && callPlace(backend, _id)),
    },
  };
  const asked = question.assignedDoctors?.map(({ doctorId }) => doctorId) ?? [];
  const colleagues = asked.filter((doctorId) => doctorId !== standing.doctorId);
  // releaseFrom writes first, and its record is spread into this update to keep what it changed.
  // The answers come after the spread, so that the agreed answer wins.
  const updated = backend.questions.update(_id, {
    ...releaseFrom(backend, question, colleagues),
    answers: answers.map((answer) => (answer === standing ? agreed : answer)),
    updatedAt: backend.now(),
  })!;
  notifyAboutQuestion(backend, updated, 'callAgreed');
  handleAgreedCall(backend, updated);
}

export const videoRoom = (name: string) => ({
  url: `https://example.org/video/${name}`,
  dailyCoRoomName: name,
});

/**
 * Patient and doctor get the same address. The root URL has to end with a slash, since the path is
 * appended directly.
 */
export function callPlace({ rootUrl }: Pick<Backend, 'rootUrl'>, questionId: string) {
  const address = `${rootUrl}video-meeting/${questionId}?question=${questionId}`;
  return {
    videoConsultationPlatform: 'Apel video în browser',
    patientConsultationURL: address,
    doctorConsultationURL: address,
  };
}

const farewells = { proposed: 'answerNotNeeded', agreed: 'callOff', held: 'callPassedOn' } as const;

/**
 * Takes the stage from the question as passed, before the doctors are removed. In a stage without
 * a farewell, the doctors are removed without a notification.
 */
function releaseFrom(backend: Backend, question: Question, doctorIds: readonly string[]): Question {
  const farewell = farewells[stageOf(backend, question) as keyof typeof farewells];
  if (farewell)
    doctorIds.forEach((doctorId) =>
      notifyAboutQuestion(backend, question, farewell, { doctorId, to: 'doctor' }),
    );
  return backend.questions.update(question._id, withoutDoctors(question, doctorIds))!;
}

export function moveMeeting(
  backend: Backend,
  question: Question,
  doctorId: string,
  details: VideoMeetingDetails,
): void {
  if (!question.isVideoMeeting) throw notAllowed();
  if (isClosed(question)) throw new PlatformError(409, 'Consultația nu mai are loc.');
  // Comes before the notifications and updates, so nothing has changed yet if it throws.
  const slot = freeSlot(backend, doctorId, details);
  const call = callOf(question, backend.now());
  const former = call?.doctorIds.filter((other) => other !== doctorId) ?? [];
  const released = releaseFrom(backend, question, former);
  // Uses the question from before the release, so that the failure is recorded for the first
  // doctor of the former call.
  if (call?.stage === 'held') callFailed(backend, question);
  const isNew = !!call && !call.doctorIds.includes(doctorId);
  // A doctor who already takes part isn't added again. The new slot is spread last, so it replaces
  // the former times while other meeting details stay.
  const moved = backend.questions.update(question._id, {
    ...(isNew && withDoctors(released, [doctorId], backend.now())),
    chosenDoctor: doctorId,
    videoMeetingDetails: { ...question.videoMeetingDetails, ...slot },
  })!;
  if (!callAhead(moved, backend.now())) return;
  notifyAboutQuestion(backend, moved, 'callMoved');
  handleAgreedCall(backend, moved);
}

/**
 * Compares the question as passed with the stored one, so the caller has to store the doctor's
 * departure first and pass the question from before it. Concerns video meetings only.
 */
export function handleDoctorLeavingCall(backend: Backend, question: Question, doctorId: string): void {
  const call = question.videoMeetingDetails && callOf(question, backend.now());
  if (call?.stage === 'held' && call.doctorIds[0] === doctorId) {
    notifyAboutQuestion(backend, question, 'callPassedOn', { doctorId });
    notifyAboutQuestion(backend, question, 'callMissed', { doctorId });
    callFailed(backend, question);
  }
  if (call?.stage !== 'agreed') return;
  notifyAboutQuestion(backend, question, 'callOff', { doctorId, to: 'doctor' });
  const left = backend.questions.get(question._id)!;
  // The first remaining doctor holds the call. With doctors A and B, the patient is told of B when
  // A leaves, but hears nothing when B leaves, because A still holds it.
  const holder = callAhead(left, backend.now())?.doctorIds[0];
  if (!holder) notifyAboutQuestion(backend, question, 'callWithoutDoctor', { doctorId });
  else if (call.doctorIds[0] === doctorId)
    notifyAboutQuestion(backend, left, 'callAgreed', { to: 'patient' });
}

/** Removes a doctor and the doctor's answers from a planned consultation, so that another doctor can start over. */
export function beginCallAnew(backend: Backend, question: Question, doctorId: string): void {
  const { stage, doctorIds = [] } = callOf(question, backend.now()) ?? {};
  if (!callIsOpen(backend, question) || !doctorIds.includes(doctorId)) return;
  backend.questions.update(question._id, {
    ...withoutDoctors(question, [doctorId]),
    answers: question.answers?.filter((answer) => answer.doctorId !== doctorId),
  });
  // The patient is told only if this was the last doctor of an agreed call. A mere proposal is
  // withdrawn without this message.
  if (stage === 'agreed' && doctorIds.length === 1)
    notifyAboutQuestion(backend, question, 'callWithoutDoctor', { doctorId });
}

/** True if the agreed phone or video call has no active doctor left. */
export function callIsDeserted(backend: Backend, question: Question): boolean {
  const call = callAhead(question, backend.now());
  // Awaited doctors count as well, so one active doctor among them is enough to keep the call from
  // being deserted.
  const doctorIds = [...(call?.doctorIds ?? []), ...awaitedDoctors(question)];
  return !!call && !doctorIds.some((doctorId) => isActiveDoctor(backend, doctorId));
}

export function handOverCall(backend: Backend, question: Question, newDoctorIds: readonly string[]): void {
  const call = callOf(question, backend.now());
  const former = call?.doctorIds.filter((doctorId) => !newDoctorIds.includes(doctorId)) ?? [];
  const isOver = isTimed(call) && call.endingTime < backend.now();
  // A call that is over counts as missed unless it is proven. Checking for an earlier failure
  // keeps the same call from being recorded twice.
  if (isOver && !hasFailed(question, call) && !isCallProven(question, call)) {
    notifyAboutQuestion(backend, question, 'callMissed', { doctorId: call.doctorIds[0] });
    releaseFrom(backend, question, former);
    callFailed(backend, question);
    return;
  }
  // A call ahead that still has an active doctor stays as it is, even if new doctors take over the
  // question.
  if (!callIsDeserted(backend, question)) return;
  for (const doctorId of former) {
    notifyAboutQuestion(backend, question, 'callOff', { doctorId, to: 'doctor' });
    // Each round fetches the question again. With the old snapshot, the second doctor's update
    // would bring back the answers of the first.
    beginCallAnew(backend, backend.questions.get(question._id)!, doctorId);
  }
}

export function remindOfCall(backend: Backend, question: Question): void {
  const call = callAhead(question, backend.now());
  if (call) {
    // Takes the first active doctor, who needn't be the first on the list. If there is none, the
    // patient learns that the call has no doctor.
    const holder = call.doctorIds.find((doctorId) => isActiveDoctor(backend, doctorId));
    return notifyAboutQuestion(backend, question, holder ? 'callSoon' : 'callWithoutDoctor', {
      doctorId: holder,
    });
  }
  const { doctorId } = standingProposal(question) ?? {};
  if (proposalIsSpent(backend, question)) notifyAboutQuestion(backend, question, 'timesGone', { doctorId });
}
