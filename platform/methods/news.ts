import type { NewsMethods } from '../../model/contract/news';
import { PlatformError } from '../../model/ddp/messages';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import { Call, Handlers, isAdmin } from '../ddp/handlers';
import { requireDoctorProfile } from '../doctors/doctor-profile';
import { isLink } from './doctor-signup';

function change(call: Call, doctorId: string, changes: Partial<DoctorProfile>): void {
  const doctorProfile = { ...requireDoctorProfile(call, doctorId), ...changes };
  call.users.update(doctorId, { doctorProfile });
}

export const newsMethods: Handlers<NewsMethods> = {
  newsCount: (call) => call.news.find(({ isPublic }) => isPublic || isAdmin(call)).length,
  resetUnreadNewsCount: (call, doctorId) => change(call, doctorId, { unreadNewsCount: 0 }),
  updateDoctorLinkedInConsent: (call, doctorId, isGiven) =>
    change(call, doctorId, { linkedInConsent: isGiven === true }),
  updateDoctorLinkedInUrl(call, doctorId, url) {
    if (typeof url !== 'string' || !isLink(url)) throw new PlatformError(400, 'The address is not valid');
    const { social } = requireDoctorProfile(call, doctorId);
    change(call, doctorId, { social: { ...social, linkedInUrl: url } });
  },
};
