/**
 * Sends bytes to a presigned address of the file storage by HTTP PUT; resolves with the answer's "ETag". Progress is
 * told from 0 to 1.
 */
export function sendFile(
  address: string,
  bytes: Blob,
  type: string | undefined,
  { signal, onProgress }: { signal?: AbortSignal; onProgress?(share: number): void } = {},
): Promise<string> {
  return new Promise((resolve, reject) => {
    // Unlike `fetch`, it tells how far an upload is.
    const request = new XMLHttpRequest();
    request.open('PUT', address);
    if (type) request.setRequestHeader('content-type', type);
    request.upload.onprogress = ({ loaded, total }) => onProgress?.(total ? loaded / total : 0);
    request.onload = () =>
      request.status >= 200 && request.status < 300
        ? resolve(request.getResponseHeader('etag') ?? '')
        : reject(new Error(`The file storage answered ${request.status}`));
    request.onerror = request.onabort = () => reject(new Error('The file was not sent'));
    signal?.addEventListener('abort', () => request.abort());
    // Without a type of its own the browser would add the blob's.
    request.send(type ? bytes : new Blob([bytes]));
  });
}
