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

const stageOf = ({ now }: Backend, question: Question) => callOf(question, now())?.stage;

/** The call lies ahead, or patient and doctor have yet to agree on its time. */
export const callIsOpen = (backend: Backend, question: Question): boolean =>
  ['proposed', 'agreed'].includes(stageOf(backend, question) ?? '');

/** The agreed call doesn't take place, or didn't: it brings nobody a fee. */
export function callFailed({ questions, now }: Backend, question: Question): Question {
  const { doctorIds, endingTime } = callOf(question, now())!;
  const failed = { doctorId: doctorIds[0], endingTime: endingTime!, failedAt: now() };
  return questions.update(question._id, ({ failedCalls = [] }) => ({
    failedCalls: [...failedCalls, failed],
  }))!;
}

/** Which of these times a doctor could still agree to for the question's consultation. */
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
    return isActive && interval.startingTime > backend.now() && doctorIsFree(calls, interval, question._id);
  });
}

/** The patient can't agree to any of the proposed times any more: the doctor has to propose others. */
function proposalIsSpent(backend: Backend, question: Question): boolean {
  if (stageOf(backend, question) !== 'proposed') return false;
  const { doctorId, remoteConsultation } = standingProposal(question)!;
  return !openTimes(backend, question, doctorId, remoteConsultation.consultationDates ?? []).includes(true);
}

/**
 * Somebody else has to find a time for the patient: nobody is about to after a missed call, or the doctor has let a day pass
 * since the last proposed time, or has been deactivated. Doctors propose none for a video meeting.
 */
export function lacksTimes(backend: Backend, question: Question): boolean {
  const isMissed = stageOf(backend, question) === 'missed';
  if (isMissed && question.isVideoMeeting) return true;
  if (awaitedDoctors(question).length) return false;
  if (!proposalIsSpent(backend, question)) return isMissed;
  const { doctorId, remoteConsultation } = standingProposal(question)!;
  if (!isActiveDoctor(backend, doctorId)) return true;
  const proposed = remoteConsultation.consultationDates ?? [];
  const last = Math.max(...proposed.map((time) => consultationMoment(time).getTime()));
  return backend.now().getTime() > last + DAY;
}

/** Reminds both sides of a new call, and tells the doctor which patients wait for other times because of it. */
export function callWasAgreed(backend: Backend, question: Question): void {
  scheduleCallReminders(backend, question);
  const call = callAhead(question, backend.now());
  if (!call) return;
  // What its doctor writes about a video meeting is awaited from its end on.
  if (question.videoMeetingDetails) scheduleLateReminders(backend, question, call.endingTime);
  for (const other of backend.questions.find()) {
    const { doctorId, remoteConsultation } = standingProposal(other) ?? {};
    if (!call.doctorIds.includes(doctorId ?? '')) continue;
    const isConcerned = remoteConsultation!.consultationDates?.some((time) =>
      checkIfTwoIntervalsOverlap(consultationInterval(time, other), call),
    );
    if (isConcerned && proposalIsSpent(backend, other))
      notifyAboutQuestion(backend, other, 'timesGone', { doctorId });
  }
}

/** A doctor proposes times for a consultation, and others for as long as it isn't under way or after it was missed. */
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
  if (isAgreed && call.startingTime! <= now) throw new PlatformError(409, 'Consultația a început deja.');
  const standing = standingProposal(question);
  const isOwn = standing?.doctorId === doctorId;
  if (isOwn && awaitedDoctors(question).length) {
    throw new PlatformError(409, 'Între timp, consultația a fost dată altui doctor.');
  }
  const consultationDates = distinctTimes(times);
  const isAhead = (time: ConsultationDate) => consultationInterval(time, question).startingTime > now;
  if (!consultationDates.length || !consultationDates.every(isAhead)) throw refused();
  if (openTimes(backend, question, doctorId, consultationDates).includes(false)) throw alreadyBooked();

  const isMissed = call.stage === 'held';
  const news = isAgreed ? 'timesProposedAnew' : isMissed ? 'timesProposedAfterAll' : 'timesProposed';
  if (!isOwn) {
    answerQuestion(backend, _id, doctorId, { files: [], remoteConsultation: { consultationDates } }, news);
  } else {
    const renewed = {
      ...standing,
      updatedAt: now,
      seen: false,
      remoteConsultation: { consultationDates },
      // What the patient thought of a call that never came says nothing of the next one.
      feedback: undefined,
    };
    backend.questions.update(_id, {
      answers: answers.map((answer) => (answer === standing ? renewed : answer)),
      updatedAt: now,
    });
    notifyAboutQuestion(backend, question, news, { doctorId });
  }
  if (isMissed) callFailed(backend, question);
  // Whoever has proposed times keeps them free, as whoever has agreed on one.
  const farewell = isAgreed ? 'callOff' : call.stage === 'proposed' && 'answerNotNeeded';
  if (standing && !isOwn && farewell) {
    notifyAboutQuestion(backend, question, farewell, { doctorId: standing.doctorId, to: 'doctor' });
  }
  scheduleCallReminders(backend, backend.questions.get(_id)!);
}

