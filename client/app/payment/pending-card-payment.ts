/** A card payment whose result hasn't been shown to the patient yet, as stored in the browser. */
export interface PendingCardPayment {
  /** Missing if the payment was started in another tab or on another device. */
  orderId?: string;
  /** When the wait for the result began, in milliseconds. */
  since: number;
}

export const orderKey = (questionId: string): string => `${questionId}-order`;
