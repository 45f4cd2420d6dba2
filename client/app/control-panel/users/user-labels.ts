/*
 * Turns a user record into the labels of a row in the users list: icons, short text, colour,
 * tooltip and, for some, the name of the dialog that a click opens. `identityLabels` covers
 * contact and sign-in, and `accountLabels` covers age, device and whatever the patient or doctor
 * profile adds. The functions only read their arguments, with the current time passed in, so the
 * same input gives the same labels. Conditional entries may be falsy, and `presentLabels` leaves
 * them out.
 */
import { noteOf } from '../shared/note-of';
import { formatDate, formatNumber } from '@angular/common';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { PatientProfile, User } from '@model/records/user';
import { getPriceSettingsForDoctor } from '@model/rules/prices';
import { getHumanRelativeTime } from '@model/rules/relative-time';
import { calculateResponseTimeEstimate } from '@model/rules/response-time';
import { homeDay } from '@model/rules/time-zones';
import { activeContract, awaitedTransfer } from '@model/rules/withdrawals';
import { DoctorDocumentsSettings } from '@model/tables/documents';
import { documentState } from '../shared/document-state';
import { describeDevice, getPlatformIcon } from '../shared/platform-icon';
import { presentLabels, RowLabel } from '../shared/row-label';
import { ibanNotice, transferText } from './fee-transfer';

/**
 * The users panel looks up the dialog to open by this name, so each name needs an entry in its
 * `dialogs` object. The exception is `gift`, which the panel handles separately.
 */
export type UserDialogName =
  | 'ambassador'
  | 'chat'
  | 'contactSync'
  | 'deletion'
  | 'details'
  | 'freeCharacters'
  | 'freePriority'
  | 'gift'
  | 'impersonate'
  | 'note'
  | 'notify'
  | 'settings'
  | 'transfer';

type Label = RowLabel<UserDialogName>;

/**
 * Without a time zone argument, `formatDate` uses the zone of the browser. The expiry dates of
 * free features go through `homeDay` instead.
 */
export const day = (date: Date): string => formatDate(date, 'dd.MM.yyyy', 'en-US');
export const dayAndTime = (date: Date): string => formatDate(date, 'dd.MM.yyyy HH:mm', 'en-US');

/**
 * The keys must match those in `user.services`, and they also appear in the tooltip. Their order
 * decides the order of the icons.
 */
const signInIcons = { facebook: 'facebook f', google: 'google', apple: 'apple' };
const signInServices = Object.keys(signInIcons) as (keyof typeof signInIcons)[];

export function noteLabel(user: User): Label {
  // A user without a note gives an empty object here, and an empty note counts as none, so both
  // show the plus icon. A note whose date is missing can still be edited.
  const { note, noteUpdatedAt } = noteOf(user) ?? {};
  const date = noteUpdatedAt ? dayAndTime(noteUpdatedAt) : 'data indisponibilă';
  return {
    icons: [note ? 'edit' : 'plus'],
    colour: note ? 'blue' : undefined,
    tooltip: note ? `Editează notă (ultima actualizare: ${date} )` : 'Adaugă notă',
    action: 'note',
  };
}

export function identityLabels(user: User, isTalking: boolean): Label[] {
  const { emails, services = {}, patientProfile, doctorProfile } = user;
  // Only services in the table count. A user with Google and Facebook gets both icons and
  // "Conectare cu facebook, google"; if none matches, the label falls back to the mail icon and
  // "parolă".
  const signsInWith = signInServices.filter((service) => services[service]);
  return presentLabels([
    {
      icons: [isTalking ? 'question circle outline' : 'question circle'],
      tooltip: isTalking ? 'Deschide conversația' : 'Începe o conversație',
      action: 'chat',
    },
    patientProfile && noteLabel(user),
    doctorProfile?.hidden && {
      icons: ['low vision'],
      colour: 'violet',
      tooltip: 'Utilizator ascuns din lista de doctori',
    },
    doctorProfile?.editProfileFreeze && {
      icons: ['snowflake'],
      colour: 'violet',
      tooltip: 'Profilul este înghețat',
    },
    {
      icons: signsInWith.length ? signsInWith.map((service) => signInIcons[service]) : ['mail'],
      text: emails?.[0]?.address ?? 'n/a',
      tooltip: `Conectare cu ${signsInWith.join(', ') || 'parolă'}`,
    },
  ]);
}

/**
 * The age of the account must stay the first label, since the tests remove it by position. A user
 * with both profiles gets the patient's labels before the doctor's.
 */
