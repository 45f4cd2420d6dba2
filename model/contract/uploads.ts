/** An uploaded part of a large file. The response to the upload contains the `ETag`. */
export interface UploadedPart {
  ETag: string;
  /** Starts at 1. */
  PartNumber: number;
}

/** Files are uploaded by HTTP PUT, to the user's "temp/" folder or to the folder of a question. */
export interface UploadMethods {
  getPresignedUrl(key: string, type: string): string;
  createMultipartUpload(bucket: string, key: string): string;
  /** Returns one URL for each part, in order. */
  createPresignedUploadURLs(bucket: string, key: string, uploadId: string, count: number): string[];
  completeMultipartUpload(bucket: string, key: string, uploadId: string, parts: UploadedPart[]): void;
  fileExistsBucket(key: string): boolean;
}
