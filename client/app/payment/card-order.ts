/** A card payment from which the patient came back to its question, as the device remembers it until the result is told. */
export interface CardOrder {
  orderId: string;
  /** When the patient came from the card processor with it. */
  since: number;
}

export const orderKey = (questionId: string): string => `${questionId}-order`;
