import type { EditedPatientProfile, PatientAccountMethods } from '../../model/contract/patient-account';
import { PlatformError } from '../../model/ddp/messages';
import type { User } from '../../model/records/user';
import { storePicture } from '../accounts/profile-pictures';
import { RequestContext, Handlers, notAllowed, requireUser } from '../ddp/handlers';
import { bool, line, optional, personName, record, Shape } from '../ddp/shapes';

function requirePatient(call: RequestContext): Required<Pick<User, '_id' | 'patientProfile'>> {
  const { _id, patientProfile } = requireUser(call);
  if (!patientProfile) throw notAllowed();
  return { _id, patientProfile };
}

const editedProfile = record({
  firstName: optional(personName()),
  lastName: optional(personName()),
  phone: optional(line()),
  profilePicture: (picture) => picture,
  sharedOnFacebook: optional(bool),
} satisfies Record<keyof EditedPatientProfile, Shape<unknown>>);

export const patientAccountMethods = {
  updatePatientProfile(call, profile, _place) {
    const { _id, patientProfile } = requirePatient(call);
    const { firstName, lastName, phone, profilePicture, sharedOnFacebook } = editedProfile(profile);
    if (!firstName || !lastName) throw new PlatformError(400, 'Numele lipsește');
    call.users.update(_id, {
      patientProfile: {
        ...patientProfile,
        firstName,
        lastName,
        ...(phone !== undefined && { phone }),
        profilePicture: storePicture(call.files, profilePicture, patientProfile.profilePicture),
        ...(sharedOnFacebook !== undefined && { sharedOnFacebook }),
      },
    });
  },
  removeCard(call) {
    const { _id, patientProfile } = requirePatient(call);
    call.users.update(_id, { patientProfile: { ...patientProfile, mobilpay: undefined } });
  },
} satisfies Handlers<PatientAccountMethods>;
