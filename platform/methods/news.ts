import type { NewsMethods, NewsPublications } from '../../model/contract/news';
import { PlatformError } from '../../model/ddp/messages';
import type { DoctorProfile } from '../../model/records/doctor-profile';
import { newestFirst, pageOf } from '../data/select';
import { Call, Handlers, isAdmin, PublicationHandlers } from '../ddp/handlers';
import { requireDoctorProfile } from '../doctors/doctor-profile';
import { isLink } from './doctor-signup';

function change(call: Call, doctorId: string, changes: Partial<DoctorProfile>): void {
  const doctorProfile = { ...requireDoctorProfile(call, doctorId), ...changes };
  call.users.update(doctorId, { doctorProfile });
}

/** Administrators see what is hidden from doctors too. */
const newsFor = (call: Call) => call.news.find(({ isPublic }) => isPublic || isAdmin(call));

export const newsMethods: Handlers<NewsMethods> = {
  newsCount: (call) => newsFor(call).length,
  resetUnreadNewsCount: (call, doctorId) => change(call, doctorId, { unreadNewsCount: 0 }),
  updateDoctorLinkedInConsent: (call, doctorId, isGiven) =>
    change(call, doctorId, { linkedInConsent: isGiven === true }),
  updateDoctorLinkedInUrl(call, doctorId, url) {
    if (typeof url !== 'string' || !isLink(url)) throw new PlatformError(400, 'The address is not valid');
    const { social } = requireDoctorProfile(call, doctorId);
    change(call, doctorId, { social: { ...social, linkedInUrl: url } });
  },
};

export const newsPublications: PublicationHandlers<NewsPublications> = {
  'doctors-news': (call, page) => ({ news: pageOf(newsFor(call).sort(newestFirst), page) }),
};
