export const QuestionType = { BASE: 'BASE', FOLLOW_UP: 'FOLLOW_UP' } as const;
export type QuestionType = (typeof QuestionType)[keyof typeof QuestionType];

export const QuestionName = {
  FREE: 'Gratuită',
  PROMO: 'Promoțională',
  SIMPLE: 'Simplă',
  COMPLEX: 'Complexă',
  FOLLOWUP: 'Suplimentară',
  VIRTUALPRACTICE: 'pentru doctorul meu',
  CLARIFICATION: 'Clarificare',
  VIDEO_MEETING: 'Consultație Video',
} as const;
export type QuestionName = (typeof QuestionName)[keyof typeof QuestionName];

/** In lei. */
export const QuestionPrices = {
  FREE: 0,
  EXTRA_CHARACTERS: 10,
  EXTRA_PRIORITY: 10,
  /** Per picture. */
  EXTRA_IMAGE: 10,
  EXTRA_VIDEO: 20,
} as const;

export const MAX_ATTACHMENTS = 6;
export const MAX_ATTACHMENT_SIZE_MB = 20;
export const VIDEO_MAX_ATTACHMENT_SIZE_MB = 500;
export const MAX_ATTACHMENT_SIZE_GB = 2;

export const ANSWER_RECOMMENDED_MIN_CHARS = 150;
/** The limit for the whole answer, including text that the doctor adds later. */
export const ANSWER_MAX_CHARS = 20_000;

// Only the server uses the following constants.
export const QuestionCurrency = 'RON';
/** In lei. */
export const QuestionDoctorFee = { FREE: 2.5, STANDARD: 10 } as const;
/** In hours. */
export const QuestionResponseTime = { FREE: 72, STANDARD: 24 } as const;
