/*
 * Turns events on the platform into messages and hands them to the channels that the recipient may
 * be reached by. The question and account functions pick a template, fill it in the reader's
 * language and pass the finished text to `notifyUser`, which can also be called directly. That
 * function resolves a topic to channels, writes the in-app entry on the user's record and puts
 * push, SMS and e-mail into the outbox. A recipient without a user record is skipped without an
 * error.
 */
import type { NotificationChannels } from '../../model/contract/notifications';
import type { Question } from '../../model/records/question';
import type { ConsentKey, User, UserNotification, UserNotifications } from '../../model/records/user';
import { callOf, isTimed } from '../../model/rules/calls';
import { formatExpiry } from '../../model/rules/conversation-expiry';
import { doctorName } from '../../model/rules/doctor-title';
import { documentName } from '../../model/rules/documents';
import { awaitedDoctors } from '../../model/rules/awaited-answers';
import { notificationConsentsOf } from '../../model/rules/notification-consents';
import { phoneOf } from '../../model/rules/phone-of';
import { doctorOf, takesQuestions } from '../../model/rules/question-doctors';
import { formatCallTime } from '../../model/rules/video-meeting-slots';
import type { Backend } from '../backend';
import { unlinked } from '../ddp/shapes';
import {
  Language,
  linkLabels,
  mailFrame,
  NotificationTopic,
  QuestionFacts,
  questionMessages,
  QuestionMessageName,
  userMessages,
  UserMessageName,
} from './messages';

export interface Notification {
  text: string;
  link?: string | null;
  subject?: string;
  linkLabel?: string;
  /** Reference code of the question that the notification is about. */
  reference?: string;
  /** Language of the text. Default: the user's. */
  language?: Language;
}

/**
 * Outside the special cases below, the topic's own name is the consent key for e-mail, and the
 * name plus `-sms` is the key for SMS. With the single consent `account`, the topic `account`
 * gives app, push and e-mail, but no SMS.
 */
function agreedChannels(topic: NotificationTopic, consents: readonly ConsentKey[]): NotificationChannels {
  // Users get messages on these topics without consent.
  if (topic === 'payment' || topic === 'profile') return { app: true, push: true, email: true };
  // The channels left out count as switched off, so a user without an e-mail address gets nothing
  // on this topic.
  if (topic === 'access') return { email: true };
  return { app: true, push: true, email: consents.includes(topic), sms: consents.includes(`${topic}-sms`) };
}

/**
 * The defaults cover a user without earlier notifications: the first message gives a list of one
 * entry and a count of 1. The result is a new object, and the list passed in stays unchanged.
 */
const withNewest = (
  { notifications = [], unAcknowledgedNotifications = 0 }: UserNotifications = {},
  newest: UserNotification,
): UserNotifications => ({
  notifications: [newest, ...notifications],
  unAcknowledgedNotifications: unAcknowledgedNotifications + 1,
});

/** Doctors and administrators always get Romanian. */
export const languageOfUser = ({ patientProfile, language }: User): Language =>
  patientProfile && language === 'en' ? 'en' : 'ro';

