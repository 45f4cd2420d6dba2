/*
 * Runs `scripts/record-startup.mjs` on tiny made-up clients and checks the JSON it prints. Each
 * visit gets its own temporary folder with a page and a main file, and its own process, because
 * the script replaces globals and ends the process it runs in. An exit code other than 0 rejects
 * the visit, with the error output in the message.
 */
import { execFile } from 'node:child_process';
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { expect, test } from 'vitest';

async function visit(client: string, details: object = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'kelvora-'));
  // The script finds the client by this `src`, so it has to match the name of the file written
  // next.
  writeFileSync(join(folder, 'index.html'), '<script src="/main-1.mjs"></script>');
  writeFileSync(join(folder, 'main-1.mjs'), client);
  const visit = JSON.stringify({ folder, address: '/', ...details });
  const { stdout } = await promisify(execFile)('node', ['scripts/record-startup.mjs', visit]);
  return JSON.parse(stdout) as { picture: string; requests: object[] };
}

const draw = `const draw = (text) => {
  document.querySelector('app').innerHTML = '<main-menu></main-menu><p id="content">' + text + '</p>';
};`;

// The client blocks for 400 ms, so on a real clock even the timer of 300 ms would be overdue. In
// simulated time, 10 runs before 20, and the two others never run, which leaves "second".
test("the prerendered first screen doesn't depend on the speed of the build machine", async () => {
  const slow = `${draw}
    const wait = (pause) => { for (const end = Date.now() + pause; Date.now() < end; ); };
    const socket = new WebSocket('ws://platform.example/websocket');
    socket.onmessage = () => undefined;
    socket.onopen = () => {
      socket.send('{"msg":"ping"}');
      socket.send('{"msg":"sub","id":"1","name":"user","params":[]}');
    };
    setTimeout(() => draw('too late'), 300);
    setInterval(() => draw('every minute'), 60_000);
    setTimeout(() => draw('second'), 20);
    setTimeout(() => draw('first'), 10);
    wait(400);`;
  const { picture, requests } = await visit(slow);
  expect(picture).toContain('>second<');
  expect(requests).toEqual([{ msg: 'sub', id: '1', name: 'user', params: [] }]);
});

// An empty `params` spreads to a length of 0. The ping has no `params`, so spreading it throws,
// and the logged error ends the process with code 1.
test('the build fails if the client logs an error while the first screen is prerendered', async () => {
  const client = `${draw}
    try {
      draw([...window.earlySocket.requests[0].params].length);
    } catch (error) {
      console.error('ERROR', error);
    }`;
  await Promise.all([
    expect(visit(client, { early: [{ msg: 'sub', name: 'user', params: [] }] })).resolves.toMatchObject({
      picture: expect.stringContaining('>0<'),
    }),
    expect(visit(client, { early: [{ msg: 'ping' }] })).rejects.toThrow('not iterable'),
  ]);
});
