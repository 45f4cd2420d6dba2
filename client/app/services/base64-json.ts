import { fromBase64, toBase64 } from '@model/ddp/ejson';

export const encodeRecord = (record: unknown): string =>
  toBase64(new TextEncoder().encode(JSON.stringify(record)));

/** Returns undefined for a missing or damaged text. */
export function decodeRecord(text: string | null | undefined): unknown {
  try {
    return text ? JSON.parse(new TextDecoder().decode(fromBase64(text))) : undefined;
  } catch {
    return undefined;
  }
}
