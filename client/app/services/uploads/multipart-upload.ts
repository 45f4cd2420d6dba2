import type { PlatformConnection } from '@app/data/platform-connection';
import { sendFile } from './send-file';

const BUCKET = 'kelvora-media';
const PART_SIZE = 7_864_320;
const ATTEMPTS = 4;

export async function multipartUpload(
  connection: PlatformConnection,
  key: string,
  file: Blob,
  { signal, onProgress }: { signal: AbortSignal; onProgress(share: number): void },
): Promise<void> {
  const count = Math.ceil(file.size / PART_SIZE);
  const uploadId = await connection.call('createMultipartUpload', BUCKET, key);
  const addresses = await connection.call('createPresignedUploadURLs', BUCKET, key, uploadId, count);

  const shares = addresses.map(() => 0);
  const sendPart = async (address: string, at: number, attempt = 1): Promise<string> => {
    const onPartProgress = (share: number) => {
      shares[at] = share;
      onProgress(shares.reduce((sum, part) => sum + part, 0) / count);
    };
    const part = file.slice(at * PART_SIZE, (at + 1) * PART_SIZE);
    try {
      return await sendFile(address, part, undefined, { signal, onProgress: onPartProgress });
    } catch (error) {
      if (signal.aborted || attempt === ATTEMPTS) throw error;
      return sendPart(address, at, attempt + 1);
    }
  };
  const tags = await Promise.all(addresses.map((address, at) => sendPart(address, at)));
  const parts = tags.map((ETag, at) => ({ ETag, PartNumber: at + 1 }));
  await connection.call('completeMultipartUpload', BUCKET, key, uploadId, parts);
}
