/*
 * Collects the per-area dictionaries into one list and flattens that list into a single map from
 * Romanian to English. The map is built once, when the module loads, so a later change to a
 * dictionary object doesn't reach it. All areas share one set of keys: a Romanian text has one
 * English form wherever it is looked up, whichever area it was written for. A word that needs two
 * translations therefore needs two different Romanian texts.
 */
import { consultations } from './consultations';
import { conversation } from './conversation';
import { conversations } from './conversations';
import { credentials } from './credentials';
import { doctorProfile } from './doctor-profile';
import { files } from './files';
import { forms } from './forms';
import { help } from './help';
import { invoices } from './invoices';
import { panes } from './panes';
import { payment } from './payment';
import { patientAccount } from './patient-account';
import { profile } from './profile';
import { questionWizard } from './question-wizard';
import { referral } from './referral';
import { signIn } from './sign-in';
import { videoMeetings } from './video-meetings';
import { start } from './start';

/**
 * The order matters when two dictionaries hold the same key, because the Map constructor keeps the
 * last value it is given. 'Plătește' stands in both panes and payment, so the value from payment
 * counts; both say 'Pay', and they should be changed together. TypeScript reports a key repeated
 * within one literal but not across these objects, so such a clash passes silently. start is
 * spread because it is itself a list of dictionaries, while the others are single objects. A new
 * dictionary has no effect on ENGLISH until it is in this list.
 */
export const DICTIONARIES: Readonly<Record<string, string>>[] = [
  ...start,
  consultations,
  conversation,
  conversations,
  credentials,
  doctorProfile,
  files,
  forms,
  help,
  invoices,
  panes,
  payment,
  patientAccount,
  profile,
  questionWizard,
  referral,
  signIn,
  videoMeetings,
];

/** English texts by their exact Romanian text, including leading and trailing spaces. */
export const ENGLISH: ReadonlyMap<string, string> = new Map(DICTIONARIES.flatMap(Object.entries<string>));
