/** The question kind that a discount code applies to. */
export const QuestionType = { BASE: 'BASE', FOLLOW_UP: 'FOLLOW_UP' } as const;
export type QuestionType = (typeof QuestionType)[keyof typeof QuestionType];

/** The names under which questions store their kind. */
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

/** What a question's extras cost, lei. */
export const QuestionPrices = {
  FREE: 0,
  EXTRA_CHARACTERS: 10,
  EXTRA_PRIORITY: 10,
  /** Each picture. */
  EXTRA_IMAGE: 10,
  EXTRA_VIDEO: 20,
} as const;

/** Of a question, an answer or one interpretation entry. */
export const MAX_ATTACHMENTS = 6;
export const MAX_ATTACHMENT_SIZE_MB = 20;
export const VIDEO_MAX_ATTACHMENT_SIZE_MB = 500;
/** Of an imaging archive. */
export const MAX_ATTACHMENT_SIZE_GB = 2;

/** A shorter answer asks the doctor to confirm. */
export const ANSWER_RECOMMENDED_MIN_CHARS = 150;
/** Characters of an answer, with all that is added to it later. */
export const ANSWER_MAX_CHARS = 20_000;

// Read by the server only.
export const QuestionCurrency = 'RON';
/** Lei. */
export const QuestionDoctorFee = { FREE: 2.5, STANDARD: 10 } as const;
/** Hours. */
export const QuestionResponseTime = { FREE: 72, STANDARD: 24 } as const;
