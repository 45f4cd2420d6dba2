import type { PlatformConnection } from '@app/data/platform-connection';
import { sendFile } from './send-file';

const BUCKET = 'kelvora-media';
const PART_SIZE = 7_864_320;
const ATTEMPTS = 4;

/** Unfinished uploads by key. A retry sends only the parts that have no tag yet. */
const unfinished = new Map<string, { uploadId: string; tags: string[] }>();

export async function multipartUpload(
  connection: PlatformConnection,
  key: string,
  file: Blob,
  { signal, onProgress }: { signal: AbortSignal; onProgress(share: number): void },
): Promise<void> {
  const count = Math.ceil(file.size / PART_SIZE);
  const shares: number[] = Array(count).fill(0);
  const showPartProgress = (at: number, share: number) => {
    shares[at] = share;
    onProgress(shares.reduce((sum, part) => sum + part, 0) / count);
  };
  const { uploadId, tags } = unfinished.get(key) ?? {
    uploadId: await connection.call('createMultipartUpload', BUCKET, key),
    tags: [],
  };
  unfinished.set(key, { uploadId, tags });
  tags.forEach((_, at) => showPartProgress(at, 1));
  // Presigned URLs expire, so each attempt needs new ones.
  const addresses = await connection.call('createPresignedUploadURLs', BUCKET, key, uploadId, count);

  const sendPart = async (address: string, at: number, attempt = 1): Promise<void> => {
    const part = file.slice(at * PART_SIZE, (at + 1) * PART_SIZE);
    const onPartProgress = (share: number) => showPartProgress(at, share);
    try {
      tags[at] ??= await sendFile(address, part, undefined, { signal, onProgress: onPartProgress });
    } catch (error) {
      if (signal.aborted || attempt === ATTEMPTS) throw error;
      return sendPart(address, at, attempt + 1);
    }
  };
  const sent = addresses.map((address, at) => sendPart(address, at));
  // Let the other parts finish after a failure, so that a retry doesn't send them again.
  await Promise.allSettled(sent);
  await Promise.all(sent);
  // If the server can't join the parts, the next attempt must start a new upload.
  unfinished.delete(key);
  const parts = tags.map((ETag, at) => ({ ETag, PartNumber: at + 1 }));
  await connection.call('completeMultipartUpload', BUCKET, key, uploadId, parts);
}
