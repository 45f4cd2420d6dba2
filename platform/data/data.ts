/*
 * Builds the in-memory tables and tells listeners when a record in one of them changes. The tables
 * share one `changed` callback, so a write runs the listeners without saying which table it was;
 * the `version` of each table can tell. `Data` and `Tables` are derived from the returned object,
 * so a new table needs no second declaration.
 */
import type { UserPreview } from '../../model/contract/conversations';
import type { Chat } from '../../model/records/chat';
import type { Connection } from '../../model/records/connection';
import type { DiscountCode } from '../../model/records/discount-code';
import type { DoctorsNewsItem } from '../../model/records/doctors-news-item';
import type { FeatureFlag } from '../../model/records/feature-flag';
import type { Invoice } from '../../model/records/invoice';
import type { MedicalTest } from '../../model/records/medical-test';
import type { Question } from '../../model/records/question';
import type { ScheduledEvent } from '../../model/records/scheduled-event';
import type { DoctorsOrder, VideoMeetingsSchedule } from '../../model/records/server-only';
import type { SettingsRecord } from '../../model/records/settings-record';
import type { User } from '../../model/records/user';
import { Table } from './table';

interface OpenChats {
  /** Support chats that are open on this connection, as `{ chatId: userId }`. */
  openChats?: Partial<Record<string, string>>;
}

export function createData() {
  // In a set, a function that was added twice runs once per change, and one removal is enough.
  const listeners = new Set<() => void>();
  // Runs inside the write, after the record is stored, so a listener already reads the new state.
  const changed = () => listeners.forEach((listener) => listener());
  return {
    users: new Table<User>('users', changed),
    questions: new Table<Question>('questions', changed),
    chats: new Table<Chat>('chats', changed),
    codes: new Table<DiscountCode>('codes', changed),
    connections: new Table<Connection & OpenChats>('connections', changed),
    news: new Table<DoctorsNewsItem>('news', changed),
    flags: new Table<FeatureFlag>('flags', changed),
    doctorsOrders: new Table<DoctorsOrder>('doctors_orders', changed),
    formerDoctors: new Table<UserPreview>('former_doctors', changed),
    invoices: new Table<Invoice>('invoices', changed),
    medicalTests: new Table<MedicalTest>('medical-tests', changed),
    scheduledEvents: new Table<ScheduledEvent>('scheduled_events', changed),
    settings: new Table<SettingsRecord>('settings', changed),
    videoMeetingsSchedules: new Table<VideoMeetingsSchedule>('video_meetings_schedules', changed),
    // Keep the returned function, because calling it is the way to stop the listener.
    onChange(listener: () => void): () => void {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
}

export type Data = ReturnType<typeof createData>;
/**
 * For code that works with records but doesn't subscribe to changes.
 */
export type Tables = Omit<Data, 'onChange'>;
