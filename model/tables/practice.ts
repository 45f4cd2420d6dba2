/** What the parts of a practice's address and of its tariff may be. Prices are in lei, lengths in minutes. */
export const PRACTICE_USERNAME = /^[a-z0-9.-]+$/;
export const SHORTEST_PRACTICE_USERNAME = 3;
export const HIGHEST_PRACTICE_PRICE = 500;
export const SHORTEST_CONSULTATION = 5;
export const LONGEST_CONSULTATION = 60;

/** The fractions of the price that a discount code may take off. */
export const PRACTICE_DISCOUNTS = [0.2, 0.4, 0.6, 0.8, 1];
export const SHORTEST_DISCOUNT_CODE = 3;
export const LONGEST_DISCOUNT_CODE = 16;
