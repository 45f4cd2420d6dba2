import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

export interface StoredFile {
  type: string;
  bytes: Buffer;
}

/** Uploaded files, by their storage key, and the signed addresses through which clients send them. */
export class FileStorage {
  private readonly files = new Map<string, StoredFile>();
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

  /** An address that takes one kind of file under one key, by HTTP PUT, for an hour. */
  presignedUrl(key: string, type: string): string {
    const expires = String(this.now().getTime() + 3_600_000);
    const query = new URLSearchParams({ type, expires, signature: this.sign(key, type, expires) });
    return `${this.rootUrl}upload/${encodeURI(key)}?${query}`;
  }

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

  private sign(key: string, type: string, expires: string): string {
    return createHmac('sha256', this.secret)
      .update(JSON.stringify([key, type, expires]))
      .digest('base64url');
  }
}
