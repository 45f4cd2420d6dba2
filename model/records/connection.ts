/** A client's connection to the server. Users are online if any of their connections is `online`. */
export interface Connection {
  /** The DDP session id. */
  _id: string;
  userId?: string;
  online?: boolean;
}
