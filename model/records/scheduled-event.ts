import type { ScheduledEventType } from '../tables/scheduled-events';

/** A job of the server's queue. */
export interface ScheduledEvent {
  _id: string;
  /** The type and the values that it needs, such as a question's id. */
  properties?: { type?: ScheduledEventType; [value: string]: unknown };
  /** A user id. */
  createdBy?: string;
  /** When it was queued. */
  initializedAt?: Date;
  /** When it runs or ran. */
  executionDate?: Date;
  /** It has run, on its date or when somebody had it run earlier. */
  executed?: boolean;
}
