/** One live connection of a client. A user is online while one of theirs says so. */
export interface Connection {
  /** The connection's session id. */
  _id: string;
  /** Absent while nobody is signed in. */
  userId?: string;
  online?: boolean;
}
