/**
 * Makes random ids from an alphabet without look-alikes such as 0 and O or 1 and l.
 */
const letters = '23456789ABCDEFGHJKLMNPQRSTWXYZabcdefghijkmnopqrstuvwxyz';

export const newId = (length = 17): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => letters[byte % letters.length]).join(
    '',
  );
