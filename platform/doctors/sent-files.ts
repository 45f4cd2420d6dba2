import type { SentFile } from '../../model/contract/fees';
import { newId } from '../../model/rules/new-id';
import { fileContent } from '../ddp/shapes';
import type { FileStorage } from '../http/file-storage';

const types = ['image/png', 'image/jpeg', 'application/pdf'];

/** Stores a file that was sent as a method's argument, and returns its id. Throws if the file isn't allowed. */
export function storeSentFile(
  files: FileStorage,
  folder: string,
  { type, src }: SentFile,
  largest: number,
): string {
  const start = `data:${type};base64,`;
  const isExpected = types.includes(type) && typeof src === 'string' && src.startsWith(start);
  const bytes = fileContent(largest)(isExpected && src.slice(start.length));
  const fileId = newId();
  files.put(`${folder}/${fileId}`, { type, bytes });
  return fileId;
}
