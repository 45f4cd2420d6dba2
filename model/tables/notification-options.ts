import type { ConsentKey } from '../records/user';

/**
 * Something that users agree to be told, on each channel by itself. An option that joins later has nobody's consent:
 * until the accounts that exist by then were asked, or given the consent that covers it, its mails go to new ones alone.
 */
export interface MarketingCommunicationOption {
  id: 'dynamic' | 'account' | 'marketing';
  mainText: string;
  /** Without a patient's text the option is for doctors only. */
  secondaryText: { patient?: string; doctor: string };
  channels: NotificationChannel[];
}

export interface NotificationChannel {
  id: 'email' | 'sms';
  name: string;
}

const channels: NotificationChannel[] = [
  { id: 'email', name: 'E-mail' },
  { id: 'sms', name: 'SMS' },
];

const news = 'Te vom ține la curent cu informații utile, știri și promoții legate de platforma Kelvora';

export const MarketingCommunicationOptions: MarketingCommunicationOption[] = [
  {
    id: 'dynamic',
    mainText: 'Notificări întrebări de tipul "Primul doctor disponibil"',
    secondaryText: {
      doctor: 'Vei fi anunțat atunci când ți se adresează o întrebare de tipul "Primul doctor disponibil"',
    },
    channels,
  },
  {
    id: 'account',
    mainText: 'Informații activitate cont',
    secondaryText: {
      patient: 'Vei fi anunțat atunci când doctorul îți răspunde la întrebare',
      doctor: 'Vei fi anunțat atunci când ți se adresează o întrebare',
    },
    channels,
  },
  {
    id: 'marketing',
    mainText: 'Informații utile, știri și promoții',
    secondaryText: { patient: news, doctor: news },
    channels,
  },
];

/** What a user's choice is stored as: an option on one of its channels. */
export const consentKey = (option: MarketingCommunicationOption, channel: NotificationChannel): ConsentKey =>
  channel.id === 'email' ? option.id : `${option.id}-${channel.id}`;

export const allConsentKeys = MarketingCommunicationOptions.flatMap((option) =>
  option.channels.map((channel) => consentKey(option, channel)),
);
