/** A card payment that is stored in the browser until the patient has seen its result. */
export interface PendingCardPayment {
  orderId: string;
  /** The time when the patient began to wait for the result, in milliseconds. */
  since: number;
}

export const orderKey = (questionId: string): string => `${questionId}-order`;
