export interface Invoice {
  _id: string;
  number?: number;
  createdAt?: Date;
  transaction?: string;
  /** The question's id. */
  question?: string;
  /** The id of the conversation's first question. */
  base?: string;
  /** The question's position in the conversation. */
  index?: number;
  owner?: string;
  fullName?: string;
  city?: string;
  location?: string;
  /** The question's `type.name`. */
  type?: string;
  /** Lei, including VAT. Negative for a refund. */
  price?: number;
  /** The VAT rate as a fraction. Missing or 0 without VAT. */
  vat?: number;
}
