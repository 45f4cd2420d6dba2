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
  /** It is over: it has run, on its date or when somebody had it run earlier, or it was missed. */
  executed?: boolean;
  /** Missed: when it could run at last, it was of no use any more. Failed: it waits for somebody to look at it. */
  problem?: 'missed' | 'failed';
}
