export interface DoctorsNewsItem {
  _id: string;
  title?: string;
  /** A short line under the title. */
  meta?: string;
  /** HTML. */
  content?: string;
  /** Doctors see public items only. */
  isPublic?: boolean;
  /** The app's version when it was published. */
  appVersion?: string;
  createdAt?: Date;
}
