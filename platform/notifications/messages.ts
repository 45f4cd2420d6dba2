/** Texts of the messages about questions and accounts. Doctors and administrators get Romanian only. */

import { GENERAL_EMAIL, SUPPORT_EMAIL } from '../../model/deployment';
import {
  DEFAULT_EMAIL_NOTIFICATION_CTA_LABEL,
  DEFAULT_EMAIL_NOTIFICATION_SUBJECT,
} from '../../model/tables/limits';

/**
 * With a third language, `walletNames[language]` would stop compiling, but `supportNewsIn` would
 * silently leave its readers the Romanian text.
 */
export type Language = 'ro' | 'en';
/**
 * Both parts are strings, so the compiler won't notice if they are swapped.
 */
type Words = readonly [subject: string, text: string];

/** Users can turn off e-mails and SMS about some topics, but not about `payment`, `profile` and `access`. */
export type NotificationTopic = 'dynamic' | 'account' | 'marketing' | 'payment' | 'profile' | 'access';

/**
 * All question messages take the same facts and pick what they need. `partner` differs between the
 * two sides, so a message to both needs separate facts for each recipient.
 */
export interface QuestionFacts {
  title: string;
  /** Name of the other side: the doctor's name, or the patient's nickname. */
  partner: string;
  /** For example "consultație video". */
  call: string;
  /** Day and hours of the phone or video call. Empty until they are agreed. */
  time: string;
  /**
   * Stands after the final full stop in `callAgreed`, `callMoved` and `callSoon`, so it has to be
   * a complete sentence in the language of the message.
   */
  wayIn: string;
  /** In lei, after subtracting the patient's credits. */
  price: number;
  /** Amount paid from the patient's credits, in lei. */
  credits: number;
  /**
   * Follows the verb directly, as in "expires ${expiry}", so it must bring any preposition it
   * needs.
   */
  expiry: string;
}

/**
 * The writers only build text from the facts. The test puts spies on these very objects, so a
 * sender has to look the writer up here when it needs it instead of keeping a reference.
 */
interface QuestionMessage {
  /**
   * Names the usual readers, so that the wording fits them. With `both`, one text has to suit
   * patient and doctor alike, and only the facts tell them apart.
   */
  to: 'patient' | 'doctor' | 'both';
  /**
   * Set here just for messages about money, all with `payment`, so that users can't turn them off.
   */
  topic?: NotificationTopic;
  /** Path of the page that the message links to. Default: the conversation. */
  link?: string;
  ro(about: QuestionFacts): Words;
  /**
   * Left out exactly where `to` is `doctor`. The types don't demand this: a message to patients
   * without `en` would still compile.
   */
  en?(about: QuestionFacts): Words;
}

/**
 * The second item joins two sums and carries its own spaces.
 */
const walletNames = { ro: ['lei în credite', ' și '], en: ['lei in credits', ' and '] } as const;

/**
 * Words a sum that may be paid in two ways. A price of 50 with 10 credits gives "50 lei și 10 lei
 * în credite", and credits alone give "10 lei în credite". Two zeros give an empty string, which
 * would leave a hole in a sentence.
 */
function sumIn(language: Language, price: number, credits: number): string {
  const [inCredits, and] = walletNames[language];
  // A part that is zero becomes an empty string and is dropped, so the joining word appears only
  // between two sums.
  return [price ? `${price} lei` : '', credits ? `${credits} ${inCredits}` : ''].filter(Boolean).join(and);
}

