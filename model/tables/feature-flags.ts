/**
 * The feature switches. A switch's state is the `FeatureFlag` record with the same label; `active` here is
 * only its state at creation.
 */
export const FlagTypes = {
  PAYMENT: { name: 'Payments', label: 'payments', active: false },
  CLARIFICATIONS: { name: 'Clarifications', label: 'clarifications', active: false },
  VIDEO_CONSULTATIONS: { name: 'Video Consultations', label: 'video consultations', active: false },
  REFERRALS: { name: 'Referrals', label: 'referrals', active: false },
  AMBASSADOR_REFERRALS: { name: 'Ambassador Referrals', label: 'ambassador referrals', active: false },
  DOCTOR_REFERRALS: { name: 'Doctor Referrals', label: 'doctor referrals', active: false },
  SCHEDULED_EVENTS: { name: 'Scheduled Events', label: 'scheduled events', active: true },
  DOCTORS_STATS: { name: 'Doctors Stats', label: 'doctors stats', active: false },
  DOCTORS_DOCUMENTS: { name: 'Doctors Documents', label: 'doctors documents', active: false },
  DUPLICATE_QUESTIONS: { name: 'Duplicate Questions', label: 'duplicate questions', active: false },
  MEDICAL_TESTS: { name: 'Medical Tests', label: 'medical tests', active: false },
  PATIENT_REPORT_PROBLEM: { name: 'Patient Report Problem', label: 'patient report problem', active: false },
  EXCEED_ANSWER_TIME: { name: 'Exceed Answer Time', label: 'exceed answer time', active: false },
  MAINTENANCE: { name: 'Maintenance', label: 'maintenance', active: false },
  NUDGE: { name: 'Nudge', label: 'nudge', active: false },
  VIDEO_FILES: { name: 'Video Files', label: 'video files', active: false },
  DOCTOR_APP_REVIEW: { name: 'Doctor App Review', label: 'doctor app review', active: false },
  SHOW_TYPES_MENU: { name: 'Show Types Menu', label: 'show types menu', active: true },
  VIDEO_MEETINGS: { name: 'Video Meetings', label: 'video meetings', active: false },
  SUPPORT_CHAT: { name: 'Support Chat', label: 'support chat', active: false },
} as const;
/**
 * A whole entry of the table, not its key or label: `FlagTypes.PAYMENT` fits, the string
 * 'payments' doesn't. Because of `as const`, `FlagType['label']` is the union of the exact labels,
 * and a new entry joins it by itself. The label is what links a switch to its record, so changing
 * one makes the switch look for another record, while changing `active` has no effect on a record
 * that already exists. Not every switch has a publication below; `PAYMENT` and `NUDGE`, for
 * example, have none.
 */
export type FlagType = (typeof FlagTypes)[keyof typeof FlagTypes];

/** The publications that each bring the record of one switch. */
export const flagPublications = {
  maintenanceFlag: FlagTypes.MAINTENANCE,
  supportChatFlag: FlagTypes.SUPPORT_CHAT,
  videoMeetingsFlag: FlagTypes.VIDEO_MEETINGS,
  videoConsultFlag: FlagTypes.VIDEO_CONSULTATIONS,
  doctorsStatsFlag: FlagTypes.DOCTORS_STATS,
  showTypesMenuFlag: FlagTypes.SHOW_TYPES_MENU,
  scheduledEventsFlag: FlagTypes.SCHEDULED_EVENTS,
  clarificationsFlag: FlagTypes.CLARIFICATIONS,
  duplicateQuestionsFlag: FlagTypes.DUPLICATE_QUESTIONS,
  patientReportProblemFlag: FlagTypes.PATIENT_REPORT_PROBLEM,
  doctorAppReviewFlag: FlagTypes.DOCTOR_APP_REVIEW,
  ambassadorReferralsFlag: FlagTypes.AMBASSADOR_REFERRALS,
  doctorReferralsFlag: FlagTypes.DOCTOR_REFERRALS,
  doctorsDocumentsFlag: FlagTypes.DOCTORS_DOCUMENTS,
} as const;