/** Notifies a user. `by` is a set of channels, or a topic that defines the channels. */
export function notifyUser(
  { users, outbox, rootUrl, now }: Backend,
  userId: string | null | undefined,
  { text, link: path, subject, linkLabel, reference, language }: Notification,
  by: NotificationTopic | NotificationChannels,
): void {
  const user = users.get(userId);
  if (!user) return;
  // A set of channels given directly is used as it is, without a look at the user's consents.
  const channels = typeof by === 'string' ? agreedChannels(by, notificationConsentsOf(user)) : by;
  // The root URL ends in "/", so a leading slash is dropped: `/profile` becomes `profile`. An
  // empty path becomes undefined and then counts as no link.
  const link = path?.replace(/^\//, '') || undefined;
  // The caller's language wins because the text is already written in it, and the mail frame,
  // label and address have to match.
  const readers = language ?? languageOfUser(user);
  // Here `path` is this function's own parameter, not the notification's link. For an English
  // reader, `profile` becomes the root URL plus `profile?lang=en`.
  const addressOf = (path: string) => {
    const address = new URL(rootUrl + path);
    // The link may be opened on a device that doesn't know the user's language.
    if (readers === 'en') address.searchParams.set('lang', readers);
    return address.href;
  };
  const address = link && addressOf(link);
  const email = user.emails?.[0]?.address;
  const phone = phoneOf(user);

  if (channels.app) {
    // The in-app entry keeps the path relative to the root, while the other channels get the full
    // address.
    const newest = { description: text, createdAt: now(), viewed: false, link };
    // Builds on the record read at the start. Nothing in this function awaits, so no other
    // notification can be added in between and get lost.
    const notifications = withNewest(user.notifications, newest);
    users.update(user._id, { notifications });
  }
  if (channels.push) outbox.send({ channel: 'push', to: user._id, text, link: address });
  if (channels.sms && phone) outbox.send({ channel: 'sms', to: phone, text, link: address });
  if (channels.email && email) {
    // An empty subject or label falls back to the default, just like an absent one. Without an
    // address there is no label either.
    outbox.sendMail({
      to: email,
      subject: subject || mailFrame[readers].subject,
      text: reference ? `${text}\n\n${mailFrame[readers].reference}: ${reference}` : text,
      link: address,
      linkLabel: address && (linkLabel || linkLabels.app[readers]),
      preferences: addressOf('profile/marketing-communication'),
    });
  }
}

const callNames = {
  video: { ro: 'consultație video', en: 'video consultation' },
  voice: { ro: 'consultație telefonică', en: 'phone consultation' },
};

const joinCall = {
  ro: 'La ora stabilită, intră în apel din conversație.',
  en: 'When it is time, join the call from the conversation.',
};
/**
 * In a video call both sides join in the same way. In a voice call the doctor rings the patient,
 * so each side needs its own instructions.
 */
const waysIn = {
  video: { patient: joinCall, doctor: joinCall },
  voice: {
    patient: {
      ro: 'Doctorul te sună cu număr ascuns: ține telefonul aproape.',
      en: 'The doctor will ring you from a hidden number: keep your phone at hand.',
    },
    doctor: {
      ro: 'Tu suni pacientul: găsești numărul în conversație.',
      en: 'You ring the patient: the number is in the conversation.',
    },
  },
};

/**
 * Gathers the values that a template may insert, as seen by one reader. Call it separately for
 * each reader, because the language, the partner's name and the way into the call depend on who
 * reads.
 */
function factsFor(
  { users, now }: Backend,
  question: Question,
  doctorId: string | undefined,
  reader: User,
): QuestionFacts {
  const isPatient = reader._id === question.owner;
  const language = languageOfUser(reader);
  const { title = '', type, credits, updatedAt, remoteConsultation, patientDetails } = question;
  const isRomanian = language === 'ro';
  const doctor = doctorName(users.get(doctorId)?.doctorProfile) || (isRomanian ? 'Doctorul' : 'The doctor');
  const call = callOf(question, now());
  // A question without a remote consultation gets the words for video, so the tables above can be
  // indexed without a check.
  const kind = remoteConsultation?.voiceOrVideo ?? 'video';
  return {
    title: unlinked(title),
    partner: isPatient ? doctor : patientDetails?.nickname || 'pacientul tău',
    call: callNames[kind][language],
    time: isTimed(call) ? formatCallTime(call, isRomanian) : '',
    wayIn: waysIn[kind][isPatient ? 'patient' : 'doctor'][language],
    price: type?.price ?? 0,
    credits: credits ?? 0,
    expiry: updatedAt ? formatExpiry(updatedAt, isRomanian) : '',
  };
}

interface Particulars {
  /** Default: the question's current doctor. */
  doctorId?: string;
  /** Default: the message's usual recipients. */
  to?: 'patient' | 'doctor';
  /**
   * Decides the channels. Default: the message's own topic, or `account` if it has none.
   */
  topic?: NotificationTopic;
}

/**
 * The facts about the question come from the object passed in, not from the database, so the
 * caller chooses which state the message describes. Without a given doctor, the first doctor of
 * the current call is used, or else the result of `doctorOf`.
 */
export function notifyAboutQuestion(
  backend: Backend,
  question: Question,
  name: QuestionMessageName,
  {
    doctorId = callOf(question, backend.now())?.doctorIds[0] ?? doctorOf(question),
    to,
    topic,
  }: Particulars = {},
): void {
  const message = questionMessages[name];
  const { owner: patientId, _id } = question;
  // `to` overrides the template's recipients. An id in this list may be undefined, and the loop
  // then skips it for want of a user.
  const readers = { patient: [patientId], doctor: [doctorId], both: [patientId, doctorId] }[to ?? message.to];
  for (const userId of readers) {
    const user = backend.users.get(userId);
    if (!user) continue;
    const language = languageOfUser(user);
    const facts = factsFor(backend, question, doctorId, user);
    const [subject, text] = (message[language] ?? message.ro)(facts);
    // The label follows the link: a template with its own link leads into the app, one without
    // leads to the question's conversation.
    const linkLabel = linkLabels[message.link ? 'app' : 'conversation'][language];
    const notification = { subject, text, link: message.link ?? `conversations/${_id}`, linkLabel, language };
    notifyUser(backend, userId, notification, topic ?? message.topic ?? 'account');
  }
}

/** Notifies the doctors who still have to answer the question. Returns false if there are none. */
export function notifyAwaitedDoctors(
  backend: Backend,
  question: Question,
  name: QuestionMessageName,
): boolean {
  const doctors = awaitedDoctors(question);
  // Use this with templates addressed to the doctor. One addressed to the patient would reach the
  // same patient once for each awaited doctor.
  doctors.forEach((doctorId) => notifyAboutQuestion(backend, question, name, { doctorId }));
  return doctors.length > 0;
}

/** Sends a message from `userMessages`. `link` replaces the message's usual link. */
export function notifyAboutAccount(
  backend: Backend,
  user: User | undefined,
  name: UserMessageName,
  { link = userMessages[name].link, document = '' }: { link?: string; document?: string } = {},
): void {
  if (!user) return;
  const language = languageOfUser(user);
  const message = userMessages[name];
  const [subject, text] = (message[language] ?? message.ro)({
    document: documentName(document, user.doctorProfile?.category),
    takesQuestions: takesQuestions(user.doctorProfile),
  });
  notifyUser(
    backend,
    user._id,
    { subject, text, link, linkLabel: linkLabels.app[language], language },
    message.topic,
  );
}