const messagesOfQuestions = {
  asked: {
    to: 'doctor',
    ro: ({ title }) => ['Întrebare nouă', `Ai primit o întrebare nouă: „${title}”.`],
  },
  followUpAsked: {
    to: 'doctor',
    // Takes the place of `asked` when a paid question continues an earlier conversation. In the
    // test that is a question with a parent and without `isFreeClarification`.
    ro: ({ title }) => [
      'Întrebare suplimentară',
      `Pacientul are o întrebare suplimentară în conversația „${title}”.`,
    ],
  },
  clarified: {
    to: 'doctor',
    // The counterpart of `clarificationNeeded`: the doctor asked for details and the patient has
    // sent them as a free question.
    ro: ({ title }) => [
      'Pacientul a trimis clarificările',
      `Pacientul a trimis clarificările cerute în conversația „${title}”. Poți da răspunsul final.`,
    ],
  },
  consultationRequested: {
    to: 'doctor',
    // `call` follows "Cerere de" here and "Ai o" in the messages about agreed calls. It has to be
    // a feminine noun without an article to fit both, as in "Cerere de consultație video".
    ro: ({ title, call }) => [
      `Cerere de ${call}`,
      `Ai primit o cerere de ${call}: „${title}”. Propune-i pacientului când poate avea loc.`,
    ],
  },
  late: {
    to: 'doctor',
    ro: ({ title }) => [
      'Timpul de răspuns a trecut',
      `Timpul de răspuns pentru „${title}” a trecut, iar pacientul așteaptă. Te rugăm să îi răspunzi cât mai curând.`,
    ],
  },
  stillWaiting: {
    to: 'doctor',
    // The second reminder after `late`. In the test it comes 24 hours after the first, and it
    // offers a way out to a doctor who can't answer.
    ro: ({ title }) => [
      'Un pacient te așteaptă',
      `Un pacient îți așteaptă răspunsul la „${title}”. Dacă nu i-l poți da, scrie-ne din conversație sau la ${GENERAL_EMAIL}.`,
    ],
  },
  answerNotNeeded: {
    to: 'doctor',
    // Ending an unanswered question tells both sides, but with different messages: this one for
    // the doctor and `endedUnanswered` for the patient.
    ro: ({ title }) => [
      'Nu mai este nevoie de un răspuns',
      `Întrebarea „${title}” nu mai așteaptă un răspuns de la tine.`,
    ],
  },
  thanked: {
    to: 'doctor',
    // In the test, the patient's thumb and its approval by the administrator together lead to a
    // single mail of this kind.
    ro: ({ title }) => ['Ai primit feedback', `Ai primit feedback pentru răspunsul la „${title}”.`],
  },

  answered: {
    to: 'patient',
    ro: ({ partner, title }) => ['Ai primit un răspuns', `${partner} ți-a răspuns la „${title}”.`],
    en: ({ partner, title }) => ['You have an answer', `${partner} has answered “${title}”.`],
  },
  clarificationNeeded: {
    to: 'patient',
    // Sent instead of `answered` when the doctor's reply asks for something. It says that details
    // are free because the patient has already paid for the question.
    ro: ({ partner, title }) => [
      'Doctorul are nevoie de detalii',
      `${partner} îți cere detalii despre „${title}”. Le trimiți gratuit.`,
    ],
    en: ({ partner, title }) => [
      'The doctor needs some details',
      `${partner} asks you for details about “${title}”. Sending them costs nothing.`,
    ],
  },
  answerCompleted: {
    to: 'patient',
    ro: ({ partner, title }) => ['Răspuns completat', `${partner} a completat răspunsul la „${title}”.`],
    en: ({ partner, title }) => [
      'More was added to your answer',
      `${partner} has added to the answer to “${title}”.`,
    ],
  },
  expiring: {
    to: 'patient',
    // Here `expiry` is the end of the conversation: in the test the mail goes out on 2 July and
    // names 4 July, 24:00. The reduced price is promised only while the doctor takes questions, as
    // the doctor may stop before then.
    ro: ({ title, expiry }) => [
      'Conversația expiră în curând',
      `Conversația „${title}” expiră ${expiry}. Până atunci, cât timp doctorul primește întrebări, poți pune o întrebare suplimentară la preț redus.`,
    ],
    en: ({ title, expiry }) => [
      'Your conversation is about to expire',
      `The conversation “${title}” expires ${expiry}. Until then, while the doctor takes questions, you can ask a follow-up question at a reduced price.`,
    ],
  },
  clarificationAwaited: {
    to: 'patient',
    // The reminder for `clarificationNeeded`, sent in the test when the patient has been silent
    // for 12 days.
    ro: ({ partner, title }) => [
      'Doctorul așteaptă detaliile tale',
      `${partner} nu îți poate răspunde la „${title}” fără detaliile cerute. Le trimiți gratuit.`,
    ],
    en: ({ partner, title }) => [
      'The doctor is waiting for your details',
      `${partner} can't answer “${title}” without the details asked for. Sending them costs nothing.`,
    ],
  },

  timesProposed: {
    to: 'patient',
    // The proposed times aren't listed, so the mail can't contradict the conversation if one of
    // them is taken meanwhile.
    ro: ({ partner, title }) => [
      'Alege ora consultației',
      `${partner} îți propune când să aibă loc consultația „${title}”. Alege o oră.`,
    ],
    en: ({ partner, title }) => [
      'Pick the time of your consultation',
      `${partner} suggests times for the consultation “${title}”. Pick one.`,
    ],
  },
  timesProposedAnew: {
    to: 'patient',
    // For a consultation that had an agreed time still to come. `time` is that old time, not a new
    // one: the test moves from 6 to 7 June and expects the 6th in the mail.
    ro: ({ partner, title, time }) => [
      'Alege altă oră pentru consultație',
      `Consultația „${title}” nu mai are loc ${time}. ${partner} îți propune alte ore: alege una.`,
    ],
    en: ({ partner, title, time }) => [
      'Pick another time for your consultation',
      `The consultation “${title}” won't take place ${time}. ${partner} suggests other times: pick one.`,
    ],
  },
  timesProposedAfterAll: {
    to: 'patient',
    // The same request as `timesProposedAnew`, but for an agreed time that has already passed
    // without a call, hence the past tense.
    ro: ({ partner, title, time }) => [
      'Alege altă oră pentru consultație',
      `Consultația „${title}”, ${time}, nu a avut loc. ${partner} îți propune alte ore: alege una.`,
    ],
    en: ({ partner, title, time }) => [
      'Pick another time for your consultation',
      `The consultation “${title}”, ${time}, didn't take place. ${partner} suggests other times: pick one.`,
    ],
  },
  timesGone: {
    to: 'doctor',
    // Can be caused by another consultation: when two are offered the same hour and the patient
    // picks it for one, the other is left without a time.
    ro: ({ title }) => [
      'Propune alte ore',
      `Niciuna dintre orele propuse pentru consultația „${title}” nu mai poate fi aleasă. Propune altele: pacientul așteaptă.`,
    ],
  },
  callAgreed: {
    to: 'both',
    ro: ({ call, partner, title, time, wayIn }) => [
      'Consultația este programată',
      `Ai o ${call} cu ${partner}: ${time}, „${title}”. ${wayIn}`,
    ],
    // `call`, `time` and `wayIn` arrive already worded, so the facts must be in the language of
    // the writer that gets them.
    en: ({ call, partner, title, time, wayIn }) => [
      'Your consultation is booked',
      `You have a ${call} with ${partner}: ${time}, “${title}”. ${wayIn}`,
    ],
  },
  callMoved: {
    to: 'both',
    // Unlike in `timesProposedAnew`, `time` is the new time here. The old one isn't mentioned.
    ro: ({ call, partner, title, time, wayIn }) => [
      'Consultația a fost mutată',
      `S-a schimbat ora: ai o ${call} cu ${partner}, ${time}, „${title}”. ${wayIn}`,
    ],
    en: ({ call, partner, title, time, wayIn }) => [
      'Your consultation was moved',
      `The time has changed: you have a ${call} with ${partner}, ${time}, “${title}”. ${wayIn}`,
    ],
  },
  callSoon: {
    to: 'both',
    // May be sent more than once for a call, so the text doesn't say how much time is left. The
    // test sees it 24 hours and one hour before the start.
    ro: ({ call, partner, title, time, wayIn }) => [
      'Nu uita de consultație',
      `Nu uita: ai o ${call} cu ${partner}, ${time}, „${title}”. ${wayIn}`,
    ],
    en: ({ call, partner, title, time, wayIn }) => [
      "Don't forget your consultation",
      `Don't forget: you have a ${call} with ${partner}, ${time}, “${title}”. ${wayIn}`,
    ],
  },
  callOff: {
    to: 'both',
    // Suits both sides but doesn't have to go to both. When a doctor rejects a booked call in the
    // test, only the doctor gets this and the patient gets `callWithoutDoctor`. After a refund,
    // both get it.
    ro: ({ partner, title, time }) => [
      'Consultația nu mai are loc',
      `Consultația „${title}” cu ${partner}, ${time}, nu mai are loc.`,
    ],
    en: ({ call, partner, title, time }) => [
      'Your consultation is off',
      `Your ${call} with ${partner}, ${time}, “${title}”, won't take place.`,
    ],
  },
  callMissed: {
    to: 'patient',
    // Sent when a missed call passes to another doctor. The former doctor gets `callPassedOn` and
    // the new one `consultationRequested`.
    ro: ({ partner, title, time }) => [
      'Căutăm altă oră pentru consultație',
      `Consultația „${title}” cu ${partner}, ${time}, nu a avut loc. Îți căutăm altă oră și te anunțăm.`,
    ],
    en: ({ partner, title, time }) => [
      'We are looking for another time',
      `The consultation “${title}” with ${partner}, ${time}, didn't take place. We are looking for another time and will tell you.`,
    ],
  },
  callPassedOn: {
    to: 'doctor',
    ro: ({ title, time }) => [
      'Consultația a fost dată altui doctor',
      `Consultația „${title}”, ${time}, nu a avut loc și a fost dată altui doctor.`,
    ],
  },
  callWithoutDoctor: {
    to: 'patient',
    // The patient hears first that the doctor has dropped out. Once another one is assigned,
    // `callAgreed` follows with the new name and the same time.
    ro: ({ partner, title, time }) => [
      'Căutăm alt doctor pentru consultație',
      `${partner} nu poate ține consultația „${title}”, ${time}. Te anunțăm când o preia alt doctor.`,
    ],
    en: ({ partner, title, time }) => [
      'We are looking for another doctor',
      `${partner} can't hold the consultation “${title}”, ${time}. We will tell you when another doctor takes it.`,
    ],
  },

  endedUnanswered: {
    to: 'patient',
    topic: 'payment',
    link: 'help',
    // A question that cost nothing gets the second wording, because `sumIn` returns an empty
    // string for two zeros. With a price of 25 and no credits, the patient reads "Ai plătit 25
    // lei".
    ro: ({ title, price, credits }) => [
      'Întrebarea a fost încheiată',
      price || credits
        ? `Întrebarea „${title}” a fost încheiată fără răspuns. Ai plătit ${sumIn('ro', price, credits)}: pentru restituire, scrie-ne la ${SUPPORT_EMAIL}.`
        : `Întrebarea „${title}” a fost încheiată fără răspuns. Dacă ai nelămuriri, scrie-ne la ${SUPPORT_EMAIL}.`,
    ],
    en: ({ title, price, credits }) => [
      'Your question was closed',
      price || credits
        ? `Your question “${title}” was closed without an answer. You have paid ${sumIn('en', price, credits)}: to get it back, write to ${SUPPORT_EMAIL}.`
        : `Your question “${title}” was closed without an answer. If anything is unclear, write to ${SUPPORT_EMAIL}.`,
    ],
  },

  refunded: {
    to: 'patient',
    topic: 'payment',
    // Names credits as well as card money, since a refund returns both. Four messages share this
    // subject, so only the text tells them apart.
    ro: ({ title, price, credits }) => [
      'Primești banii înapoi',
      `Plata pentru „${title}” a fost restituită: primești înapoi ${sumIn('ro', price, credits)}.`,
    ],
    en: ({ title, price, credits }) => [
      'You get your money back',
      `The payment for “${title}” was refunded: you get back ${sumIn('en', price, credits)}.`,
    ],
  },
  paidTooLate: {
    to: 'patient',
    topic: 'payment',
    // Names `price` alone, which is the part charged to the card after credits were subtracted.
    ro: ({ title, price }) => [
      'Primești banii înapoi',
      `Plata pentru „${title}” a venit prea târziu, iar întrebarea nu a fost trimisă. Suma de ${price} lei se întoarce pe cardul tău. Poți încerca din nou din conversație.`,
    ],
    en: ({ title, price }) => [
      'You get your money back',
      `The payment for “${title}” came too late, and the question wasn't sent. The ${price} lei go back to your card. You can try again from the conversation.`,
    ],
  },
  paidAfterEnd: {
    to: 'patient',
    topic: 'payment',
    link: 'help',
    // Links to the help page because the question may be gone: the test deletes it while the
    // payment is under way.
    ro: ({ title, price }) => [
      'Primești banii înapoi',
      `Întrebarea „${title}” a fost încheiată înainte să ajungă plata. Suma de ${price} lei se întoarce pe cardul tău.`,
    ],
    en: ({ title, price }) => [
      'You get your money back',
      `Your question “${title}” was closed before your payment came. The ${price} lei go back to your card.`,
    ],
  },
  paidTwice: {
    to: 'patient',
    topic: 'payment',
    // The first payment stands and only the second goes back, so `price` is the sum of one
    // payment.
    ro: ({ title, price }) => [
      'Primești banii înapoi',
      `Ai plătit de două ori pentru „${title}”. Suma plătită în plus, ${price} lei, se întoarce pe cardul tău.`,
    ],
    en: ({ title, price }) => [
      'You get your money back',
      `You have paid twice for “${title}”. The second payment of ${price} lei goes back to your card.`,
    ],
  },
} satisfies Record<string, QuestionMessage>;

