import { fromBase64, toBase64 } from '@model/ddp/ejson';

export const encodeRecord = (record: unknown): string =>
  toBase64(new TextEncoder().encode(JSON.stringify(record)));

/** Returns undefined if the text can't be decoded. */
export function decodeRecord(text: string | null | undefined): unknown {
  try {
    return text ? JSON.parse(new TextDecoder().decode(fromBase64(text))) : undefined;
  } catch {
    return undefined;
  }
}
