import type { NotificationChannels } from './notifications';

/** What the doctors' news call; the items come by the publication "doctors-news". */
export interface NewsMethods {
  /** How many items the caller's pages run through. */
  newsCount(): number;
  /** Administrators write them. A new one is hidden until it is shown. */
  addNews(title: string, meta: string, content: string): void;
  updateNews(newsId: string, title: string, meta: string, content: string): void;
  setNewsVisibility(newsId: string, isPublic: boolean): void;
  notifyDoctors(doctorIds: readonly string[], message: string, channels: NotificationChannels): void;
  /** The doctor has opened the news. */
  resetUnreadNewsCount(doctorId: string): void;
  /** May the platform look up the doctor's LinkedIn profile? */
  updateDoctorLinkedInConsent(doctorId: string, isGiven: boolean): void;
  updateDoctorLinkedInUrl(doctorId: string, url: string): void;
}

export interface NewsPublications {
  /** A page, from 1, the newest first. Doctors get it without the hidden items. */
  'doctors-news'(page: number): void;
}
