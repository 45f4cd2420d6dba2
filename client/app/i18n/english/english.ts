import { conversation } from './conversation';
import { companions } from './companions';
import { conversations } from './conversations';
import { credentials } from './credentials';
import { directory } from './directory';
import { doctorProfile } from './doctor-profile';
import { frame } from './frame';
import { invoices } from './invoices';
import { kit } from './kit';
import { notifications } from './notifications';
import { panes } from './panes';
import { payment } from './payment';
import { patientAccount } from './patient-account';
import { profile } from './profile';
import { questionWizard } from './question-wizard';
import { records } from './records';
import { referral } from './referral';
import { signIn } from './sign-in';
import { videoMeetings } from './video-meetings';

/** English by the exact Romanian text, blanks at its ends included. Each feature keeps a dictionary of its own. */
export const ENGLISH: ReadonlyMap<string, string> = new Map(
  Object.entries({
    ...conversation,
    ...companions,
    ...conversations,
    ...credentials,
    ...directory,
    ...doctorProfile,
    ...frame,
    ...invoices,
    ...kit,
    ...notifications,
    ...panes,
    ...payment,
    ...patientAccount,
    ...profile,
    ...questionWizard,
    ...records,
    ...referral,
    ...signIn,
    ...videoMeetings,
  }),
);
