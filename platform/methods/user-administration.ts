/*
 * Lets administrators manage accounts: delete them, change single profile settings, approve
 * withdrawals and export contacts. `forAdministrators` wraps the whole set, so the methods
 * themselves don't check the role. Profiles are nested in the user record, so a change to one is
 * merged with its current content before it's written back. Methods that can refuse do so before
 * their first write, so a refused call leaves the data as it was.
 */
import type { UserAdministrationMethods } from '../../model/contract/user-administration';
import { PlatformError } from '../../model/ddp/messages';
import type { AdminProfile, PatientProfile, User } from '../../model/records/user';
import { phoneOf } from '../../model/rules/phone-of';
import { endOfHomeDay, reverseDate } from '../../model/rules/time-zones';
import { awaitedTransfer } from '../../model/rules/withdrawals';
import { storePicture } from '../accounts/profile-pictures';
import { revokeAccess } from '../accounts/account-access';
import { RequestContext, forAdministrators, Handlers, requireUser } from '../ddp/handlers';
import { date, bool, oneOf, optional, personName, record, refused, Shape } from '../ddp/shapes';
import { changeDoctorProfile, requireDoctorProfile } from '../doctors/doctor-profile';
import { previewOf } from '../doctors/preview';
import { releaseDoctor } from '../questions/assignment';
import { endQuestionsOf } from '../questions/endings';
import { requireNoUnansweredPayment } from '../questions/payment';
import { leaveAllGroups } from './dynamic-questions';

const unknownUser = () => new PlatformError(404, 'Utilizatorul nu există');

/**
 * An account without a patient profile, such as a doctor's, gets the same 404 as an unknown id.
 */
function patientOf({ users }: RequestContext, userId: string): PatientProfile {
  const profile = users.get(userId)?.patientProfile;
  if (!profile) throw unknownUser();
  return profile;
}

/**
 * Callers pass only the fields to change. A field given as undefined overwrites the old value,
 * which is how an expiry date is cleared.
 */
const changePatient = (call: RequestContext, userId: string, change: Partial<PatientProfile>) =>
  call.users.update(userId, { patientProfile: { ...patientOf(call, userId), ...change } });

/** Converts a date like "2026-03-10" to the end of that day in Romania. */
function lastMoment(until: unknown): Date | undefined {
  // Anything but a string goes to the general date check, and an empty value gives undefined,
  // which means no expiry date.
  if (typeof until !== 'string') return optional(date)(until);
  if (!/^\d{4}-\d\d-\d\d$/.test(until)) throw refused();
  return date(endOfHomeDay(reverseDate(until, '.')));
}

/**
 * Builds the method for one feature. It doesn't flip a state: a date sets the end of the free
 * period, no date ends it, and the result tells whether the feature is now on.
 */
const toggleFeature =
  (feature: 'freeCharactersFeatureExpiryDate' | 'freePriorityFeatureExpiryDate') =>
  (call: RequestContext, userId: string, until: unknown): boolean => {
    const expiryDate = lastMoment(until);
    if (expiryDate && expiryDate < call.now()) throw new PlatformError(400, 'Data de expirare a trecut.');
    changePatient(call, userId, { [feature]: expiryDate });
    return !!expiryDate;
  };

function contactOf(user: User) {
  // If an account has both profiles, the name comes from the patient's.
  const { firstName = '', lastName = '' } = user.patientProfile ?? user.doctorProfile ?? {};
  const email = user.emails?.[0]?.address ?? '';
  // The order of the attributes is also the column order of the export, so it must match the
  // header in `bulkSyncToBrevo`.
  return { email, attributes: { PRENUME: firstName, NUME: lastName, SMS: phoneOf(user) } };
}

/** Quotes a value for a CSV file. Formulas get an apostrophe, so that spreadsheets don't run them. */
function cell(value: string): string {
  // A plus sign followed only by digits and spaces is a phone number: "+40 700 000 001" stays as
  // it is, while "+1+1" gets the apostrophe.
  const isFormula = /^[=+\-@\t\r]/.test(value) && !/^\+[\d ]+$/.test(value);
  return `"${isFormula ? "'" : ''}${value.replaceAll('"', '""')}"`;
}

/**
 * The `satisfies` clause demands an entry for each field of `AdminProfile`, so a new field can't
 * be forgotten here. Names are optional at this stage, and `updateAdminProfile` reports a missing
 * one with its own message.
 */
const editedProfile = record({
  firstName: optional(personName()),
  lastName: optional(personName()),
  profilePicture: (picture) => picture,
} satisfies Record<keyof AdminProfile, Shape<unknown>>);

