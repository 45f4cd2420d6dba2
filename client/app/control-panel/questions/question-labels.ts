/*
 * Turns one question record into what its control-panel row shows: a list of icon labels, a
 * progress reading for the promised answer time, and the ids of the doctors it mentions.
 * questionLabels gathers labels from small helpers for payment, speed, feedback and doctor groups,
 * and hands them in display order to presentLabels. The code keeps no state: the current time,
 * doctor profiles and group counts come in as arguments, so a caller gets fresh texts by calling
 * again. Where one payment or answer is needed, the first in its array is used.
 */
import { unitOf } from '@app/pipes/value-type.pipe';
import type { GroupsAssignedInfo } from '@model/contract/question-handling';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { AnswerFeedback, Question, SeenByDoctor } from '@model/records/question';
import { HOUR, MINUTE } from '@model/tables/durations';
import { EmotionalStates } from '@model/tables/emotional-states';
import { MobilpayErrorMessages } from '@model/tables/payment-messages';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';
import { ANSWER_RECOMMENDED_MIN_CHARS } from '@model/tables/question-kinds';
import { answerFee, isRefundable } from '@model/rules/payments';
import { getHumanRelativeTime } from '@model/rules/relative-time';
import { isDoctorOf } from '@model/rules/question-doctors';
import { promisedTime } from '@model/rules/response-time';
import { callLabel } from '../shared/call-label';
import { presentLabels, RowLabel } from '../shared/row-label';

/**
 * Compared with a strict "greater than", so exactly 4 hours isn't slow. The tooltip in speedLabel
 * spells out ">4h" as plain text and has to change along with this value.
 */
const SLOW_ANSWER = 4 * HOUR;

/**
 * What a click on a label asks for. Apart from 'groups', these values double as dialog names in
 * the question row and as keys of the panel's dialog map, so a new value needs a dialog there too.
 */
export type QuestionLabelAction = 'end' | 'feedback' | 'groups' | 'refund' | 'thumbs';

type QuestionLabel = RowLabel<QuestionLabelAction>;

/**
 * What the labels need besides the question itself. The caller supplies it, which keeps the clock
 * and the user collection out of the label code here.
 */
export interface QuestionSurroundings {
  now: Date;
  /**
   * Returns undefined for a doctor whose record isn't loaded; the labels then do without the name
   * and picture.
   */
  profileOf(doctorId: string): DoctorProfile | undefined;
  /** Only for questions to the first available doctor. */
  groups?: GroupsAssignedInfo;
}

/**
 * Drops every falsy part before joining, so a missing name leaves no double space. The number 0 is
 * dropped as well.
 */
const joined = (...texts: unknown[]): string => texts.filter(Boolean).join(' ');

/** Returns a text like "1,250.00". */
const decimal = (value = 0, digits = 2): string =>
  value.toLocaleString('en-US', { minimumFractionDigits: digits, maximumFractionDigits: digits });

/** Returns a text like "1d 3h 5m". */
function duration(milliseconds: number): string {
  // Whole hours come first, and days and minutes are derived from them. For 27 hours and 5
  // minutes: hours = 27, days = 1, 27 - 24 = 3 hours, and 1625 - 60 * 27 = 5 minutes, giving "1d
  // 3h 5m".
  const hours = Math.floor(milliseconds / HOUR);
  const days = Math.floor(hours / 24);
  return `${days}d ${hours - 24 * days}h ${Math.floor(milliseconds / MINUTE) - 60 * hours}m`;
}

/**
 * The part of a label that depends on the payment result; paymentLabel adds the text and tooltip.
 */
type State = Pick<QuestionLabel, 'icons' | 'colour'>;

/**
 * Holds only the results with a look of their own. Any other code falls back to the unpaid look,
 * so a new successful result must be added here or it shows as a warning.
 */
const paymentStates: Partial<Record<number, State>> = {
  [MobilpayErrorCode.APPROVED]: { icons: ['credit card', 'check'] },
  [MobilpayErrorCode.MANUAL_PAYMENT]: { icons: ['hand paper outline', 'check'] },
  [MobilpayErrorCode.PENDING]: { icons: ['credit card', 'hourglass half'], colour: 'yellow' },
  [MobilpayErrorCode.PAYMENT_REFUNDED]: { icons: ['credit card', 'check'], colour: 'teal' },
};
const unpaid: State = { icons: ['credit card', 'exclamation triangle'], colour: 'orange' };

/**
 * A missing result is kept apart from an unknown one: without a code the label reads "n/a", while
 * a code that has no message gets the generic error text. The tooltip includes the number, so
 * unknown codes can still be told apart.
 */
