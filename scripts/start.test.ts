import { execFile } from 'node:child_process';
import { AddressInfo, createServer } from 'node:net';
import { promisify } from 'node:util';
import { expect, test } from 'vitest';

test('starting the local server on a port that is already in use fails with a message about the port', async () => {
  const other = createServer().listen(0, '127.0.0.1');
  await new Promise((resolve) => other.on('listening', resolve));
  const PORT = String((other.address() as AddressInfo).port);
  const start = promisify(execFile)('node', ['scripts/start.mjs'], { env: { ...process.env, PORT } });
  await expect(start).rejects.toMatchObject({
    code: 1,
    stderr: expect.stringContaining(`Port ${PORT} is in use`),
  });
  other.close();
});
