/** A card payment from which the patient came back to its question, as the device remembers it until the result is told. */
export interface PendingCardPayment {
  /** Missing where it was begun elsewhere. */
  orderId?: string;
  /** When the patient came from the card processor with it, or heard of it. */
  since: number;
}

export const orderKey = (questionId: string): string => `${questionId}-order`;
