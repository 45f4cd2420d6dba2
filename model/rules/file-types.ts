/**
 * Maps MIME types to file endings and derives from this one table the ending of a download, the
 * type for a file's name and the files allowed in the chat. A type added here therefore affects
 * all three. How a file is displayed depends on the text of its type alone, so an image type
 * missing from the table is still shown as an image.
 */
const endings: Partial<Record<string, string>> = {
  'image/png': 'png',
  'image/jpeg': 'jpeg',
  'image/gif': 'gif',
  'image/webp': 'webp',
  'image/avif': 'avif',
  'image/heic': 'heic',
  'image/heif': 'heif',
  'image/bmp': 'bmp',
  'image/tiff': 'tiff',
  'image/svg+xml': 'svg',
  'image/x-adobe-dng': 'dng',
  'video/mp4': 'mp4',
  'video/quicktime': 'mov',
  'video/x-m4v': 'm4v',
  'video/webm': 'webm',
  'video/ogg': 'ogv',
  'video/mpeg': 'mpg',
  'video/3gpp': '3gp',
  'video/3gpp2': '3g2',
  'video/x-msvideo': 'avi',
  'video/x-matroska': 'mkv',
  'video/x-ms-wmv': 'wmv',
  'application/pdf': 'pdf',
  'application/zip': 'zip',
  'application/x-rar-compressed': 'rar',
  'application/x-7z-compressed': '7z',
  'application/msword': 'doc',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document': 'docx',
  'application/vnd.ms-excel': 'xls',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet': 'xlsx',
  'text/plain': 'txt',
};

export type FileKind = 'image' | 'video' | 'pdf' | 'other';

/** Returns how to display a file. Older records have no MIME type, and usually contain pictures. */
export function fileKind(type: string | undefined): FileKind {
  if (type?.includes('pdf')) return 'pdf';
  // Covers a missing type as well as one without a slash, such as "jpg".
  if (!type?.includes('/')) return 'image';
  const [kind] = type.split('/');
  return kind === 'image' || kind === 'video' ? kind : 'other';
}

/**
 * The type must be in the table and also be an image, a video or a PDF, so "application/zip" is
 * refused although it has an ending.
 */
export const isChatFile = (type: string): boolean => type in endings && fileKind(type) !== 'other';

/** Returns the MIME type for the ending of the file's name, if it is known. */
export function typeByName(name: string): string | undefined {
  // Splitting yields at least one part, so the last one exists. A name without a dot is taken as
  // the ending itself.
  const ending = name.split('.').at(-1)!.toLowerCase();
  return Object.keys(endings).find((type) => endings[type] === ending);
}

/**
 * Appends the ending without looking at the name: "a" with "video/quicktime" becomes "a.mov". An
 * unknown type leaves the name as it is.
 */
export const savedAs = (name: string, type: string | undefined): string => {
  const ending = endings[type ?? ''];
  return ending ? `${name}.${ending}` : name;
};