/** The patient takes one of the proposed times. */
export function agreeOnTime(backend: Backend, question: Question, chosen: ConsultationDate): void {
  const { _id, answers = [], remoteConsultation } = question;
  const standing = standingProposal(question);
  const stage = stageOf(backend, question);
  if (!standing || !stage) throw notAllowed();
  if (stage === 'off' || stage === 'refunded') throw new PlatformError(409, 'Consultația nu mai are loc.');
  const isChosen = (time: ConsultationDate) =>
    (['date', 'hour', 'minute'] as const).every((part) => time[part] === chosen[part]);
  const time = standing.remoteConsultation.consultationDates?.find(isChosen);
  if (stage !== 'proposed') throw new PlatformError(409, 'Ora consultației este deja stabilită.');
  if (!time) {
    throw new PlatformError(409, 'Între timp, doctorul a propus alte ore. Alege una dintre ele.');
  }
  // The doctor hears of it now, and not only once the last of these times has come.
  if (proposalIsSpent(backend, question) && cancelCallReminders(backend, question)) {
    notifyAboutQuestion(backend, question, 'timesGone', { doctorId: standing.doctorId });
  }
  if (consultationInterval(time, question).startingTime <= backend.now()) {
    throw new PlatformError(409, 'Ora aleasă a trecut. Alege alta.');
  }
  if (!openTimes(backend, question, standing.doctorId, [time])[0]) throw alreadyBooked();
  const agreed = {
    ...standing,
    remoteConsultation: {
      ...standing.remoteConsultation,
      finalConsultationDate: time,
      ...(remoteConsultation?.voiceOrVideo === 'video' && callPlace(backend, _id)),
    },
  };
  // Colleagues who were asked for other times needn't look for them any more.
  const asked = question.assignedDoctors?.map(({ doctorId }) => doctorId) ?? [];
  const colleagues = asked.filter((doctorId) => doctorId !== standing.doctorId);
  const updated = backend.questions.update(_id, {
    ...releaseFrom(backend, question, colleagues),
    answers: answers.map((answer) => (answer === standing ? agreed : answer)),
    updatedAt: backend.now(),
  })!;
  notifyAboutQuestion(backend, updated, 'callAgreed');
  callWasAgreed(backend, updated);
}

/** The room that the video provider opens for a call. */
export const videoRoom = (name: string) => ({
  url: `https://example.org/video/${name}`,
  dailyCoRoomName: name,
});

/** Where both sides meet for a video consultation: in a room, as for a video meeting. */
export function callPlace({ rootUrl }: Pick<Backend, 'rootUrl'>, questionId: string) {
  const address = `${rootUrl}video-meeting/${questionId}?question=${questionId}`;
  return {
    videoConsultationPlatform: 'Apel video în browser',
    patientConsultationURL: address,
    doctorConsultationURL: address,
  };
}

/** What a doctor hears who no longer has the call. Whoever only waited for its new hour has heard nothing of it. */
const farewells = { proposed: 'answerNotNeeded', agreed: 'callOff', held: 'callPassedOn' } as const;

/** These doctors no longer have the call. */
function releaseFrom(backend: Backend, question: Question, doctorIds: readonly string[]): Question {
  const farewell = farewells[stageOf(backend, question) as keyof typeof farewells];
  if (farewell)
    doctorIds.forEach((doctorId) =>
      notifyAboutQuestion(backend, question, farewell, { doctorId, to: 'doctor' }),
    );
  return backend.questions.update(question._id, withoutDoctors(question, doctorIds))!;
}

/**
 * Moves a video meeting to a free slot of this doctor's, who has it alone from then on. Once it is settled, everybody is
 * told whom it concerns.
 */
