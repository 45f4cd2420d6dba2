export interface Invoice {
  _id: string;
  /** Within the series "KV". */
  number?: number;
  createdAt?: Date;
  /** The card processor's reference. */
  transaction?: string;
  /** The question's id. */
  question?: string;
  /** The id of the thread's base question. */
  base?: string;
  /** The question's position in its thread. */
  index?: number;
  /** The patient's user id. */
  owner?: string;
  fullName?: string;
  city?: string;
  location?: string;
  /** The sold item. */
  type?: string;
  /** Lei, VAT included; negative for a refund. */
  price?: number;
  /** The VAT rate, a fraction; absent or 0 without VAT. */
  vat?: number;
}