function paymentLabel(result: number | undefined): QuestionLabel {
  if (result === undefined) return { ...unpaid, text: 'n/a', tooltip: 'Status plată: n/a' };
  const message = MobilpayErrorMessages[result] ?? 'Eroare generică';
  return { ...(paymentStates[result] ?? unpaid), tooltip: `Status plată: ${message} [cod ${result}]` };
}

/**
 * Shows the time between two moments and turns orange above SLOW_ANSWER. A span of 5 hours gives
 * "0d 5h 0m" in orange. If either moment is missing, the label has no text and its tooltip says
 * "n/a".
 */
function speedLabel(
  icon: string,
  whose: string,
  from: Date | undefined,
  to: Date | undefined,
): QuestionLabel {
  const taken = from && to && to.getTime() - from.getTime();
  // Tests for undefined rather than falsiness, because a span of 0 milliseconds is a valid result
  // and should read "0d 0h 0m".
  const isSlow = taken !== undefined && taken > SLOW_ANSWER;
  const text = taken === undefined ? undefined : duration(taken);
  return {
    icons: [icon],
    text,
    tooltip: `Viteză răspuns (pentru ${whose}): ${text ?? 'n/a'}${isSlow ? ' (>4h)' : ''}`,
    colour: isSlow ? 'orange' : undefined,
  };
}

/**
 * Gives no label without feedback, the thumbs label alone when the user wrote no text, and
 * otherwise a second label that opens the feedback.
 */
function feedbackLabels(feedback: AnswerFeedback | undefined): QuestionLabel[] {
  if (!feedback) return [];
  const { thumbsUpOrDown, thumbApproved, userFeedbackText, feedbackImage, ignored, approved } = feedback;
  // Only an explicit 'down' counts as down, so feedback without a thumb value gets the thumbs-up
  // icon. Blue needs thumbApproved to be exactly false; an undefined approval stays uncoloured.
  const isDown = thumbsUpOrDown === 'down';
  const thumbs: QuestionLabel = {
    icons: [`thumbs ${isDown ? 'down' : 'up'}`],
    tooltip: `Thumbs ${thumbsUpOrDown ?? ''}`,
    colour: isDown && thumbApproved === false ? 'blue' : undefined,
    action: 'thumbs',
  };
  if (!userFeedbackText) return [thumbs];
  // In the second label grey for ignored feedback wins over approval, and blue marks feedback that
  // is neither ignored nor approved.
  return [
    thumbs,
    {
      icons: [thumbsUpOrDown === 'up' ? 'star' : 'star outline', ...(feedbackImage ? ['image'] : [])],
      tooltip: 'Feedback',
      colour: ignored ? 'grey' : approved ? undefined : 'blue',
      action: 'feedback',
    },
  ];
}

/** Returns which doctors saw the question, and how long ago. Leaves out doctors whose records aren't loaded. */
const seenText = (
  seenBy: readonly SeenByDoctor[] = [],
  profileOf: QuestionSurroundings['profileOf'],
  ago: (date: Date | undefined) => string,
): string =>
  seenBy
    .map(({ doctorId, seenAt }) => ({ profile: profileOf(doctorId), time: ago(seenAt) }))
    .filter(({ profile }) => profile)
    .map(
      ({ profile, time }) =>
        joined('Dr.', profile!.firstName, profile!.lastName, 'a vazut intrebarea acum', time) + '.',
    )
    .join(' ');

/**
 * With group information the text reads like "3/8", without it just "3". The 'groups' action is
 * set only if there is an eventId, and the row's click handler relies on that when it reads the id
 * unchecked.
 */
function groupsLabel(reached: number, groups: GroupsAssignedInfo | undefined): QuestionLabel {
  const [short, long] = groups
    ? [`${reached}/${groups.numberOfGroups}`, `${reached} din ${groups.numberOfGroups}`]
    : [String(reached), String(reached)];
  return {
    icons: ['users'],
    text: short,
    tooltip: `Întrebare trimisă la ${long}  grupuri de doctori până acum`,
    colour: 'olive',
    action: groups?.eventId ? 'groups' : undefined,
  };
}

/**
 * Builds the labels in the order in which they are passed on. An entry whose condition fails stays
 * in the array as a falsy value, so presentLabels has to accept such values.
 */