export function moveMeeting(
  backend: Backend,
  question: Question,
  doctorId: string,
  details: VideoMeetingDetails,
): void {
  if (!question.isVideoMeeting) throw notAllowed();
  if (isClosed(question)) throw new PlatformError(409, 'Consultația nu mai are loc.');
  const slot = freeSlot(backend, doctorId, details);
  const call = callOf(question, backend.now());
  const former = call?.doctorIds.filter((other) => other !== doctorId) ?? [];
  const released = releaseFrom(backend, question, former);
  if (call?.stage === 'held') callFailed(backend, question);
  const isNew = !!call && !call.doctorIds.includes(doctorId);
  const moved = backend.questions.update(question._id, {
    ...(isNew && withDoctors(released, [doctorId], backend.now())),
    chosenDoctor: doctorId,
    videoMeetingDetails: { ...question.videoMeetingDetails, ...slot },
  })!;
  if (!callAhead(moved, backend.now())) return;
  notifyAboutQuestion(backend, moved, 'callMoved');
  callWasAgreed(backend, moved);
}

/** A doctor no longer has the question that came with a video meeting. If its hour has passed, it didn't take place. */
export function doctorLeftCall(backend: Backend, question: Question, doctorId: string): void {
  const call = question.videoMeetingDetails && callOf(question, backend.now());
  if (call?.stage === 'held' && call.doctorIds[0] === doctorId) {
    notifyAboutQuestion(backend, question, 'callPassedOn', { doctorId });
    notifyAboutQuestion(backend, question, 'callMissed', { doctorId });
    callFailed(backend, question);
  }
  if (call?.stage !== 'agreed') return;
  notifyAboutQuestion(backend, question, 'callOff', { doctorId, to: 'doctor' });
  const left = backend.questions.get(question._id)!;
  const holder = callAhead(left, backend.now())?.doctorIds[0];
  if (!holder) notifyAboutQuestion(backend, question, 'callWithoutDoctor', { doctorId });
  else if (call.doctorIds[0] === doctorId)
    notifyAboutQuestion(backend, left, 'callAgreed', { to: 'patient' });
}

/** The doctor of an open call is gone for good: it needs another one, as if this one had written nothing yet. */
export function beginCallAnew(backend: Backend, question: Question, doctorId: string): void {
  const { stage, doctorIds = [] } = callOf(question, backend.now()) ?? {};
  if (!callIsOpen(backend, question) || !doctorIds.includes(doctorId)) return;
  backend.questions.update(question._id, {
    ...withoutDoctors(question, [doctorId]),
    answers: question.answers?.filter((answer) => answer.doctorId !== doctorId),
  });
  if (stage === 'agreed' && doctorIds.length === 1)
    notifyAboutQuestion(backend, question, 'callWithoutDoctor', { doctorId });
}

/** No active doctor holds the call that lies ahead, or was asked to take it over. */
export function callIsDeserted(backend: Backend, question: Question): boolean {
  const call = callAhead(question, backend.now());
  const doctorIds = [...(call?.doctorIds ?? []), ...awaitedDoctors(question)];
  return !!call && !doctorIds.some((doctorId) => isActiveDoctor(backend, doctorId));
}

/**
 * Somebody else gets a call whose doctors have been deactivated, or one whose hour has passed without it: they no longer
 * have it, and everybody hears so. Whoever has written after a meeting has held it.
 */
export function handOverCall(backend: Backend, question: Question, newDoctorIds: readonly string[]): void {
  const call = callOf(question, backend.now());
  const former = call?.doctorIds.filter((doctorId) => !newDoctorIds.includes(doctorId)) ?? [];
  const isOver = isTimed(call) && call.endingTime < backend.now();
  if (isOver && !hasFailed(question, call) && !isCallProven(question, call)) {
    notifyAboutQuestion(backend, question, 'callMissed', { doctorId: call.doctorIds[0] });
    releaseFrom(backend, question, former);
    callFailed(backend, question);
    return;
  }
  if (!callIsDeserted(backend, question)) return;
  for (const doctorId of former) {
    notifyAboutQuestion(backend, question, 'callOff', { doctorId, to: 'doctor' });
    beginCallAnew(backend, backend.questions.get(question._id)!, doctorId);
  }
}

/**
 * Both sides are reminded of their call, and no patient waits for a doctor who can't come. Where no time was agreed on, the
 * doctor may have to propose others.
 */
export function remindOfCall(backend: Backend, question: Question): void {
  const call = callAhead(question, backend.now());
  if (call) {
    const holder = call.doctorIds.find((doctorId) => isActiveDoctor(backend, doctorId));
    return notifyAboutQuestion(backend, question, holder ? 'callSoon' : 'callWithoutDoctor', {
      doctorId: holder,
    });
  }
  const { doctorId } = standingProposal(question) ?? {};
  if (proposalIsSpent(backend, question)) notifyAboutQuestion(backend, question, 'timesGone', { doctorId });
}
