import type { ConsentKey } from '../records/user';

/** Missing channels are off. */
export type NotificationChannels = Partial<Record<'app' | 'push' | 'email' | 'sms', boolean | null>>;

export interface NotificationMethods {
  assignedQuestionsCount(): number;
  acknowledgeNotifications(): void;
  /** Marks a notification as read. `index` is its position in the user's list. */
  viewNotification(index: number): void;
  currentDoctorCanViewConversation(questionId: string): boolean;
  getVirtualPracticeUsernameByDoctorId(doctorId: string): string | undefined;
  updateMarketingCommunicationOptions(userId: string, options: ConsentKey[]): void;
  /** Only administrators can choose the recipient and the text. Other users notify their support agent. */
  sendPlatformNotification(
    userId: string | null | undefined,
    message: string,
    /** The app path that the notification opens. */
    link: string | null,
    channels: NotificationChannels,
    emailSubject?: string | null,
    linkLabel?: string | null,
    reference?: string | null,
  ): void;
}
