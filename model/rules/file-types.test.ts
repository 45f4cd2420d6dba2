import { expect, test } from 'vitest';
import { endingOf, fileKind, isChatFile, savedAs, typeOfFile } from './file-types';

const word = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

test.each([
  [undefined, 'image', false, 'a'],
  ['jpg', 'image', false, 'a'],
  ['image/heic', 'image', true, 'a.heic'],
  ['image/exe', 'image', false, 'a'],
  ['video/quicktime', 'video', true, 'a.mov'],
  ['application/pdf', 'pdf', true, 'a.pdf'],
  [word, 'other', false, 'a.docx'],
])('a file of the type %s', (type, kind, isSent, name) => {
  expect([fileKind(type), isChatFile(String(type)), savedAs('a', type)]).toEqual([kind, isSent, name]);
});

test('people are told of a file by its ending', () => {
  const files = [
    { type: word, name: 'scrisoare' },
    { type: 'image/gif', name: 'a.pdf' },
    { type: '', name: 'ecg.DCM' },
  ];
  expect(files.map(endingOf)).toEqual(['docx', 'gif', 'DCM']);
});

test.each([
  ['\xff\xd8\xff\xe0', 'image/jpg', 'a.jpg', 'image/jpeg'],
  ['\0\0\0\x18ftypheic', 'image/jpeg', 'a.jpg', 'image/heic'],
  ['\0\0\0\x14ftypqt  ', 'video/mp4', 'a.mp4', 'video/quicktime'],
  ['\r\n%PDF-1.4', 'application/octet-stream', 'analize', 'application/pdf'],
  ['PK\x03\x04 a.pdf %PDF-1.4', '', 'rmn', 'application/zip'],
  ['PK\x03\x04', 'application/x-zip-compressed', 'rmn.zip', 'application/x-zip-compressed'],
  ['PK\x03\x04', '', 'a.DOCX', word],
  ['?', '', 'rmn.7Z', 'application/x-7z-compressed'],
  ['?', 'text/plain', 'a.pdf', 'text/plain'],
  ['?', '', 'ecg.dcm', ''],
])('a file that begins with %j, as %j under the name %j, is %j', (beginning, type, name, expected) => {
  const bytes = Uint8Array.from(beginning, (letter) => letter.charCodeAt(0));
  expect(typeOfFile({ type, name }, bytes)).toBe(expected);
});
