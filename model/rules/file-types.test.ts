/*
 * Checks how MIME types decide the display, the support chat and the name of a download, and how a
 * file's name leads back to a type.
 */
import { expect, test } from 'vitest';
import { fileKind, isChatFile, savedAs, typeByName } from './file-types';

const word = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

test.each([
  ['a file without a type is displayed as an image', undefined, 'image', false, 'a'],
  ['a file with the type "jpg" instead of "image/jpeg" is displayed as an image', 'jpg', 'image', false, 'a'],
  ['a HEIC photo can be sent in the support chat', 'image/heic', 'image', true, 'a.heic'],
  ['a file of an unknown image type is refused in the support chat', 'image/exe', 'image', false, 'a'],
  ['a QuickTime video is downloaded as a .mov file', 'video/quicktime', 'video', true, 'a.mov'],
  ['a PDF file can be sent in the support chat', 'application/pdf', 'pdf', true, 'a.pdf'],
  ['a Word document is refused in the support chat', word, 'other', false, 'a.docx'],
])('%s', (_, type, kind, isSent, name) => {
  // A missing type becomes the text "undefined" for the chat check, which is no known type and is
  // therefore refused.
  expect([fileKind(type), isChatFile(String(type)), savedAs('a', type)]).toEqual([kind, isSent, name]);
});

// Endings in capitals, as cameras write them, must be recognized as well.
test.each([
  ['IMG_0815.HEIC', 'image/heic'],
  ['IMG_2211.MOV', 'video/quicktime'],
  ['analize.xyz', undefined],
])('the name %s leads to the file type %s', (name, type) => expect(typeByName(name)).toBe(type));
