import type { PatientAccountMethods } from '../../model/contract/patient-account';
import { PlatformError } from '../../model/ddp/messages';
import type { User } from '../../model/records/user';
import { storePicture } from '../accounts/profile-pictures';
import { RequestContext, Handlers, notAllowed, requireUser } from '../ddp/handlers';
import { line, personName } from '../ddp/shapes';

function requirePatient(call: RequestContext): Required<Pick<User, '_id' | 'patientProfile'>> {
  const { _id, patientProfile } = requireUser(call);
  if (!patientProfile) throw notAllowed();
  return { _id, patientProfile };
}

export const patientAccountMethods = {
  updatePatientProfile(call, { firstName, lastName, phone, profilePicture, sharedOnFacebook }, _place) {
    const { _id, patientProfile } = requirePatient(call);
    const names = { firstName: personName()(firstName ?? ''), lastName: personName()(lastName ?? '') };
    if (!names.firstName || !names.lastName) throw new PlatformError(400, 'Numele lipsește');
    call.users.update(_id, {
      patientProfile: {
        ...patientProfile,
        ...names,
        ...(phone !== undefined && { phone: line()(phone) }),
        profilePicture: storePicture(call.files, profilePicture, patientProfile.profilePicture),
        ...(sharedOnFacebook !== undefined && { sharedOnFacebook: !!sharedOnFacebook }),
      },
    });
  },
  removeCard(call) {
    const { _id, patientProfile } = requirePatient(call);
    call.users.update(_id, { patientProfile: { ...patientProfile, mobilpay: undefined } });
  },
} satisfies Handlers<PatientAccountMethods>;
