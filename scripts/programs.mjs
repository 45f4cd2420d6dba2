import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const folders = [...(process.env.PATH ?? '').split(delimiter), '/usr/sbin'];

export const findProgram = (name) =>
  folders.map((folder) => join(folder, name)).find((file) => existsSync(file));

/** Installs Debian packages without starting their services. Needs root rights and `apt-get`. */
export function installFromDebian(...packages) {
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return;
  // If the update fails, the old package lists may suffice.
  aptGet('update');
  if (!aptGet('install', '-y', '--no-install-recommends', ...packages))
    console.error(`${packages.join(', ')} could not be installed.`);
}

function aptGet(...args) {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive', LC_ALL: 'C', RUNLEVEL: '1' };
  for (let triesLeft = 60; ; triesLeft--) {
    const { status, stderr } = spawnSync('apt-get', args, { stdio: ['ignore', 'inherit', 'pipe'], env });
    process.stderr.write(stderr);
    if (status === 0 || !triesLeft || !/could not get lock/i.test(stderr)) return status === 0;
    spawnSync('sleep', ['10']);
  }
}
