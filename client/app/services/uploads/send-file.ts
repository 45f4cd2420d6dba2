import { UPLOAD_STALL_TIMEOUT_MS } from '@app/data/reconnecting-socket';

const ATTEMPTS = 4;

const restarts = new Set<() => void>();
let stallTimer: ReturnType<typeof setTimeout>;

function restartStallTimer(): void {
  clearTimeout(stallTimer);
  stallTimer = setTimeout(() => [...restarts].forEach((restart) => restart()), UPLOAD_STALL_TIMEOUT_MS);
}

/**
 * Uploads bytes to a presigned URL, and resolves with the response's "ETag". `onProgress` gets values from
 * 0 to 1.
 */
export function sendFile(
  address: string,
  bytes: Blob,
  type: string | undefined,
  { signal, onProgress }: { signal?: AbortSignal; onProgress?(share: number): void } = {},
  attempt = 1,
): Promise<string> {
  return new Promise((resolve, reject) => {
    signal?.throwIfAborted();
    if (!address) throw new Error('The server returned no URL for the upload');
    // `fetch` can't report the progress of an upload.
    const request = new XMLHttpRequest();
    request.open('PUT', address);
    if (type) request.setRequestHeader('content-type', type);
    const restart = () => {
      if (attempt < ATTEMPTS) resolve(sendFile(address, bytes, type, { signal, onProgress }, attempt + 1));
      request.abort();
    };
    request.upload.onprogress = ({ loaded, total }) => {
      restartStallTimer();
      onProgress?.(total ? loaded / total : 0);
    };
    request.onload = () =>
      request.status >= 200 && request.status < 300
        ? resolve(request.getResponseHeader('etag') ?? '')
        : reject(new Error(`The file storage answered ${request.status}`));
    request.onerror = request.onabort = () => reject(new Error('The file was not sent'));
    request.onloadend = () => restarts.delete(restart);
    signal?.addEventListener('abort', () => request.abort());
    restarts.add(restart);
    restartStallTimer();
    // Without a `type`, copy the bytes: the browser would send the type of the original blob.
    request.send(type ? bytes : new Blob([bytes]));
  });
}
