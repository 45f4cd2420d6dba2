/*
 * Keeps uploaded files in memory and signs the URLs through which they arrive. A whole file comes
 * in through `receive`. For a file in parts, `beginParts` gives an upload id, `receive` collects
 * the parts under it, and `joinParts` turns them into one file. The tag of an upload, a hash of
 * its bytes, shows whether a repeated file or a listed part is the same. `receive` relies on its
 * caller to check the URL with `isSigned`.
 */
import { createHash, createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { UploadedPart } from '../../model/contract/uploads';
import { PlatformError } from '../../model/ddp/messages';
import { newId } from '../../model/rules/new-id';
import { HOUR } from '../../model/tables/durations';

export interface StoredFile {
  type: string;
  bytes: Buffer;
}

/** Stores files by key, and signs URLs for uploads. */
export class FileStorage {
  private readonly files = new Map<string, StoredFile>();
  private readonly begun = new Map<string, { key: string; parts: Map<number, Buffer> }>();
  /**
   * Every instance has its own secret, so URLs signed before a restart are no longer accepted.
   */
  private readonly secret = randomBytes(32);

  constructor(
    private readonly rootUrl: string,
    private readonly now: () => Date,
  ) {}

  get(key: string): StoredFile | undefined {
    return this.files.get(key);
  }

  put(key: string, file: StoredFile): void {
    this.files.set(key, file);
  }

  remove(key: string): void {
    this.files.delete(key);
  }

  beginParts(key: string): string {
    const uploadId = newId();
    this.begun.set(uploadId, { key, parts: new Map() });
    return uploadId;
  }

  awaitsParts(key: string, uploadId: string): boolean {
    return this.begun.get(uploadId)?.key === key;
  }

  move(from: string, to: string): void {
    const file = this.files.get(from);
    if (!file) throw new PlatformError(404, 'Fișierul nu mai există');
    this.files.delete(from);
    this.files.set(to, file);
  }

  /**
   * Stores an uploaded file, or a part of a file, and returns its tag. Returns undefined if the key already has a
   * different file. An identical file is accepted again, since the client repeats an upload after a lost response.
   */
  receive(key: string, file: StoredFile): string | undefined {
    const tag = tagOf(file.bytes);
    // For `temp/u/scan/abc/2`, the file's key is `temp/u/scan`, the upload id `abc` and the part
    // number 2. A key that only looks like this, without such an upload, is stored as a whole
    // file.
    const [, whole, uploadId = '', number] = /^(.+)\/(\w+)\/(\d+)$/.exec(key) ?? [];
    const begun = this.begun.get(uploadId);
    if (begun && begun.key === whole) {
      begun.parts.set(Number(number), file.bytes);
      return tag;
    }
    const present = this.files.get(key);
    if (present) return tagOf(present.bytes) === tag ? tag : undefined;
    this.put(key, file);
    return tag;
  }

  joinParts(key: string, uploadId: string, tags: UploadedPart[]): void {
    const begun = this.begun.get(uploadId);
    // The order of `tags` decides the order of the joined bytes, whatever order the parts arrived
    // in.
    const parts = tags.map(({ PartNumber }) => begun?.parts.get(PartNumber));
    const areHere = parts.every((part, at) => part && tagOf(part) === tags[at]!.ETag);
    if (begun?.key !== key || !areHere || this.files.has(key))
      throw new PlatformError(400, 'The parts are not complete');
    this.put(key, { type: 'application/octet-stream', bytes: Buffer.concat(parts as Buffer[]) });
    this.begun.delete(uploadId);
  }

  /** Returns a URL that accepts files of this type for this key by HTTP PUT, for an hour. */
  presignedUrl(key: string, type: string): string {
    const expires = String(this.now().getTime() + HOUR);
    const query = new URLSearchParams({ type, expires, signature: this.sign(key, type, expires) });
    return `${this.rootUrl}upload/${encodeURI(key)}?${query}`;
  }

  /**
   * A missing parameter counts as empty, and an empty `expires` becomes 0, which is in the past.
   * The lengths are compared first because `timingSafeEqual` throws on buffers of different
   * lengths.
   */
  isSigned(key: string, query: URLSearchParams): boolean {
    const [type, expires, signature] = ['type', 'expires', 'signature'].map((name) => query.get(name) ?? '');
    const expected = Buffer.from(this.sign(key, type!, expires!));
    const given = Buffer.from(signature!);
    return (
      Number(expires) > this.now().getTime() &&
      given.length === expected.length &&
      timingSafeEqual(given, expected)
    );
  }

  /**
   * JSON keeps the borders between the fields, so `a` with `bc` and `ab` with `c` get different
   * signatures.
   */
  private sign(key: string, type: string, expires: string): string {
    return createHmac('sha256', this.secret)
      .update(JSON.stringify([key, type, expires]))
      .digest('base64url');
  }
}

const tagOf = (bytes: Buffer): string => `"${createHash('md5').update(bytes).digest('hex')}"`;
