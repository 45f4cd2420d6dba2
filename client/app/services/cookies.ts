/**
 * Returns the raw value, without URL decoding. The `=` prevents matches with longer names.
 */
export const readCookie = (name: string): string | undefined =>
  document.cookie
    .split('; ')
    .find((cookie) => cookie.startsWith(`${name}=`))
    ?.slice(name.length + 1);