export function questionLabels(
  question: Question,
  { now, profileOf, groups }: QuestionSurroundings,
): QuestionLabel[] {
  // The empty default for type lets the labels read its name, price and flags even when the
  // question has no type.
  const { type = {}, discountProperties: discount, credits, chosenDoctor, noAnswerNeeded } = question;
  const { answers = [], seenByDoctorsArray: seenBy, transactions: [payment] = [] } = question;
  // The first answer drives the answer, clarification, length and speed labels. Later answers only
  // add to the count and contribute their own feedback labels.
  const [answer] = answers;
  // True only if there is a payment, which is why the labels guarded by it can read
  // payment.updatedAt directly.
  const isPaidByCard = payment?.errorCode === MobilpayErrorCode.APPROVED;
  // A missing or 0 state is looked up under NaN, which keeps the key a number. When the lookup
  // finds nothing, the mood label is left out.
  const mood = EmotionalStates[question.patientDetails?.emotionalState || NaN]?.state;
  const author = answer && profileOf(answer.doctorId);
  const length = answer?.answer?.length ?? 0;
  // An answer of exactly the recommended length isn't short. The "<150chr" in the tooltip is fixed
  // text, not derived from this constant.
  const isShort = length < ANSWER_RECOMMENDED_MIN_CHARS;
  // Passes on the given time, so that all ages in one row are measured from the same moment.
  const ago = (date: Date | undefined) => getHumanRelativeTime(date, true, now);
  const kind = `Întrebare de tip: ${chosenDoctor ?? ''}`;

  // Both speed labels need an approved card payment and an answer. The user's wait runs from the
  // payment's last update, the doctor's from the assignment, so the two can differ in length and
  // colour.
  return presentLabels([
    {
      icons: [question.isVideoMeeting ? 'video' : 'question'],
      text: type.name,
      tooltip: `Tip întrebare: ${type.name ?? ''}`,
      colour: type.isForVirtualPractice ? 'pink' : question.isVideoMeeting ? 'blue' : undefined,
    },
    callLabel(question, now),
    question.video && { icons: ['video'], tooltip: 'Videoclip atasat' },
    {
      icons: ['money bill alternate'],
      text: `${decimal(type.price)} lei`,
      tooltip: `Preț întrebare: ${decimal(type.price)} lei`,
    },
    discount && {
      icons: ['gift'],
      text: joined(discount.value, unitOf(discount.valueType)),
      tooltip: joined('Discount:', discount.value, unitOf(discount.valueType)),
    },
    credits && {
      icons: ['money bill alternate outline'],
      text: `${credits} lei`,
      tooltip: `Credite folosite: ${credits}`,
    },
    paymentLabel(payment?.errorCode),
    isRefundable(question) && {
      icons: ['money bill alternate outline'],
      tooltip: 'Marchează întrebarea ca fiind rambursată',
      action: 'refund',
    },
    {
      icons: ['clock outline'],
      text: ago(question.createdAt),
      tooltip: `Postată acum ${ago(question.createdAt)}`,
    },
    isPaidByCard && {
      icons: ['clock'],
      text: ago(payment.updatedAt),
      tooltip: `Platită acum ${ago(payment.updatedAt)}`,
    },
    {
      icons: ['user md'],
      text: `${decimal(answerFee(question))} lei`,
      tooltip: `Onorariu doctor: ${decimal(answerFee(question))} lei`,
    },

    question.firstQuestion && {
      icons: ['child'],
      tooltip: 'Prima întrebare plătită pusă de utilizator',
      colour: 'yellow',
    },
    {
      icons: [answer ? 'comments' : 'hourglass half'],
      text: answers.length > 1 ? String(answers.length) : undefined,
      tooltip: `${answer ? 'A' : 'Nu a'} primit răspuns (${answers.length})`,
    },
    question.source && { icons: ['bullhorn'], tooltip: `Surse: ${question.source}` },
    question.userSource && { icons: ['user', 'bullhorn'], tooltip: `Surse user: ${question.userSource}` },
    isDoctorOf(question, question.acceptedBy ?? '') && {
      icons: ['handshake'],
      tooltip: `Doctorul a acceptat întrebarea ${question.acceptedAt ? `acum ${ago(question.acceptedAt)}` : ''}`,
      colour: answer ? undefined : 'teal',
    },
    (answer?.freeClarificationRequired || question.isFreeClarification) && {
      icons: ['question', ...(answer?.imagesInClarifications ? ['image'] : [])],
      tooltip:
        (answer?.freeClarificationRequired
          ? 'Doctorul a solicitat clarificare gratuită pentru această întrebare'
          : 'Această întrebare este o clarificare') + (answer?.imagesInClarifications ? ' (cu imagni)' : ''),
      colour: 'brown',
    },
    mood && { icons: [], text: mood, tooltip: `Pacientul se simte ${mood.toLowerCase()}` },
    !answer && {
      icons: ['flag checkered', ...(noAnswerNeeded ? ['check'] : [])],
      tooltip: noAnswerNeeded
        ? 'Întrebare marcată ca fiind încheiată'
        : 'Marchează întrebarea ca fiind încheiată',
      colour: noAnswerNeeded ? 'teal' : undefined,
      action: noAnswerNeeded ? undefined : 'end',
    },
    type.duplicateQuestionId && { icons: ['copy'], tooltip: 'Intrebare duplicata' },

    isPaidByCard && answer && speedLabel('truck', 'user', payment.updatedAt, answer.createdAt),
    isPaidByCard && answer && speedLabel('ambulance', 'doctor', question.assignedAt, answer.createdAt),
    answer &&
      !question.remoteConsultation && {
        picture: author?.profilePicture,
        icons: ['list'],
        text: `${length} chr`,
        tooltip: `${joined(author?.prefix, author?.lastName, author?.firstName)} - răspuns ${length} caractere${isShort ? ' (<150chr)' : ''}`,
        colour: isShort ? 'orange' : undefined,
      },
    answer?.seen && { icons: ['eye', 'user'], tooltip: 'Intrebare vazuta de un utilizator' },
    (question.seenByDoctor || seenBy?.length) && {
      icons: ['eye', 'user md'],
      tooltip: seenText(seenBy, profileOf, ago) || 'Intrebare vazuta de un doctor',
    },
    ...answers.flatMap(({ feedback }) => feedbackLabels(feedback)),

    question.timeExceededNotificationSentAt && {
      icons: ['bell'],
      tooltip: `A fost trimisă notificare de răspuns întârziat acum ${ago(question.timeExceededNotificationSentAt)}`,
      colour: 'orange',
    },
    chosenDoctor === autoDoctor._id && { icons: ['users'], tooltip: kind, colour: 'olive' },
    chosenDoctor === interpretMedicalTestDoctor._id && { icons: ['flask'], tooltip: kind, colour: 'olive' },
    chosenDoctor === interpretMedicalTestDoctor._id &&
      question.preference && {
        icons: ['compass'],
        tooltip: `Preferinta specialitate: ${question.preference}`,
        colour: 'olive',
      },
    chosenDoctor === dynamicDoctor._id && { icons: ['bolt'], tooltip: kind, colour: 'olive' },
    chosenDoctor === dynamicDoctor._id &&
      question.numberOfGroupsAssigned &&
      groupsLabel(question.numberOfGroupsAssigned, groups),
  ]);
}

