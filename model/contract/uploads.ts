/** One part of a large file, as the file storage confirmed it. */
export interface UploadedPart {
  ETag: string;
  /** From 1, in the order of the file's bytes. */
  PartNumber: number;
}

/**
 * Files go to the caller's own "temp/" folder, or to that of a question which the caller has asked or answers. The
 * bytes travel by HTTP PUT to addresses that the platform signs.
 */
export interface UploadMethods {
  /** The address that takes one file of this type. */
  getPresignedUrl(key: string, type: string): string;
  /** Begins a file that comes in parts; yields the upload's id. */
  createMultipartUpload(bucket: string, key: string): string;
  /** The addresses of the parts, in their order. */
  createPresignedUploadURLs(bucket: string, key: string, uploadId: string, count: number): string[];
  /** Joins the parts: from then on the file is there. */
  completeMultipartUpload(bucket: string, key: string, uploadId: string, parts: UploadedPart[]): void;
  fileExistsBucket(key: string): boolean;
}