export function accountLabels(user: User, now: Date): Label[] {
  const { createdAt, lastActiveAt, userEnv, userSource, patientProfile, doctorProfile } = user;
  const ageOf = (date: Date | undefined) => getHumanRelativeTime(date, true, now);
  // Holds one or two ages. The text joins them with a slash, while the tooltip's separator also
  // carries the words "activ acum", so these appear only if the last activity is known.
  const ages = [ageOf(createdAt), ...(lastActiveAt ? [ageOf(lastActiveAt)] : [])];
  return presentLabels([
    {
      icons: ['clock'],
      text: ages.join(' / '),
      tooltip: `Cont creat acum ${ages.join(' / activ acum ')}`,
    },
    userEnv && { icons: [getPlatformIcon(userEnv)], tooltip: describeDevice(userEnv) },
    userSource && { icons: ['user outline', 'bullhorn'], tooltip: `Surse user: ${userSource}` },
    (patientProfile || doctorProfile) && {
      icons: ['exchange'],
      tooltip: 'Sincronizare contact',
      action: 'contactSync',
    },
    ...(patientProfile ? patientLabels(patientProfile) : []),
    ...(doctorProfile ? doctorLabels(doctorProfile, now) : []),
  ]);
}

/**
 * Accepts any value, because the ambassador switch is a flag while the free features are on when
 * they have an expiry date.
 */
const toggle = (isOn: unknown) => (isOn ? 'green toggle on' : 'toggle off');

/**
 * The free features belong to the ambassador role, so they look faint for other patients, but they
 * keep their action and can still be opened.
 */
function patientLabels(profile: PatientProfile): Label[] {
  const { isAmbassador, ambassadorActivationDate: since } = profile;
  const { freePriorityFeatureExpiryDate: priority, freeCharactersFeatureExpiryDate: characters } = profile;
  return [
    {
      icons: ['trophy', toggle(isAmbassador)],
      tooltip: isAmbassador
        ? `Funcție ambasador ACTIVĂ${since ? ` (de la ${day(since)})` : ''}`
        : 'Funcție ambasador INACTIVĂ',
      action: 'ambassador',
    },
    {
      icons: ['list ol', toggle(priority)],
      tooltip: priority
        ? `Funcție prioritate gratuit ACTIVĂ (până la ${homeDay(priority)})`
        : 'Funcție prioritate gratuită INACTIVĂ',
      isFaint: !isAmbassador,
      action: 'freePriority',
    },
    {
      icons: ['keyboard outline', toggle(characters)],
      tooltip: characters
        ? `Funcție caractere gratuit ACTIVĂ (până la ${homeDay(characters)})`
        : 'Funcție caractere gratuită INACTIVĂ',
      isFaint: !isAmbassador,
      action: 'freeCharacters',
    },
  ];
}

const dot = (colour: string) => `${colour} circle`;
/**
 * Always shows two decimals: 7,200,000 ms becomes "2.00h".
 */
const hoursOf = (milliseconds: number) => `${formatNumber(milliseconds / 3_600_000, 'en-US', '1.2-2')}h`;