/**
 * `satisfies` checks the table but keeps its keys, so this is a union of the actual names and a
 * mistyped name fails to compile.
 */
export type QuestionMessageName = keyof typeof messagesOfQuestions;
/**
 * The same objects under a wider type: `en`, `topic` and `link` can be read on any message, even
 * one that leaves them out.
 */
export const questionMessages: Record<QuestionMessageName, QuestionMessage> = messagesOfQuestions;

interface UserFacts {
  document: string;
  /**
   * Read only by `profileActivated`; the messages about documents use the other field.
   */
  takesQuestions: boolean;
}

/**
 * Unlike a question message, this one has no `to`, since it goes to the user it is about, and its
 * topic is required.
 */
interface UserMessage {
  topic: NotificationTopic;
  /** Path of the page that the message links to. Missing if each message gets its own link. */
  link?: string;
  ro(about: UserFacts): Words;
  /**
   * Missing for the activated profile and the two messages about documents, which are written for
   * doctors.
   */
  en?(about: UserFacts): Words;
}

/**
 * Names must not repeat those of the question messages: the test merges both tables, and the later
 * entry would hide the earlier one.
 */
const messagesToUsers = {
  welcome: {
    topic: 'access',
    link: 'doctors/overview',
    ro: () => [
      'Bine ai venit pe Kelvora',
      'Contul tău este gata. Poți adresa oricând o întrebare unui doctor.',
    ],
    en: () => ['Welcome to Kelvora', 'Your account is ready. You can ask a doctor a question at any time.'],
  },
  confirmAddress: {
    topic: 'access',
    // Speaks of "somebody" because the person who typed the address may not own it. It has no
    // fixed `link`, as each recipient needs a different one.
    ro: () => [
      'Confirmă adresa de e-mail',
      'Cineva și-a făcut cont pe Kelvora cu această adresă de e-mail. Dacă ești tu, deschide linkul pentru a o confirma. Dacă nu, ignoră mesajul.',
    ],
    en: () => [
      'Confirm your e-mail address',
      'Somebody has made a Kelvora account with this e-mail address. If it was you, open the link to confirm it. If not, ignore this message.',
    ],
  },
  resetPassword: {
    topic: 'access',
    ro: () => [
      'Resetează parola',
      'Deschide linkul pentru a alege o parolă nouă pentru contul făcut cu această adresă de e-mail. Dacă nu ai cerut acest lucru, ignoră mesajul.',
    ],
    en: () => [
      'Reset your password',
      "Open the link to choose a new password for the account with this e-mail address. If you haven't asked for it, ignore this message.",
    ],
  },
  profileActivated: {
    topic: 'profile',
    link: 'profile/overview',
    // Activation alone doesn't bring questions. If `takesQuestions` is false, the text explains
    // which answer in the profile is still needed.
    ro: ({ takesQuestions }) => [
      'Profilul tău este activ',
      `Profilul tău a fost activat. ${
        takesQuestions
          ? 'De acum, pacienții îți pot adresa întrebări.'
          : 'Ca pacienții să îți poată adresa întrebări, răspunde cu „Da” la „Vrei să primești întrebări?” din profil.'
      }`,
    ],
  },
  documentExpiring: {
    topic: 'account',
    link: 'profile/documents',
    // Doesn't say when the document expires, as the facts hold only its name.
    ro: ({ document }) => [
      'Un document expiră în curând',
      `Documentul „${document}” expiră în curând. Te rugăm să încarci unul nou.`,
    ],
  },
  documentExpired: {
    topic: 'account',
    link: 'profile/documents',
    ro: ({ document }) => [
      'Un document a expirat',
      `Documentul „${document}” a expirat. Te rugăm să încarci unul nou.`,
    ],
  },
  firstQuestion: {
    topic: 'marketing',
    link: 'doctors/overview',
    ro: () => ['Întreabă un doctor', 'Ai o întrebare despre sănătatea ta? Un doctor îți răspunde în scris.'],
    en: () => ['Ask a doctor', 'Do you have a question about your health? A doctor answers it in writing.'],
  },
  inviteFriends: {
    topic: 'marketing',
    link: 'profile/ambassador-referral',
    ro: () => [
      'Invită-ți prietenii',
      'Trimite-le prietenilor codul tău: primesc o reducere la prima lor întrebare.',
    ],
    en: () => [
      'Invite your friends',
      'Send your friends your code: their first question will cost them less.',
    ],
  },
  survey: {
    topic: 'marketing',
    link: 'help',
    // The text sends readers to the Help page, so it has to change together with `link`.
    ro: () => [
      'Ne ajuți cu părerea ta?',
      'Ce ți-a plăcut la Kelvora și ce putem face mai bine? Scrie-ne din pagina Ajutor.',
    ],
    en: () => [
      'What do you think of us?',
      'What do you like about Kelvora, and what could we do better? Write to us from the Help page.',
    ],
  },
} satisfies Record<string, UserMessage>;

