/*
 * Maps a number of referred friends to a level with its badge, texts and reward, and adds texts
 * for a used code that name no level. The table and `contactEmail` are built once, when the module
 * loads, so the base URL, the character limit and the contact address are fixed in the texts from
 * then on. Rewards are only data here: an entry names a discount or a profile field, and granting
 * it is left to the code that reads the table.
 */
import { AWS_CLOUDFRONT_BASE_URL, getHostname, publicSettings } from '../deployment';
import { COMPLEX_CHAR_COUNT_LIMIT } from './limits';

/** A level of the patients' referral programme. Descriptions are HTML. */
export interface AmbassadorLevel {
  /**
   * The number of referred friends at which the level begins; it rises from entry to entry. With
   * the thresholds 0, 1, 3, 5, 8 and 12, four friends are enough for the level at 3 but not for
   * the one at 5. The texts repeat these numbers and may announce the next goal: the entry for 5
   * speaks of 3 more friends, which leads to 8. Changing a threshold therefore means editing the
   * texts of its own entry and of the one before it, in both languages.
   */
  referredUsers: number;
  /**
   * The full URL of the picture, because each entry already puts the base URL in front of the file
   * name.
   */
  badge: string;
  name: string;
  nameEn: string;
  description: string;
  descriptionEn: string;
  /**
   * Missing for the levels at 0 and 12, so readers must handle an entry without it. The first
   * level only announces the 50% discount, which belongs to the entry for 1, and the last one asks
   * the patient to write in for a surprise.
   */
  reward?: {
    /** The discount on the next question, in percent. */
    discount?: number;
    /**
     * The name of the profile field with the end of the free period, as in `freeUntil` of
     * `Extras`. The length of the period is not part of the reward: only the texts mention a year,
     * so they must change if the period does.
     */
    free?: 'freePriorityFeatureExpiryDate' | 'freeCharactersFeatureExpiryDate';
  };
  notificationSubject: string;
  notificationSubjectEn: string;
  /**
   * Plain text, unlike the descriptions: the messages contain no tags, only emoji and words.
   */
  notificationMessage: string;
  notificationMessageEn: string;
}

/**
 * Must stand above the table, whose template strings read it while the array is being built. If it
 * were declared below, loading the module would throw an error. The fallback applies only if the
 * setting is null or undefined.
 */
const contactEmail = publicSettings.ambassadorContactEmail ?? `ambasadori@${getHostname()}`;

