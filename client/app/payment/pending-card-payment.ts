/** A card payment whose result hasn't been shown to the patient yet, as stored in the browser. */
export interface PendingCardPayment {
  /** Missing if the payment is known only because the server has refused a second payment. */
  orderId?: string;
  /** When the wait for the result began, in milliseconds. */
  since: number;
}

export const orderKey = (questionId: string): string => `${questionId}-order`;