function doctorLabels(profile: DoctorProfile, now: Date): Label[] {
  const { status, virtualPractice, activity, badges, category, titleCategory } = profile;
  const meanTime = badges?.fastResponses?.meanResponseTime;
  // Called even without a mean time, in which case the estimate is the default "10-24 ore" and the
  // tooltip gives the mean as "n/a".
  const promise = calculateResponseTimeEstimate(meanTime).human;
  // The ratio is a fraction, so 0.5 becomes "50.00%". A doctor without feedback shows "0.00%".
  const liked = formatNumber((badges?.greatFeedback?.thumbsRatio ?? 0) * 100, 'en-US', '1.2-2');
  // Holds the transfer itself and serves only as a condition. The IBAN is checked only if a
  // withdrawal is awaited, so other doctors get no IBAN warning.
  const isAwaited = awaitedTransfer(profile);
  const notice = isAwaited && ibanNotice(profile);
  return presentLabels([
    ...(['identityCard', 'permit', 'certificate'] as const).map((key): Label => {
      // A missing document still gets its label, with a red x, so that an administrator sees the
      // gap. `now` decides whether the document has expired.
      const { icon, text, hasExpired } = documentState(profile.documents?.[key], now);
      const { displayName, displayNameShort } = DoctorDocumentsSettings[key];
      return {
        text: displayNameShort,
        state: icon,
        tooltip: `${displayName} - ${text}`,
        colour: hasExpired ? 'orange' : undefined,
      };
    }),
    contractLabel(profile, now),
    status && {
      icons: ['hospital outline', dot(status)],
      tooltip: `Statusul pe Kelvora este ${status === 'green' ? 'online' : 'offline'}`,
    },
    virtualPractice?.enabled
      ? {
          icons: ['medkit', dot(virtualPractice.status ? 'green' : 'red')],
          tooltip: `Cabinetul virtual este ${virtualPractice.status ? 'online' : 'offline'}`,
        }
      : { icons: ['medkit', 'close'], tooltip: 'Cabinetul virtual nu este activat' },
    {
      icons: ['thumbs up outline'],
      text: `${liked}%`,
      tooltip: `${activity?.thumbsUps ?? 0} 👍, ${activity?.thumbsDowns ?? 0} 👎`,
    },
    {
      icons: ['clock outline'],
      text: promise,
      tooltip: `Timpul mediu de răspuns al doctorului: ${meanTime ? hoursOf(meanTime) : 'n/a'} => ${promise}`,
    },
    isAwaited && {
      icons: ['money bill alternate outline'],
      text: transferText(profile),
      colour: 'teal',
      tooltip: 'Doctorul a solicitat retragerea onorariilor',
      action: 'transfer',
    },
    notice && { icons: ['exclamation triangle'], text: 'IBAN', colour: 'red', tooltip: notice },
    {
      icons: ['compass outline'],
      text: category || 'n/a',
      colour: category ? undefined : 'orange',
      tooltip: `Categorie specialitate: ${category || 'n/a'}`,
    },
    {
      icons: ['angle double up'],
      text: titleCategory || 'n/a',
      colour: titleCategory ? undefined : 'orange',
      tooltip: `Categorie titlu profesional: ${titleCategory || 'n/a'}`,
    },
    tariffLabel(profile),
  ]);
}

function contractLabel(profile: DoctorProfile, now: Date): Label {
  const key = profile.activeContractDocument;
  // The warning triangle is kept for activated doctors; for others a missing contract is shown
  // without alarm.
  if (!key) {
    return {
      icons: ['file alternate outline'],
      text: 'Niciun ctr. activ!',
      state: profile.verified ? 'orange exclamation triangle' : undefined,
      tooltip: 'Doctorul nu are niciun contract activ!',
    };
  }
  const contract = activeContract(profile);
  // The profile may name a contract that has no settings or no stored document, so both have
  // fallbacks. `contractV2` without a document gives "Ctr. v2 | n/a"; an empty short name would be
  // dropped together with its separator.
  const { displayName = 'n/a', displayNameShort = '' } =
    DoctorDocumentsSettings[key as keyof typeof DoctorDocumentsSettings] ?? {};
  const type = contract?.contractType ?? 'n/a';
  const entity = contract?.legalEntityName ? `: ${contract.legalEntityName}` : '';
  const state = contract?.verified ? 'VERIFICAT' : 'NEVERIFICAT';
  return {
    icons: ['file alternate outline'],
    text: [displayNameShort, type].filter(Boolean).join(' | '),
    state: documentState(contract, now).icon,
    tooltip: `Contractul activ ${displayName} de tip ${type}${entity} este ${state}`,
  };
}

/**
 * Shows price and doctor's fee for the four kinds of consultation, as in "B80→30". The colour
 * tells the source: violet for the doctor's own prices, none for those of the professional title,
 * orange for the defaults. Own prices win over the title, and the icon turns orange if they are
 * set without one.
 */
function tariffLabel(profile: DoctorProfile): Label {
  const { priceSettings, titleCategory } = profile;
  const tariff = getPriceSettingsForDoctor(profile)!;
  const source = priceSettings ? 'suprascris' : titleCategory ? 'conform titlu profesional' : 'default';
  const pairs = [
    ['B', 'Base', tariff.basePrice, tariff.baseFee],
    ['F', 'Followup', tariff.followupPrice, tariff.followupFee],
    ['V', 'Video', tariff.videoMeetingBasePrice, tariff.videoMeetingFee],
    ['VF', 'Video Followup', tariff.videoMeetingFollowupPrice, tariff.videoMeetingFollowupFee],
  ];
  return {
    icons: [priceSettings && !titleCategory ? 'orange dollar sign' : 'dollar sign'],
    text: pairs.map(([short, , price, fee]) => `${short}${price}→${fee}`).join(' / '),
    tooltip: `Tarife și onorarii (${source}): ${pairs.map(([, name, price, fee]) => `${name} ${price} → ${fee}`).join(' / ')}`,
    colour: priceSettings ? 'violet' : titleCategory ? undefined : 'orange',
  };
}