/** Lowest level first. */
export const AMBASSADOR_LEVELS: AmbassadorLevel[] = [
  {
    referredUsers: 0,
    badge: `${AWS_CLOUDFRONT_BASE_URL}/ambassadors/level-0-ambassador2.png`,
    name: 'Ambasador',
    nameEn: 'Ambassador',
    description: `
      <p>🎉 Felicitări, ești Ambasador Kelvora!</p>
      <p>💬 Invită-ți prietenii și povestește-le cum te-a ajutat Kelvora.</p>
      <p>🎁 <b>Când primul prieten îți folosește codul, primești 50% reducere la următoarea ta întrebare.</b></p>`,
    descriptionEn: `
      <p>🎉 Congratulations, you are a Kelvora Ambassador!</p>
      <p>💬 Invite your friends and tell them how Kelvora helped you.</p>
      <p>🎁 <b>When the first friend uses your code, you get 50% off your next question.</b></p>`,
    notificationSubject: 'Ești Ambasador Kelvora!',
    notificationSubjectEn: 'You are a Kelvora Ambassador!',
    notificationMessage:
      '🎉 Felicitări, ești Ambasador Kelvora! Invită-ți prietenii: primul care îți folosește codul îți aduce 50% reducere la următoarea întrebare.',
    notificationMessageEn:
      '🎉 Congratulations, you are a Kelvora Ambassador! Invite your friends: the first one to use your code brings you 50% off your next question.',
  },
  {
    referredUsers: 1,
    badge: `${AWS_CLOUDFRONT_BASE_URL}/ambassadors/level-1-pioneer.png`,
    name: 'Pionier',
    nameEn: 'Pioneer',
    description: `
      <p>🚀 Ai adus primul tău prieten pe Kelvora!</p>
      <p>🎁 <b>Ai 50% reducere la următoarea ta întrebare. Îți trimitem codul pe e-mail.</b></p>
      <p>🎯 Următorul obiectiv: 3 prieteni îți aduc o întrebare gratuită.</p>`,
    descriptionEn: `
      <p>🚀 You brought your first friend to Kelvora!</p>
      <p>🎁 <b>You get 50% off your next question. We send you the code by e-mail.</b></p>
      <p>🎯 Next goal: 3 friends bring you a free question.</p>`,
    reward: { discount: 50 },
    notificationSubject: 'Ești Pionier!',
    notificationSubjectEn: 'You are a Pioneer!',
    notificationMessage:
      '🚀 Ai adus primul tău prieten pe Kelvora și ai 50% reducere la următoarea întrebare. Îți trimitem codul pe e-mail.',
    notificationMessageEn:
      '🚀 You brought your first friend to Kelvora and get 50% off your next question. We send you the code by e-mail.',
  },
  {
    referredUsers: 3,
    badge: `${AWS_CLOUDFRONT_BASE_URL}/ambassadors/level-2-trendsetter.png`,
    name: 'Trendsetter',
    nameEn: 'Trendsetter',
    description: `
      <p>🌟 Trei prieteni au încercat Kelvora datorită ție!</p>
      <p>🎁 <b>Ai o întrebare gratuită. Îți trimitem codul pe e-mail.</b></p>
      <p>🎯 Următorul obiectiv: 5 prieteni îți aduc prioritate la întrebări timp de un an.</p>`,
    descriptionEn: `
      <p>🌟 Three friends tried Kelvora thanks to you!</p>
      <p>🎁 <b>You get a free question. We send you the code by e-mail.</b></p>
      <p>🎯 Next goal: 5 friends bring you priority for your questions for a year.</p>`,
    reward: { discount: 100 },
    notificationSubject: 'Ești Trendsetter!',
    notificationSubjectEn: 'You are a Trendsetter!',
    notificationMessage:
      '🌟 Trei prieteni au încercat Kelvora datorită ție și ai o întrebare gratuită. Îți trimitem codul pe e-mail.',
    notificationMessageEn:
      '🌟 Three friends tried Kelvora thanks to you, and you get a free question. We send you the code by e-mail.',
  },
  {
    referredUsers: 5,
    badge: `${AWS_CLOUDFRONT_BASE_URL}/ambassadors/level-3-vip.png`,
    name: 'VIP',
    nameEn: 'VIP',
    description: `
      <p>👑 Ai adus cinci prieteni pe Kelvora!</p>
      <p>🎁 <b>Întrebările tale au prioritate timp de un an.</b></p>
      <p>🎯 Următorul obiectiv: încă 3 prieteni îți aduc caractere suplimentare timp de un an.</p>`,
    descriptionEn: `
      <p>👑 You brought five friends to Kelvora!</p>
      <p>🎁 <b>Your questions have priority for a year.</b></p>
      <p>🎯 Next goal: 3 more friends bring you extra characters for a year.</p>`,
    reward: { free: 'freePriorityFeatureExpiryDate' },
    notificationSubject: 'Ești VIP!',
    notificationSubjectEn: 'You are a VIP!',
    notificationMessage:
      '👑 Ai adus cinci prieteni pe Kelvora, iar întrebările tale au prioritate timp de un an.',
    notificationMessageEn:
      '👑 You brought five friends to Kelvora, and your questions have priority for a year.',
  },
  {
    referredUsers: 8,
    badge: `${AWS_CLOUDFRONT_BASE_URL}/ambassadors/level-4-superhero.png`,
    name: 'Supererou',
    nameEn: 'Superhero',
    description: `
      <p>🦸 Opt prieteni au ajuns pe Kelvora datorită ție!</p>
      <p>🎁 <b>Întrebările tale pot avea până la ${COMPLEX_CHAR_COUNT_LIMIT} de caractere timp de un an.</b></p>
      <p>🎯 Următorul obiectiv: la 12 prieteni te așteaptă o surpriză.</p>`,
    descriptionEn: `
      <p>🦸 Eight friends came to Kelvora thanks to you!</p>
      <p>🎁 <b>Your questions can have up to ${COMPLEX_CHAR_COUNT_LIMIT} characters for a year.</b></p>
      <p>🎯 Next goal: at 12 friends a surprise awaits you.</p>`,
    reward: { free: 'freeCharactersFeatureExpiryDate' },
    notificationSubject: 'Ești Supererou!',
    notificationSubjectEn: 'You are a Superhero!',
    notificationMessage: `🦸 Opt prieteni au ajuns pe Kelvora datorită ție, iar întrebările tale pot avea până la ${COMPLEX_CHAR_COUNT_LIMIT} de caractere timp de un an.`,
    notificationMessageEn: `🦸 Eight friends came to Kelvora thanks to you, and your questions can have up to ${COMPLEX_CHAR_COUNT_LIMIT} characters for a year.`,
  },
  {
    referredUsers: 12,
    badge: `${AWS_CLOUDFRONT_BASE_URL}/ambassadors/level-5-champion.png`,
    name: 'Campion',
    nameEn: 'Champion',
    description: `
      <p>🏆 Ești campion! Îți mulțumim că duci Kelvora mai departe.</p>
      <p>🎁 <b>Îți pregătim o surpriză.</b></p>
      <p>💌 Scrie-ne la ${contactEmail} cu subiectul "Campion".</p>`,
    descriptionEn: `
      <p>🏆 You are a champion! Thank you for spreading the word about Kelvora.</p>
      <p>🎁 <b>We are preparing a surprise for you.</b></p>
      <p>💌 Write to us at ${contactEmail} with the subject "Champion".</p>`,
    notificationSubject: 'Ești campion!',
    notificationSubjectEn: 'You are a champion!',
    notificationMessage: `🏆 Ești campion! Îți pregătim o surpriză: scrie-ne la ${contactEmail} cu subiectul "Campion".`,
    notificationMessageEn: `🏆 You are a champion! We are preparing a surprise for you: write to us at ${contactEmail} with the subject "Champion".`,
  },
];

/**
 * Unlike the notifications in the table, these default texts name neither a level nor a reward, so
 * they also fit a referral that reaches no new threshold, such as the second friend.
 */
export const DEFAULT_SUBJECT = 'Un invitat a folosit codul tău!';
export const DEFAULT_SUBJECT_EN = 'A friend has used your code!';
export const DEFAUTL_MESSAGE = '🙌 Felicitări! Un invitat a folosit codul tău pe Kelvora!';
export const DEFAULT_MESSAGE_EN = '🙌 Congratulations! A friend has used your code on Kelvora!';
