/**
 * Brings an IBAN into its compact form, and checks its shape first and its checksum after that.
 */
export const normalizeIban = (text: string): string => text.replace(/\s/g, '').toUpperCase();

export function isIban(text: string): boolean {
  const iban = normalizeIban(text);
  if (!/^[A-Z]{2}\d{2}[A-Z\d]{11,30}$/.test(iban) || (iban.startsWith('RO') && iban.length !== 24)) {
    return false;
  }
  // The first four characters move to the end, and letters become numbers from 10 for A to 35 for
  // Z. The result is too long for an exact ordinary number, hence BigInt.
  const digits = (iban.slice(4) + iban.slice(0, 4)).replace(/[A-Z]/g, (letter) => `${parseInt(letter, 36)}`);
  return BigInt(digits) % 97n === 1n;
}
