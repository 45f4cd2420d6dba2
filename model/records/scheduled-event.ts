import type { ScheduledEventType } from '../tables/scheduled-events';

export interface ScheduledEvent {
  _id: string;
  /** The event's type and parameters, such as a question's id. */
  properties?: { type?: ScheduledEventType; [value: string]: unknown };
  /** A user id. */
  createdBy?: string;
  /** When the event was created. */
  initializedAt?: Date;
  /** When the event is due. */
  executionDate?: Date;
  /** True if the event has run or was skipped. */
  executed?: boolean;
  /** "missed" events were skipped. "failed" events wait for an administrator. */
  problem?: 'missed' | 'failed';
}
