export const DEFAULT_PAGE_SIZE = 10;

/** The scroll distance, in pixels, after which the list of doctors loads more specialties. */
export const DOCTORS_SPECIALTIES_SCROLL_THRESHOLD = 50;
export const DOCTORS_LIST_SPECIALTIES_BATCH = 10;
export const COMPACT_DOCTORS_LIST_MOBILE_LIMIT = 6;
export const COMPACT_DOCTORS_LIST_TABLET_LIMIT = 9;
export const DOCTOR_FEEDBACKS_BATCH = 10;

export const SHOW_SEARCH_LIMIT = 5;
export const SHOW_SEARCH_TOTAL_LIMIT = 10;
export const SEARCH_HISTORY_LIMIT_BD = 25;

export const TITLE_MAX_CHARS = 40;
/** Maximum length of a question, without and with extra characters. */
export const SIMPLE_CHAR_COUNT_LIMIT = 750;
export const COMPLEX_CHAR_COUNT_LIMIT = 1750;

/** Patients should open the link to a remote consultation this many minutes early. */
export const REMOTE_CONSULTATION_BUFFER_TIME = 5;
/** The reminder is sent this many minutes before a remote consultation. */
export const REMOTE_CONSULTATION_REMINDER_DELTA = 30;

/** In minutes: the length of a video-meeting slot, and the time from one slot's start to the next. */
export const VIDEO_MEETING_TIME_SLOT_LENGTH = 30;
export const VIDEO_MEETING_TIME_SLOT_DELAY = 30;

/** At night, answers may take longer. The hours are in Romanian time. */
export const NIGHT_TIME_START_HOUR = 1;
export const NIGHT_TIME_END_HOUR = 5;

export const ANONYMOUS_ID_LENGTH = 4;

export const DEFAULT_RESPONSE_TIME_HOURS = 20;
/** For questions to the first available doctor. */
export const DEFAULT_DYNAMIC_RESPONSE_TIME_HOURS = 1;
export const DEFAULT_LAB_TEST_RESPONSE_TIME_HOURS = '3-6 ore';
export const DEFAULT_AUTO_RESPONSE_TIME_HOURS = '3-6 ore';

/** URLs of Facebook profile pictures must contain this API version. */
export const FacebookApiVersion = 'v8.0';

export const NUMBERS_TO_WORDS: Record<number, string> = {
  0: 'zero',
  1: 'one',
  2: 'two',
  3: 'three',
  4: 'four',
  5: 'five',
  6: 'six',
  7: 'seven',
  8: 'eight',
  9: 'nine',
  10: 'ten',
  11: 'eleven',
  12: 'twelve',
  13: 'thirteen',
  14: 'fourteen',
  15: 'fifteen',
  16: 'sixteen',
  17: 'seventeen',
  18: 'eighteen',
  19: 'nineteen',
  20: 'twenty',
  30: 'thirty',
  40: 'forty',
  50: 'fifty',
  60: 'sixty',
  70: 'seventy',
  80: 'eighty',
  90: 'ninety',
};

/** Patterns that must match the whole value. */
export const PhoneRegex = String.raw`^(\+4|)?(07[0-9]{1}[0-9]{1}|02[0-9]{2}|03[0-9]{2}){1}?(\s|\.|\-)?([0-9]{3}(\s|\.|\-|)){2}$`;
export const WebsiteRegex = String.raw`https?:\/\/(www\.)?[-a-zA-Z0-9@:%._\+~#=]{1,256}\.[a-zA-Z0-9()]{1,6}\b([-a-zA-Z0-9()@:%_\+.~#?&//=]*)`;
/** Accepts any URL, not only URLs of LinkedIn. */
export const LinkedinRegex = WebsiteRegex;

export const searchType = { CATEGORY: 'Specialty', DOCTOR: 'Doctor' } as const;

export const settings = {
  REFERRAL_SETTINGS: 'referral-settings',
  SPECIALTIES_MAPPINGS: 'specialties-mappings',
  DYNAMIC_QUESTIONS_CATEGORIES: 'dynamic_questions_categories',
  DYNAMIC_DOCTORS_GROUPS: 'dynamic_doctors_groups',
  FAQ_SETTINGS: 'faq-settings',
} as const;

export const questionFilters = {
  PATIENT: 'myConversations',
  DOCTOR_ANSWERED: 'answeredByMe',
  DOCTOR_ASSIGNED: 'assignedToMe',
} as const;
export type QuestionFilter = (typeof questionFilters)[keyof typeof questionFilters];

export const MetaEventTypes = {
  Standard: {
    PAGE_VIEW: 'PageView',
    SEARCH: 'Search',
    VIEW_CONTENT: 'ViewContent',
    LEAD: 'Lead',
    COMPLETE_REGISTRATION: 'CompleteRegistration',
    ADD_TO_CART: 'AddToCart',
    INITIATE_CHECKOUT: 'InitiateCheckout',
    PURCHASE: 'Purchase',
  },
  Custom: { VISIT_VIRTUAL_PRACTICE: 'VisitVirtualPractice', TESTIMONIAL: 'Testimonial' },
} as const;

// Only the server uses the following constants.
export const DOCTORS_LIST_SCROLL_TRESHOLD = 3000;
export const DOCTORS_LIST_BATCH = 50;
export const DEFAULT_EMAIL_NOTIFICATION_SUBJECT = 'Ai primit o notificare nouă pe Kelvora';
export const DEFAULT_EMAIL_NOTIFICATION_CTA_LABEL = 'Deschide în Kelvora';
