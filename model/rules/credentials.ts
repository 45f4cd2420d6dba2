/** Characters. */
export const SHORTEST_PASSWORD = 6;

/** Has the form of an e-mail address; whether it exists, only a mail can tell. */
export const isEmailAddress = (text: string): boolean => /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text);
