export interface DoctorsNewsItem {
  _id: string;
  title?: string;
  /** A short line under the title. */
  meta?: string;
  /** HTML. */
  content?: string;
  /** Doctors see only public items. */
  isPublic?: boolean;
  /** The app version at the time of creation. */
  appVersion?: string;
  createdAt?: Date;
}