/**
 * How much of the promised answer time has been used up.
 */
export interface ResponseProgress {
  /**
   * A whole number from 0 to 100.
   */
  percent: number;
  /**
   * True from the moment the limit is reached, not only after it.
   */
  isLate: boolean;
  /** A text like "3.5h / 24h". */
  text: string;
  tooltip: string;
}

/**
 * Returns undefined when there is nothing to measure. For a question paid 3.5 hours ago with 24
 * hours promised, percent is floor(14.58) = 14 and the text is "3.5h / 24h".
 */
export function responseProgress(question: Question, now: Date): ResponseProgress | undefined {
  const { transactions: [payment] = [], answers = [], assignedDoctors = [] } = question;
  // Any one of an approved payment, an answer or an assigned doctor is enough, so a question
  // without card approval can have progress too.
  const isOnItsWay =
    payment?.errorCode === MobilpayErrorCode.APPROVED || answers.length || assignedDoctors.length;
  // The payment's time is needed in every case, because the clock starts there.
  if (!payment?.updatedAt || !isOnItsWay) return undefined;
  const { maxHours, human } = promisedTime(question);
  // The first answer stops the clock; until then the time runs on to now.
  const hours = ((answers[0]?.createdAt ?? now).getTime() - payment.updatedAt.getTime()) / HOUR;
  // Rounding down keeps 23.9 of 24 hours at 99, so 100 appears only once the limit is reached.
  // Lateness is judged by the hours themselves, since 30 of 24 hours is capped to 100 here.
  const percent = Math.min(100, Math.floor((hours / maxHours) * 100));
  // An end before the payment's update gives a negative share. Rounding down turns even -0.4 into
  // -1, so no such case slips through as 0.
  if (percent < 0) return undefined;
  const elapsed = decimal(hours, 1);
  return {
    percent,
    isLate: hours >= maxHours,
    text: `${elapsed}h / ${maxHours}h`,
    tooltip: `${elapsed} ore scurse din maxim ${maxHours} cât a fost promis inițial (${human})`,
  };
}

/**
 * Collects the ids of doctors in any role on the question. The list can contain repeats, which the
 * caller has to remove, and chosenDoctor may be the id of a pseudo-doctor. Missing or empty values
 * of the first two fields are dropped by the flatMap.
 */
export const doctorsNamedIn = ({
  chosenDoctor,
  acceptedBy,
  assignedDoctors = [],
  answers = [],
  seenByDoctorsArray = [],
}: Question): string[] => [
  ...[chosenDoctor, acceptedBy].flatMap((doctorId) => doctorId || []),
  ...[...assignedDoctors, ...answers, ...seenByDoctorsArray].map(({ doctorId }) => doctorId),
];
