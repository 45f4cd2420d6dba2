/*
 * Creates the client's shared collections when the module loads, one for each type of record.
 * Importers get the same instances, so what is written through one import is seen by queries
 * everywhere. The record types are imported as types only, so their modules add no code here.
 */
import type { Chat } from '@model/records/chat';
import type { Connection } from '@model/records/connection';
import type { DiscountCode } from '@model/records/discount-code';
import type { DoctorsNewsItem } from '@model/records/doctors-news-item';
import type { FeatureFlag } from '@model/records/feature-flag';
import type { Invoice } from '@model/records/invoice';
import type { MedicalTest } from '@model/records/medical-test';
import type { Question } from '@model/records/question';
import type { ScheduledEvent } from '@model/records/scheduled-event';
import type { Survey, VideoConsultation, VideoMeetingsSchedule } from '@model/records/server-only';
import type { SettingsRecord } from '@model/records/settings-record';
import type { User } from '@model/records/user';
import { Collection } from './collection';

/**
 * Each collection starts empty and has its own version signal, so a write to `Users` doesn't rerun
 * queries over `Chats`.
 */
export const Users = new Collection<User>('users');
export const Questions = new Collection<Question>('questions');
export const Chats = new Collection<Chat>('chats');
export const Codes = new Collection<DiscountCode>('codes');
export const Connections = new Collection<Connection>('connections');
/**
 * The string can differ from the constant's name, as here, so neither can be derived from the
 * other.
 */
export const DoctorsNews = new Collection<DoctorsNewsItem>('news');
export const FeatureFlags = new Collection<FeatureFlag>('flags');
export const Invoices = new Collection<Invoice>('invoices');
export const MedicalTests = new Collection<MedicalTest>('medical-tests');
export const ScheduledEvents = new Collection<ScheduledEvent>('scheduled_events');
export const Settings = new Collection<SettingsRecord>('settings');
export const Surveys = new Collection<Survey>('surveys');
export const VideoConsultations = new Collection<VideoConsultation>('video_consultations');
export const VideoMeetingsSchedules = new Collection<VideoMeetingsSchedule>('video_meetings_schedules');

/**
 * Holds the same instances, not copies. A new collection must also be added here by hand, since
 * the compiler doesn't notice if it is left out.
 */
export const collections = [
  Users,
  Questions,
  Chats,
  Codes,
  Connections,
  DoctorsNews,
  FeatureFlags,
  Invoices,
  MedicalTests,
  ScheduledEvents,
  Settings,
  Surveys,
  VideoConsultations,
  VideoMeetingsSchedules,
];
