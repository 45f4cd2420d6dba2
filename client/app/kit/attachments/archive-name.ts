/** They turn the order of what follows: "rezultate exe.zip" may be a program. */
const directionMarks = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** A patient's archive under the name that it came with, which says what it is. */
export function archiveName(name = 'arhiva'): string {
  const plain = name.replace(directionMarks, '');
  return /\.(zip|rar|7z)$/i.test(plain) ? plain : `${plain}.zip`;
}
