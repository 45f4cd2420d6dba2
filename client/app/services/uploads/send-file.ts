import { UPLOAD_STALL_TIMEOUT_MS } from '@app/data/reconnecting-socket';

/** How often bytes set out on a line that stands still. */
const ATTEMPTS = 4;

/** What is on its way begins anew by these. It shares a line: where one file moves, the others wait for their turn. */
const underWay = new Set<() => void>();
let clock: ReturnType<typeof setTimeout>;

function expectMovement(): void {
  clearTimeout(clock);
  clock = setTimeout(() => [...underWay].forEach((beginAnew) => beginAnew()), UPLOAD_STALL_TIMEOUT_MS);
}

/**
 * Sends bytes to a presigned address of the file storage by HTTP PUT; resolves with the answer's "ETag". Progress is
 * told from 0 to 1. A line can die without a word: where nothing moves any more, the bytes go up again.
 */
export function sendFile(
  address: string,
  bytes: Blob,
  type: string | undefined,
  { signal, onProgress }: { signal?: AbortSignal; onProgress?(share: number): void } = {},
  attempt = 1,
): Promise<string> {
  return new Promise((resolve, reject) => {
    // It was taken back before it could leave.
    signal?.throwIfAborted();
    // Unlike `fetch`, it tells how far an upload is.
    const request = new XMLHttpRequest();
    request.open('PUT', address);
    if (type) request.setRequestHeader('content-type', type);
    const beginAnew = () => {
      if (attempt < ATTEMPTS) resolve(sendFile(address, bytes, type, { signal, onProgress }, attempt + 1));
      request.abort();
    };
    request.upload.onprogress = ({ loaded, total }) => {
      expectMovement();
      onProgress?.(total ? loaded / total : 0);
    };
    request.onload = () =>
      request.status >= 200 && request.status < 300
        ? resolve(request.getResponseHeader('etag') ?? '')
        : reject(new Error(`The file storage answered ${request.status}`));
    request.onerror = request.onabort = () => reject(new Error('The file was not sent'));
    request.onloadend = () => underWay.delete(beginAnew);
    signal?.addEventListener('abort', () => request.abort());
    underWay.add(beginAnew);
    expectMovement();
    // Without a type of its own the browser would add the blob's.
    request.send(type ? bytes : new Blob([bytes]));
  });
}
