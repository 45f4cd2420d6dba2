/*
 * Tests uploads, private files and invoices over HTTP against a running platform with demo data.
 * The tests share this platform, its records and the clock `now`, so what one test inserts or
 * changes is still there in the next. Clients from `signedIn` are told apart by their own
 * sessions, while `signedInAt` opens a connection without a cookie, as the phone app does.
 */
import { expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { stringify } from '../../model/ddp/ejson';
import { HOUR } from '../../model/tables/durations';
import { signedIn, startPlatform, TestClient } from '../ddp/test-client';
import { addDemoData } from '../demo/demo-data';

/**
 * The platform reads this variable through a function, so a test can let time pass by assigning a
 * new date.
 */
let now = new Date();

const platform = await startPlatform({ now: () => now });
await addDemoData(platform);

/**
 * An empty `type` sends no content type, as for the parts of a multipart upload.
 */
const put = (address: string, body: string, type = 'image/png') =>
  fetch(address, { method: 'PUT', body: Buffer.from(body), headers: type ? { 'content-type': type } : {} });

test('an upload needs an unexpired URL that was signed for its key and type', async () => {
  const { files } = platform.services;
  const address = files.presignedUrl('temp/ană/1', 'image/png');
  // Each address changes one signed piece: the key, the type, the expiry or the signature itself.
  const forged = [
    address.replace('/1?', '/2?'),
    address.replace('image%2Fpng', 'text%2Fhtml'),
    address.replace(/expires=\d/, 'expires=9'),
    address.replace(/signature=.*/, 'signature='),
  ];
  for (const attempt of forged) expect((await put(attempt, 'poză')).status).toBe(403);
  expect((await put(address, 'poză', 'text/html')).status).toBe(403);
  // The URL lasts one hour, so two hours later it has expired. The clock isn't set back, so the
  // following tests run at this later time.
  now = new Date(now.getTime() + 2 * HOUR);
  expect((await put(address, 'poză')).status).toBe(403);
  expect(files.get('temp/ană/1') ?? files.get('temp/ană/2')).toBeUndefined();

  const fresh = files.presignedUrl('temp/ană/1', 'image/png');
  expect((await put(fresh, 'poză')).status).toBe(200);
  // The same file may be sent again after a lost response, but a different file may not.
  expect((await put(fresh, 'poză')).status).toBe(200);
  expect((await put(fresh, 'altă poză')).status).toBe(409);
  expect(files.get('temp/ană/1')).toEqual({ type: 'image/png', bytes: Buffer.from('poză') });
});

/** Signs in over a connection without a cookie, opened by a page of this origin. */
async function signedInAt(origin: string, userId: string): Promise<WebSocket> {
  const socket = new WebSocket(`${platform.rootUrl.replace('http', 'ws')}websocket`, { origin });
  await new Promise((resolve) => socket.on('open', resolve));
  const token = platform.services.credentials.issue(userId, 'one-time-login');
  const login = { selector: { id: userId }, token };
  socket.send(stringify({ msg: 'connect', version: '1', support: ['1'] }));
  socket.send(stringify({ msg: 'method', id: '1', method: 'login', params: [login] }));
  // The `updated` message follows once the login method has done its work, so the session counts
  // as signed in when this resolves.
  await new Promise<void>((resolve) =>
    socket.on('message', (text) => String(text).includes('"updated"') && resolve()),
  );
  return socket;
}

test('the phone app uploads and reads files although it has another origin and no cookie', async () => {
  const { files } = platform.services;
  const { _id } = platform.data.users.insert({ roles: ['patient'] });
  const address = files.presignedUrl(`temp/${_id}/1`, 'image/png');
  const asked = await fetch(address, { method: 'OPTIONS' });
  expect(asked.headers.get('access-control-allow-methods')).toBe('PUT');
  expect((await put(address, 'poză')).headers.get('access-control-allow-origin')).toBe('*');

  const statusOf = async () => (await fetch(`${platform.rootUrl}media/temp/${_id}/1`)).status;
  // The file is already stored, so this 404 shows that nobody who may read it is signed in from
  // this address yet.
  expect(await statusOf()).toBe(404);
  const phone = await signedInAt('https://localhost', _id);
  expect(await statusOf()).toBe(200);
  phone.close();
  // The server notices the closed socket a little later, so the status is polled.
  await expect.poll(statusOf).toBe(404);
});

test("an invoice link in the phone app opens in the phone's browser without another login", async () => {
  const { _id } = platform.data.users.insert({ roles: ['admin'] });
  const { _id: invoiceId } = platform.data.invoices.insert({ owner: _id, price: 60, createdAt: now });
  const opened = async (cookie = '') => {
    const answers = await Promise.all(
      [`invoice/${invoiceId}`, 'invoices'].map((address) =>
        fetch(platform.rootUrl + address, { headers: { cookie } }),
      ),
    );
    return answers.map(({ status }) => status);
  };
  // A connection from an ordinary origin without a cookie gets no id, so sharing its network
  // address opens nothing.
  const browser = await signedInAt('https://example.org', _id);
  expect(await opened()).toEqual([404, 404]);
  const phone = await signedInAt('https://localhost', _id);
  const phoneId = [...platform.sessions].at(-1)!.visitor;
  const cookieName = `visitor-${new URL(platform.rootUrl).port}`;
  // The network address is enough for a single invoice but not for the list of all invoices,
  // whatever the cookie says. The phone's id has the form `at=address`, and `idInCookie` splits at
  // each equals sign, so as a cookie it is read as just `at`.
  for (const cookie of ['', `${cookieName}=${phoneId}`, `${cookieName}=other`]) {
    expect([cookie, ...(await opened(cookie))]).toEqual([cookie, 200, 404]);
  }
  [browser, phone].forEach((socket) => socket.close());
});

test('the XML export of invoices escapes markup and removes control characters', async () => {
  const { client } = await signedIn(platform, { roles: ['admin'] });
  // `\x07` is a control character, which XML forbids, and the brackets would otherwise open an
  // element named `Pop`.
  platform.data.invoices.insert({ fullName: 'Ana\x07 <Pop>', price: 60, createdAt: new Date('2020-05-05') });
  const file = await client.fetch('invoices?start=2020-05-05&end=2020-05-05&xml=true');
  expect(await file.text()).toContain('<client>Ana &lt;Pop&gt;</client>');
});

test('a form larger than 1 MB is refused', async () => {
  // The letter `a` needs no encoding, so the body is slightly larger than 2 MB.
  const body = new URLSearchParams({ data: 'a'.repeat(2 * 1024 * 1024) });
  const { status } = await fetch(`${platform.rootUrl}card-payment`, { method: 'POST', body });
  expect(status).toBe(413);
});

test('a multipart upload creates its file only once all parts are complete', async () => {
  const { client, _id } = await signedIn(platform, { roles: ['patient'] });
  const key = `temp/${_id}/rmn-archive`;
  const uploadId = await client.call('createMultipartUpload', 'kelvora-media', key);
  const [first, second] = await client.call('createPresignedUploadURLs', 'kelvora-media', key, uploadId, 2);
  const tagOf = async (address: string, part: string) => (await put(address, part, '')).headers.get('etag')!;
  const parts = [{ PartNumber: 2, ETag: await tagOf(second!, 'doi') }];
  // The first part is sent twice with different bytes. The later one replaces the earlier, so the
  // joined file starts with `unu`.
  await tagOf(first!, 'un');
  // The parts arrive as 2, 1, 1 but are listed as 1, 2, because the list decides the order of the
  // joined bytes.
  parts.unshift({ PartNumber: 1, ETag: await tagOf(first!, 'unu, ') });

  const complete = (tags: typeof parts) =>
    client.call('completeMultipartUpload', 'kelvora-media', key, uploadId, tags);
  // A wrong tag for part 2 refuses the whole upload but keeps the parts, so the correct list still
  // succeeds below.
  await expect(complete([parts[0]!, { PartNumber: 2, ETag: '"x"' }])).rejects.toMatchObject({ error: 400 });
  expect(await client.call('fileExistsBucket', key)).toBe(false);
  await complete(parts);
  expect(await client.call('fileExistsBucket', key)).toBe(true);
  expect(String(platform.services.files.get(key)!.bytes)).toBe('unu, doi');
});

test('only the users concerned and administrators can open a private file', async () => {
  const { data, services } = platform;
  const account = { firstName: 'Ana', lastName: 'Pop' };
  const patient = await signedIn(platform, { roles: ['patient'], patientProfile: account });
  const doctor = await signedIn(platform, { roles: ['doctor'], doctorProfile: account });
  const secondDoctor = await signedIn(platform, { roles: ['doctor'], doctorProfile: account });
  const admin = await signedIn(platform, { roles: ['admin'] });
  const stranger = await signedIn(platform, { roles: ['patient'] });
  const visitor = { client: await TestClient.connect(platform.rootUrl) };

  const asked = { owner: patient._id, assignedDoctors: [{ doctorId: doctor._id }] };
  const { _id: questionId } = data.questions.insert(asked);
  // This question is a duplicate of the first, and its doctor may read the files of the first
  // although only the duplicate names that doctor.
  data.questions.insert({
    owner: patient._id,
    assignedDoctors: [{ doctorId: secondDoctor._id }],
    type: { duplicateQuestionId: questionId },
  });
  const { _id: invoiceId } = data.invoices.insert({ owner: patient._id, price: 60, createdAt: now });
  const { _id: chatId } = data.chats.insert({ ownerId: patient._id, ownerType: 'patient' });
  // The address and the storage key can differ: an image size such as `150x150` and the endings
  // `-pdf` and `-image` aren't part of the key.
  const files: [address: string, key: string, readers: object[]][] = [
    [`media/questions/150x150/${questionId}/a`, `questions/${questionId}/a`, [patient, doctor, secondDoctor]],
    [`media/chats/${chatId}/a`, `chats/${chatId}/a`, [patient]],
    [`media/temp/${patient._id}/a`, `temp/${patient._id}/a`, [patient]],
    [`cdn/temp/${patient._id}/a`, `temp/${patient._id}/a`, [patient]],
    [`doctors/${doctor._id}/documents/a-pdf`, `doctors/${doctor._id}/documents/a`, [doctor]],
    [`doctors/${doctor._id}/invoices/a-image`, `doctors/${doctor._id}/invoices/a`, [doctor]],
  ];
  // The token in the address gives no access: the other users send the same one and still get 404.
  // The key `invoice` only satisfies the loop, which stores a file for each row.
  files.push([`invoice/${invoiceId}?token=${patient._id}`, 'invoice', [patient]]);
  for (const [address, key, readers] of files) {
    services.files.put(key, { type: 'image/png', bytes: Buffer.from('poză') });
    for (const user of [patient, doctor, secondDoctor, admin, stranger, visitor]) {
      const { status } = await user.client.fetch(address);
      // The address is compared too, so that a failure names it.
      expect([address, status]).toEqual([address, user === admin || readers.includes(user) ? 200 : 404]);
    }
  }
  await patient.client.call('logout');
  expect((await patient.client.fetch(files[0]![0])).status).toBe(404);
});

test('the local server returns a whole file, or only the part that a video player requests', async () => {
  const { client } = await signedIn(platform, { roles: ['admin'] });
  const { _id } = platform.data.questions.findOne(({ files }) => files?.[0]?.uuid === 'ekg.png')!;
  const { _id: doctorId } = platform.data.users.findOne(({ doctorProfile }) => doctorProfile?.documents)!;
  for (const [path, type] of [
    [`media/questions/default/${_id}/ekg.png`, 'image/png'],
    [`doctors/${doctorId}/documents/document.pdf-pdf`, 'application/pdf'],
    [`doctors/${doctorId}/invoices/document.pdf-pdf`, 'application/pdf'],
    ['storage/documents/contract-de-colaborare-v3.pdf', 'application/pdf'],
    ['cdn/filters:format(webp)/50x50/icons/Cardiologie.png', 'image/webp'],
    ['profile-picture/doctors/portrait-01.svg', 'image/svg+xml'],
  ] as const) {
    const { status, headers } = await client.fetch(path);
    expect([path, status, headers.get('content-type')]).toEqual([path, 200, type]);
  }

  // Four bytes have the positions 0 to 3, and a range includes both its ends. So `1-2` gives two
  // bytes, `2-` runs to the end, and `4-` starts after the last byte and gets 416.
  platform.services.files.put(`questions/${_id}/tremor`, { type: 'video/mp4', bytes: Buffer.from('0123') });
  const part = async (range: string) => {
    const response = await client.fetch(`media/questions/${_id}/tremor`, { range });
    return [response.status, response.headers.get('content-range'), await response.text()];
  };
  expect(await part('bytes=1-2')).toEqual([206, 'bytes 1-2/4', '12']);
  expect(await part('bytes=2-')).toEqual([206, 'bytes 2-3/4', '23']);
  expect(await part('bytes=4-')).toEqual([416, 'bytes */4', '']);
});
