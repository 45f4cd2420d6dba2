import type { ScheduledEventType } from '../tables/scheduled-events';

export interface ScheduledEvent {
  _id: string;
  properties?: { type?: ScheduledEventType; [value: string]: unknown };
  createdBy?: string;
  initializedAt?: Date;
  executionDate?: Date;
  /** True if the event has run or was skipped. */
  executed?: boolean;
  /** "missed" events were skipped. "failed" events wait for an administrator. */
  problem?: 'missed' | 'failed';
}
