export interface OutboxMessage {
  channel: 'email' | 'sms' | 'push';
  /** An e-mail address, a phone number or, for push, a user id. */
  to: string;
  subject?: string;
  text: string;
  link?: string;
  linkLabel?: string;
  /** URL where the recipient of an e-mail can change the notification settings. */
  preferences?: string;
  sentAt: Date;
}

/** Stores messages instead of sending them. `GET /outbox` shows the messages, newest first. */
export class Outbox {
  readonly messages: OutboxMessage[] = [];

  constructor(private readonly now: () => Date) {}

  send(message: Omit<OutboxMessage, 'sentAt'>): void {
    this.messages.unshift({ ...message, sentAt: this.now() });
  }

  sendMail(mail: Omit<OutboxMessage, 'sentAt' | 'channel'>): void {
    this.send({ channel: 'email', ...mail });
  }
}
