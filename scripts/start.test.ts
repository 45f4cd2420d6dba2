import { execFile } from 'node:child_process';
import { AddressInfo, createServer } from 'node:net';
import { promisify } from 'node:util';
import { expect, test } from 'vitest';

test.for(['127.0.0.1', '::1'])(
  'the local server doesn’t start if another program already uses the same port on %s',
  async (address, { skip }) => {
    const other = createServer().listen(0, address);
    const isListening = await new Promise<boolean>((resolve) => {
      other.on('listening', () => resolve(true)).on('error', () => resolve(false));
    });
    // Listening fails on a machine without IPv6, which says nothing about the script.
    skip(!isListening, `this machine has no ${address}`);
    const PORT = String((other.address() as AddressInfo).port);
    const start = promisify(execFile)('node', ['scripts/start.mjs'], { env: { ...process.env, PORT } });
    await expect(start).rejects.toMatchObject({
      code: 1,
      stderr: expect.stringContaining(`Port ${PORT} is in use`),
    });
    other.close();
  },
);
