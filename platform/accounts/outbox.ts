export interface Mail {
  to: string;
  subject: string;
  text: string;
  /** The address the mail asks to open, if any. */
  link?: string;
  sentAt: Date;
}

/** Mails are not sent: they wait here, newest first, to be read at `GET /outbox`. */
export class Outbox {
  readonly mails: Mail[] = [];

  constructor(private readonly now: () => Date) {}

  send(mail: Omit<Mail, 'sentAt'>): void {
    this.mails.unshift({ ...mail, sentAt: this.now() });
  }
}
