/*
 * Lists the kinds of messages a user can consent to, with their Romanian texts and the channels on
 * which each kind can be sent. `consentKey` turns one option and one channel into the key of a
 * single consent, and `allConsentKeys` applies it to the whole list, so a new option adds its keys
 * there by itself.
 */
import type { ConsentKey } from '../records/user';

/** After adding an option, ask existing users for their consent before sending such messages. */
export interface MarketingCommunicationOption {
  id: 'dynamic' | 'account' | 'marketing';
  mainText: string;
  /**
   * `patient` is absent where the option has a text for doctors only, as in `dynamic`.
   */
  secondaryText: { patient?: string; doctor: string };
  channels: NotificationChannel[];
}

export interface NotificationChannel {
  id: 'email' | 'sms';
  name: string;
}

/**
 * The options share this one array, so changing it in place would change the channels of all of
 * them.
 */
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

/**
 * E-mail uses the bare option id, other channels add a suffix: `account` for e-mail, `account-sms`
 * for SMS.
 */
export const consentKey = (option: MarketingCommunicationOption, channel: NotificationChannel): ConsentKey =>
  channel.id === 'email' ? option.id : `${option.id}-${channel.id}`;

export const allConsentKeys = MarketingCommunicationOptions.flatMap((option) =>
  option.channels.map((channel) => consentKey(option, channel)),
);