export const userAdministrationMethods = forAdministrators({
  deleteUser(call, userId) {
    if (userId === call.userId) throw new PlatformError(400, 'Nu îți poți șterge propriul cont');
    const { doctorProfile } = call.users.get(userId) ?? {};
    // A withdrawal that's still waiting blocks the deletion, unless its amount is zero.
    if (doctorProfile && awaitedTransfer(doctorProfile)?.amount) {
      throw new PlatformError(409, 'Doctorul așteaptă o retragere, care trebuie aprobată mai întâi.');
    }
    // The last check before anything changes. If one of the user's questions has an unanswered
    // payment, this throws while the account, its groups and its questions are still untouched.
    call.questions
      .find(({ owner }) => owner === userId)
      .forEach((question) => requireNoUnansweredPayment(call, question));
    leaveAllGroups(call, userId);
    releaseDoctor(call, userId);
    endQuestionsOf(call, userId);
    // The preview is made from the user record, so it has to be taken before the record is
    // removed. It's kept in `formerDoctors`, and accounts that give no preview are skipped.
    const author = previewOf(call.users.get(userId));
    if (author) call.formerDoctors.insert(author);
    call.users.remove(userId);
    revokeAccess(call, userId);
  },
  updateDoctorOnboardingStatus(call, doctorId, status) {
    const { onboarding } = requireDoctorProfile(call, doctorId);
    // Spreading the old onboarding data keeps what else is stored there, such as the support
    // agents' note.
    changeDoctorProfile(call, doctorId, {
      onboarding: { ...onboarding, status: bool(status), updatedAt: call.now() },
    });
  },
  // Here the value comes before the doctor's id, unlike in the other methods.
  updateForceShowContract(call, value, doctorId) {
    changeDoctorProfile(call, doctorId, { forceShowContract: bool(value) });
  },
  toggleAmbassador(call, userId, currentState) {
    const isAmbassador = !currentState;
    const { isAmbassador: wasAmbassador, ambassadorActivationDate } = patientOf(call, userId);
    // The activation date is set only on a change from off to on. Switching on twice keeps the
    // first date, and switching off keeps it as well.
    changePatient(call, userId, {
      isAmbassador,
      ambassadorActivationDate: isAmbassador && !wasAmbassador ? call.now() : ambassadorActivationDate,
    });
    return isAmbassador;
  },
  toggleFreeCharactersFeature: toggleFeature('freeCharactersFeatureExpiryDate'),
  toggleFreePriorityFeature: toggleFeature('freePriorityFeatureExpiryDate'),
  /** Returns the data for an e-mail service. Sends nothing, because no e-mail service is connected. */
  syncUserToBrevo(call, userId) {
    const user = call.users.get(userId);
    if (!user) throw unknownUser();
    return { request: contactOf(user), response: { status: 200 } };
  },
  bulkSyncToBrevo({ users }, role) {
    // Called only for its check: any other role throws.
    oneOf(['patient', 'doctor'])(role);
    // Only the first role counts, so an account with the roles "admin" and "doctor" isn't in the
    // doctors' export.
    const contacts = users.find(({ roles, emails }) => roles?.[0] === role && emails?.[0]).map(contactOf);
    const lines = contacts.map(({ email, attributes }) => [email, ...Object.values(attributes)]);
    // The header goes through `cell` like the other lines. Without contacts, the file consists of
    // the header alone and the count is 0.
    const data = [['EMAIL', 'PRENUME', 'NUME', 'SMS'], ...lines].map((line) => line.map(cell).join(','));
    return { data: data.join('\r\n'), count: contacts.length };
  },
  commitDoctorTransfer(call, doctorId) {
    const profile = requireDoctorProfile(call, doctorId);
    const approved = awaitedTransfer(profile);
    if (!approved) throw new PlatformError(400, 'Niciun transfer nu așteaptă aprobarea');
    // Replaces the last transfer with its approved copy and keeps the ones before it. With
    // transfers of 300 (approved) and 500 (waiting), the 300 stay and the 500 become committed.
    changeDoctorProfile(call, doctorId, {
      feeTransfers: [
        ...profile.feeTransfers!.slice(0, -1),
        { ...approved, committed: true, committedDate: call.now() },
      ],
    });
  },
  updateAdminProfile(call, profile, _place) {
    const { _id, adminProfile } = requireUser(call);
    const { firstName, lastName, profilePicture } = editedProfile(profile);
    if (!firstName || !lastName) throw new PlatformError(400, 'Numele lipsește');
    // The profile is written as a whole, so the current picture is passed to `storePicture` along
    // with the new one.
    call.users.update(_id, {
      adminProfile: {
        firstName,
        lastName,
        profilePicture: storePicture(call.files, profilePicture, adminProfile?.profilePicture),
      },
    });
  },
} satisfies Handlers<UserAdministrationMethods>);
