/*
 * Accepts a profile picture from a client, checks its type, content and size, and puts it into the
 * file storage under a new id. The returned path is what a record keeps as its reference.
 */
import { PlatformError } from '../../model/ddp/messages';
import type { PictureReference } from '../../model/records/picture';
import { newId } from '../../model/rules/new-id';
import type { FileStorage } from '../http/file-storage';

const MAX_PICTURE_BYTES = 1024 * 1024;

/**
 * Twelve bytes are enough for these patterns: WebP has its second mark in bytes 9 to 12.
 */
const firstBytes: Record<string, RegExp> = {
  'image/png': /^\x89PNG\r\n\x1a\n/,
  'image/jpeg': /^\xff\xd8\xff/,
  'image/webp': /^RIFF[^]{4}WEBP/,
};

/** Stores a new picture, sent as a `data:` URL, and returns its path. Returns null if no picture was sent. */
export function storePicture(
  files: FileStorage,
  sent: unknown,
  current?: PictureReference | null,
): PictureReference | null {
  if (!sent) return null;
  // A client may send back the path of the picture it already has, which then stays as it is.
  if (sent === current) return current;
  const [, type, content] = /^data:(image\/\w+);base64,(.+)$/.exec(String(sent)) ?? [];
  const bytes = Buffer.from(content ?? '', 'base64');
  // `latin1` turns each byte into one character, so the patterns can match raw bytes. Input that
  // isn't a `data:` URL leaves `type` undefined, finds no pattern and is refused like an unlisted
  // type.
  if (!firstBytes[type!]?.test(bytes.toString('latin1', 0, 12)) || bytes.length > MAX_PICTURE_BYTES) {
    throw new PlatformError(400, 'Imaginea nu este validă');
  }
  const name = newId();
  files.put(`pictures/${name}`, { type: type!, bytes });
  return `/profile-picture/${name}`;
}
