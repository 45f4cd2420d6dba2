/** Limits for the settings of a practice page. Prices are in lei. */
export const PRACTICE_USERNAME = /^[a-z0-9.-]+$/;
export const MIN_PRACTICE_USERNAME_LENGTH = 3;
export const MAX_PRACTICE_PRICE = 500;
export const MIN_CONSULTATION_MINUTES = 5;
export const MAX_CONSULTATION_MINUTES = 60;

/** The possible discounts of a practice's codes, as fractions of the price. */
export const PRACTICE_DISCOUNTS = [0.2, 0.4, 0.6, 0.8, 1];
export const MIN_DISCOUNT_CODE_LENGTH = 3;
export const MAX_DISCOUNT_CODE_LENGTH = 16;
