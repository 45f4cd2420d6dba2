import type { ConsentKey } from '../records/user';

/** The ways to reach a user; what isn't named is off. */
export type NotificationChannels = Partial<Record<'app' | 'push' | 'email' | 'sms', boolean | null>>;

/** What the main menu and the notifications call, and what notifies people. */
export interface NotificationMethods {
  /** The number of questions that wait for the calling doctor. */
  assignedQuestionsCount(): number;
  /** The caller has seen that there are new notifications. */
  acknowledgeNotifications(): void;
  /** Marks one of the caller's notifications as read, by its place in the list. */
  viewNotification(index: number): void;
  currentDoctorCanViewConversation(questionId: string): boolean;
  getVirtualPracticeUsernameByDoctorId(doctorId: string): string | undefined;
  /** Replaces the whole list of what the user agreed to be told. */
  updateMarketingCommunicationOptions(userId: string, options: ConsentKey[]): void;
  /**
   * Administrators write to everybody. For others the platform tells the agent of their chat how it stands, in its own
   * words. Without a user it does nothing.
   */
  sendPlatformNotification(
    userId: string | null | undefined,
    message: string,
    /** The app path that it opens. */
    link: string | null,
    channels: NotificationChannels,
    emailSubject?: string | null,
    /** What the mail's link reads. */
    linkLabel?: string | null,
    /** Of the question that it is about. */
    reference?: string | null,
  ): void;
}
