/*
 * Lets administrators write, publish and announce news, while other callers see only the published
 * items. The method that counts news and the publication that pages it share one filter, so the
 * total fits the list the same caller can page through. A new item starts hidden; making it public
 * raises the unread count in the doctors' profiles, and a separate method sets that count back to
 * zero. The remaining methods keep a doctor's LinkedIn consent and address in the same profile.
 */
import type { NewsMethods, NewsPublications } from '../../model/contract/news';
import { PlatformError } from '../../model/ddp/messages';
import { sortedBy, newestFirst } from '../../model/rules/sort-order';
import { pageOf } from '../data/select';
import { RequestContext, Handlers, isAdmin, PublicationHandlers, requireRole } from '../ddp/handlers';
import { html, isLink, list, text } from '../ddp/shapes';
import { changeDoctorProfile, requireDoctorProfile } from '../doctors/doctor-profile';
import { notifyUser } from '../notifications/notify';
import { notificationChannels } from './notifications';

const newsFor = (call: RequestContext) => call.news.find(({ isPublic }) => isPublic || isAdmin(call));

const missing = () => new PlatformError(404, 'Noutatea nu mai există');
/**
 * Adding and updating both pass their fields through here, so neither can store a text that
 * skipped these shapes.
 */
const textsOf = (title: string, meta: string, content: string) => ({
  title: text()(title),
  meta: text()(meta),
  content: html(content),
});

export const newsMethods = {
  newsCount: (call) => newsFor(call).length,
  addNews(call, title, meta, content) {
    const { userEnv } = requireRole(call, 'admin');
    const appVersion = userEnv?.appVersion;
    call.news.insert({
      ...textsOf(title, meta, content),
      isPublic: false,
      appVersion,
      createdAt: call.now(),
    });
  },
  updateNews(call, newsId, title, meta, content) {
    requireRole(call, 'admin');
    if (!call.news.update(newsId, textsOf(title, meta, content))) throw missing();
  },
  setNewsVisibility(call, newsId, isPublic) {
    requireRole(call, 'admin');
    const item = call.news.get(newsId);
    if (!item) throw missing();
    // Stops if nothing would change, because publishing an item twice would otherwise count it
    // twice for each doctor. An item without isPublic counts as hidden.
    if (!!item.isPublic === isPublic) return;
    call.news.update(newsId, { isPublic: isPublic === true });
    // Only publishing touches the counts. A doctor who has no count yet goes from 0 to 1.
    for (const { _id, doctorProfile } of isPublic ? call.users.find((user) => user.doctorProfile) : []) {
      changeDoctorProfile(call, _id, { unreadNewsCount: (doctorProfile!.unreadNewsCount ?? 0) + 1 });
    }
  },
  notifyDoctors(call, doctorIds, message, channels) {
    requireRole(call, 'admin');
    const notification = { text: text()(message), link: 'profile/news' };
    // The Set drops repeated ids, so ['a', 'b', 'a'] leads to two notifications, not three.
    for (const doctorId of new Set(list(text())(doctorIds))) {
      notifyUser(call, doctorId, notification, notificationChannels(channels));
    }
  },
  resetUnreadNewsCount: (call, doctorId) => changeDoctorProfile(call, doctorId, { unreadNewsCount: 0 }),
  updateDoctorLinkedInConsent: (call, doctorId, isGiven) =>
    changeDoctorProfile(call, doctorId, { linkedInConsent: isGiven === true }),
  updateDoctorLinkedInUrl(call, doctorId, url) {
    if (typeof url !== 'string' || !isLink(url)) throw new PlatformError(400, 'The address is not valid');
    const { social } = requireDoctorProfile(call, doctorId);
    // The stored links are spread first, so the doctor's other addresses are kept and only this
    // one is replaced.
    changeDoctorProfile(call, doctorId, { social: { ...social, linkedInUrl: url } });
  },
} satisfies Handlers<NewsMethods>;

export const newsPublications = {
  'doctors-news': (call, page) => ({ news: pageOf(sortedBy(newsFor(call), newestFirst), page) }),
} satisfies PublicationHandlers<NewsPublications>;
