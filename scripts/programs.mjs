import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const folders = [...(process.env.PATH ?? '').split(delimiter), '/usr/sbin'];

export const findProgram = (name) =>
  folders.map((folder) => join(folder, name)).find((file) => existsSync(file));

/** On Debian, root gets the distribution's own. Its services stay off. */
export function installFromDebian(...packages) {
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return;
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive', RUNLEVEL: '1' };
  try {
    execFileSync('apt-get', ['update'], { stdio: 'inherit', env });
    const install = ['install', '-y', '--no-install-recommends', ...packages];
    execFileSync('apt-get', install, { stdio: 'inherit', env });
  } catch (error) {
    console.error(`${packages.join(', ')} could not be installed: ${error.message}`);
  }
}
