import { fromBase64, toBase64 } from '@model/ddp/ejson';

/** A record as the Base64 text of its JSON, which may hold any letter: what is kept on the device has this form. */
export const encodeRecord = (record: unknown): string =>
  toBase64(new TextEncoder().encode(JSON.stringify(record)));

/** Undefined when the text holds no such record. */
export function decodeRecord(text: string | null | undefined): unknown {
  try {
    return text ? JSON.parse(new TextDecoder().decode(fromBase64(text))) : undefined;
  } catch {
    return undefined;
  }
}
