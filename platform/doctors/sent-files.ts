import type { SentFile } from '../../model/contract/fees';
import { PlatformError } from '../../model/ddp/messages';
import { newId } from '../../model/rules/new-id';
import type { FileStorage } from '../http/file-storage';

export const MEGABYTE = 1024 * 1024;

const types = ['image/png', 'image/jpeg', 'application/pdf'];

/** Stores a file that came within a call, and yields its id. Its bytes are kept as they came. */
export function storeSentFile(
  files: FileStorage,
  folder: string,
  { type, src }: SentFile,
  largest: number,
): string {
  const start = `data:${type};base64,`;
  const isExpected = types.includes(type) && typeof src === 'string' && src.startsWith(start);
  const bytes = Buffer.from(isExpected ? src.slice(start.length) : '', 'base64');
  if (!bytes.length || bytes.length > largest) throw new PlatformError(400, 'Fișierul nu poate fi acceptat');
  const fileId = newId();
  files.put(`${folder}/${fileId}`, { type, bytes });
  return fileId;
}
