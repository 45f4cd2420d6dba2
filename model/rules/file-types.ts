/** The kinds of pictures and videos that people's devices make, with the endings that the devices know. */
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

/** How a file is shown. Older records name no MIME type, or an ending in its place, and hold pictures. */
export function fileKind(type: string | undefined): FileKind {
  if (type?.includes('pdf')) return 'pdf';
  if (!type?.includes('/')) return 'image';
  const [kind] = type.split('/');
  return kind === 'image' || kind === 'video' ? kind : 'other';
}

/** What a chat carries: pictures and videos of all kinds that there are, and PDF documents. */
export const isChatFile = (type: string): boolean => type in endings && fileKind(type) !== 'other';

/** People know files by their endings. One of a kind that isn't known here has it in its name. */
export const endingOf = ({ type, name }: { type: string; name: string }): string | undefined =>
  endings[type] ?? /\.([^.]+)$/.exec(name)?.[1];

/** How files begin, in Latin-1 letters. The first one that fits counts. */
const beginnings: [RegExp, string][] = [
  [/^\x89PNG/, 'image/png'],
  [/^\xff\xd8\xff/, 'image/jpeg'],
  [/^GIF8/, 'image/gif'],
  [/^RIFF.{4}WEBP/s, 'image/webp'],
  [/^RIFF.{4}AVI /s, 'video/x-msvideo'],
  [/^.{4}ftyp(hei|hev|mif1|msf1)/s, 'image/heic'],
  [/^.{4}ftypavif/s, 'image/avif'],
  [/^.{4}(ftypqt|moov|mdat|wide)/s, 'video/quicktime'],
  [/^.{4}ftypM4V/s, 'video/x-m4v'],
  [/^.{4}ftypM4A/s, 'audio/mp4'],
  [/^.{4}ftyp3g2/s, 'video/3gpp2'],
  [/^.{4}ftyp3g/s, 'video/3gpp'],
  [/^.{4}ftyp/s, 'video/mp4'],
  [/^.E\xdf\xa3.*webm/s, 'video/webm'],
  [/^.E\xdf\xa3/s, 'video/x-matroska'],
  [/^Rar!/, 'application/x-rar-compressed'],
  [/^7z\xbc\xaf/, 'application/x-7z-compressed'],
  [/^PK[^ -~]{2}/, 'application/zip'],
  [/%PDF-/, 'application/pdf'],
];
/** How much of a file tells what it is, in bytes. */
export const BEGINNING = 1024;

/**
 * What a file is: its first bytes say so. Devices misname types, or know none; they are believed where the bytes tell
 * nothing, and then the name is.
 */
export function typeOfFile({ type, name }: { type: string; name: string }, beginning: Uint8Array): string {
  const ending = /\.([^.]+)$/.exec(name)?.[1]!.toLowerCase();
  const isNamed = type && type !== 'application/octet-stream';
  const told = isNamed ? type : (Object.keys(endings).find((known) => endings[known] === ending) ?? type);
  const letters = String.fromCharCode(...beginning);
  const found = beginnings.find(([start]) => start.test(letters))?.[1];
  // Office documents are archives too.
  const isKindOfArchive = found === 'application/zip' && /zip|openxml/.test(told);
  return isKindOfArchive ? told : (found ?? told);
}

/** The name under which a file is saved. */
export const savedAs = (name: string, type: string | undefined): string => {
  const ending = endings[type ?? ''];
  return ending ? `${name}.${ending}` : name;
};
