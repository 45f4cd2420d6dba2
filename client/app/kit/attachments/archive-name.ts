/** Invisible characters that change the text direction. They can make "piz.exe" look like "exe.zip". */
const directionMarks = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** Removes direction marks from the name, and adds ".zip" if needed. */
export function archiveName(name = 'arhiva'): string {
  const plain = name.replace(directionMarks, '');
  return /\.(zip|rar|7z)$/i.test(plain) ? plain : `${plain}.zip`;
}
