import type { ConsentKey } from '../records/user';

/** Missing channels are off. */
export type NotificationChannels = Partial<Record<'app' | 'push' | 'email' | 'sms', boolean | null>>;

export interface NotificationMethods {
  assignedQuestionsCount(): number;
  /** Resets the caller's number of new notifications. */
  acknowledgeNotifications(): void;
  /** Marks a notification as read. `index` is its position in the caller's list. */
  viewNotification(index: number): void;
  currentDoctorCanViewConversation(questionId: string): boolean;
  getVirtualPracticeUsernameByDoctorId(doctorId: string): string | undefined;
  updateMarketingCommunicationOptions(userId: string, options: ConsentKey[]): void;
  /**
   * Only administrators can choose the recipient and the text. Other callers notify the agent of their support chat.
   */
  sendPlatformNotification(
    userId: string | null | undefined,
    message: string,
    /** The app path that the notification opens. */
    link: string | null,
    channels: NotificationChannels,
    emailSubject?: string | null,
    linkLabel?: string | null,
    /** The id of the question that the notification is about. */
    reference?: string | null,
  ): void;
}
