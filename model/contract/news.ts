import type { NotificationChannels } from './notifications';

export interface NewsMethods {
  newsCount(): number;
  /** Creates an item that doctors don't see until `setNewsVisibility` makes it public. */
  addNews(title: string, meta: string, content: string): void;
  updateNews(newsId: string, title: string, meta: string, content: string): void;
  setNewsVisibility(newsId: string, isPublic: boolean): void;
  notifyDoctors(doctorIds: readonly string[], message: string, channels: NotificationChannels): void;
  resetUnreadNewsCount(doctorId: string): void;
  updateDoctorLinkedInConsent(doctorId: string, isGiven: boolean): void;
  updateDoctorLinkedInUrl(doctorId: string, url: string): void;
}

export interface NewsPublications {
  /** One page of news, newest first. Pages start at 1. Doctors receive only public items. */
  'doctors-news'(page: number): void;
}
