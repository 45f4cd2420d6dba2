import { expect, test } from 'vitest';
import { fileKind, isChatFile, savedAs } from './file-types';

const word = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

test.each([
  [undefined, 'image', false, 'a'],
  ['jpg', 'image', false, 'a'],
  ['image/heic', 'image', true, 'a.heic'],
  ['image/exe', 'image', false, 'a'],
  ['video/quicktime', 'video', true, 'a.mov'],
  ['application/pdf', 'pdf', true, 'a.pdf'],
  [word, 'other', false, 'a.docx'],
])('a file of type %s is displayed as %s, allowed in chats: %s, saved as %s', (type, kind, isSent, name) => {
  expect([fileKind(type), isChatFile(String(type)), savedAs('a', type)]).toEqual([kind, isSent, name]);
});
