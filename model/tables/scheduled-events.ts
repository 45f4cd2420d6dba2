/** The values are stored and displayed. */
export const ScheduledEventType = {
  CONVERSATION_EXPIRY_NOTIFICATION: 'Conversation Expiry',
  SURVEY_NOTIFICATION: 'Survey',
  DOCUMENT_EXPIRY_NOTIFICATION: 'Document Expiry',
  FIRST_QUESTION_NOTIFICATION: 'First Question Email',
  NEW_USER_SURVEY_NOTIFICATION: 'New User Survey Notification',
  USER_ANXIETIES_SURVEY_NOTIFICATION: 'User Anxieties Survey Notification',
  DOCTOR_FEEDBACK_SURVEY_NOTIFICATION: 'Doctor Feedback Survey Notification',
  PROMOTERS_REFERRAL_NOTIFICATION: 'Promoters Referral Notification',
  REMOTE_CONSULTATION_NOTIFICATION: 'Remote Consultation Reminder',
  TIME_EXCEEDED_NOTIFICATION: 'Time Exceeded Notification',
  NUDGE_NOTIFICATION: 'Nudge Notification',
  DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT: 'Dynamic Doctors Groups Assignment',
  VIDEO_MEETING_NOTIFICATIONS: 'Video Meeting Notifications',
} as const;
export type ScheduledEventType = (typeof ScheduledEventType)[keyof typeof ScheduledEventType];

/** Days without changes until a conversation expires, counted from the next midnight. */
export const CONVERSATION_EXPIRY_DELAY = 14;
/** The reminder is sent this many days before a document expires. */
export const PRIOR_DOCUMENT_EXPIRY_NOTIFICATION = 7;
/** Documents are marked as expiring this many days before they expire. */
export const DOCUMENT_EXPIRING_IN_MESSAGE = 20;

// Only the server uses the following constants.
export const SurveyTypes = {
  NEW_USER_FEEDBACK: 'new-user-feedback',
  DOCTOR_FEEDBACK: 'doctor-feedback',
  USER_ANXIETIES: 'user-anxieties',
  DOCTOR_IN_APP_FEEDBACK: 'doctor-in-app-feedback',
} as const;
export const SURVEY_VERSIONS = {
  [SurveyTypes.NEW_USER_FEEDBACK]: 6,
  [SurveyTypes.DOCTOR_FEEDBACK]: 1,
  [SurveyTypes.USER_ANXIETIES]: 1,
  [SurveyTypes.DOCTOR_IN_APP_FEEDBACK]: 1,
} as const;
export const CONVERSATION_EXPIRY_NOTIFICATION_DELAY = 12;
export const NEW_USER_SURVEY_NOTIFICATION_DELAY = 2;
export const USER_ANXIETIES_SURVEY_NOTIFICATION_DELAY = 2;
export const DOCTOR_FEEDBACK_SURVEY_NOTIFICATION_DELAY = 90;
export const PROMOTERS_REFERRAL_DELAY = 24;
export const CONVERSATION_EXPIRY_DELAY_TEST = 2;
export const MAX_HISTORICAL_EXECUTED_EVENTS = 2000;
export const CHECK_QUEUE_FRQUENCY_SECONDS = 60;
export const FIRST_QUESTION_DELAY = 5;
export const SCHEDULE_EVENTS_EXECUTE_LIMIT = 50;
export const VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE = 24;
export const LAST_VIDEO_MEETING_NOTIFICATION_HOURS_BEFORE = 1;
