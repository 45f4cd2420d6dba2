/** What would leave the platform, by its way out. */
export interface OutboxMessage {
  channel: 'email' | 'sms' | 'push';
  /** An e-mail address, a phone number or, for push, a user id. */
  to: string;
  /** Mails alone have one. */
  subject?: string;
  text: string;
  /** The address that the message asks to open, if any. */
  link?: string;
  /** What the link of a mail reads. */
  linkLabel?: string;
  /** Where the reader of a mail chooses what to be told, and how. */
  preferences?: string;
  sentAt: Date;
}

/** Nothing is sent: the messages wait here, newest first, to be read at `GET /outbox`. */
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