export type UserMessageName = keyof typeof messagesToUsers;
export const userMessages: Record<UserMessageName, UserMessage> = messagesToUsers;

/**
 * Pairs of beginnings, Romanian first. They are compared letter by letter and the first match
 * wins, so a beginning that contains another one as its start would have to stand before it.
 */
const supportNews = [
  ['Ai un mesaj nou: ', 'You have a new message: '],
  ['Ai un mesaj tip fișier nou', 'You have a new message: a file'],
  [
    'Sesiunea de chat cu asistența clienți s-a încheiat. Te rugăm să ne lași o evaulare.',
    'The chat with customer support has ended. Please leave us a rating.',
  ],
  ['Asistență clienți: ', 'Customer support: '],
] as const;

/**
 * Translates only the known beginning and keeps the rest as written: "Ai un mesaj nou: Bună"
 * becomes "You have a new message: Bună".
 */
export function supportNewsIn(language: Language, text: string): string {
  // An unknown text falls back to two empty strings. Nothing is cut off or put in front, so it
  // goes out unchanged in both languages.
  const [ro, en] = supportNews.find(([beginning]) => text.startsWith(beginning)) ?? ['', ''];
  return language === 'en' ? en + text.slice(ro.length) : text;
}

/**
 * The subject here is a general one, whereas question and user messages bring their own.
 */
export const mailFrame = {
  ro: { subject: DEFAULT_EMAIL_NOTIFICATION_SUBJECT, reference: 'Referință' },
  en: { subject: 'You have a new notification on Kelvora', reference: 'Reference' },
} as const;

/**
 * Keyed by target first and language second, the other way round from `mailFrame`.
 */
export const linkLabels = {
  conversation: { ro: 'Deschide conversația', en: 'Open the conversation' },
  app: { ro: DEFAULT_EMAIL_NOTIFICATION_CTA_LABEL, en: 'Open in Kelvora' },
} as const;
