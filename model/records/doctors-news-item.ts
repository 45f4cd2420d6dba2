export interface DoctorsNewsItem {
  _id: string;
  title?: string;
  /** A short line under the title. */
  meta?: string;
  /** HTML. */
  content?: string;
  /** Doctors see only public items. */
  isPublic?: boolean;
  appVersion?: string;
  createdAt?: Date;
}
