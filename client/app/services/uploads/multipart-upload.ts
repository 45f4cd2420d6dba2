import { isRefused } from '@app/data/connection-errors';
import type { PlatformConnection } from '@app/data/platform-connection';
import { sendFile } from './send-file';

const BUCKET = 'kelvora-media';
const PART_SIZE = 7_864_320;
const ATTEMPTS = 4;

/** Unfinished uploads by key, with the tags of the parts that have been sent or are being sent. */
const unfinished = new Map<string, { uploadId: string; tags: Promise<string>[]; shares: number[] }>();

/**
 * Uploads a large file in parts. Rejects as soon as a part has failed. A retry sends only failed parts, and waits for those
 * that are still being sent.
 */
export async function multipartUpload(
  connection: PlatformConnection,
  key: string,
  file: Blob,
  { signal, onProgress }: { signal: AbortSignal; onProgress(share: number): void },
): Promise<void> {
  // After a lost response, the server may have joined the parts later than expected.
  if (unfinished.has(key) && (await connection.call('fileExistsBucket', key).catch(() => false))) return;
  const count = Math.ceil(file.size / PART_SIZE);
  const upload = unfinished.get(key) ?? {
    uploadId: await connection.call('createMultipartUpload', BUCKET, key),
    tags: [],
    shares: Array(count).fill(0),
  };
  unfinished.set(key, upload);
  const { uploadId, tags, shares } = upload;
  const showProgress = () => onProgress(shares.reduce((sum, part) => sum + part, 0) / count);
  showProgress();
  // Presigned URLs expire, so each attempt needs new ones.
  const addresses = await connection.call('createPresignedUploadURLs', BUCKET, key, uploadId, count);

  const sendPart = async (address: string, at: number, attempt = 1): Promise<string> => {
    const part = file.slice(at * PART_SIZE, (at + 1) * PART_SIZE);
    const onPartProgress = (share: number) => {
      shares[at] = share;
      showProgress();
    };
    try {
      return await sendFile(address, part, undefined, { signal, onProgress: onPartProgress });
    } catch (error) {
      if (!signal.aborted && attempt < ATTEMPTS) return sendPart(address, at, attempt + 1);
      delete tags[at];
      shares[at] = 0;
      throw error;
    }
  };
  const sent = await Promise.all(addresses.map((address, at) => (tags[at] ??= sendPart(address, at))));
  const parts = sent.map((ETag, at) => ({ ETag, PartNumber: at + 1 }));
  try {
    await connection.call('completeMultipartUpload', BUCKET, key, uploadId, parts);
    unfinished.delete(key);
  } catch (error) {
    // If the server can't join the parts, the next attempt must start a new upload.
    if (isRefused(error)) unfinished.delete(key);
    throw error;
  }
}
