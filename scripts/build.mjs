// The production build: few, larger files, and a page that names those of the screen it opens on, so that they load
// side by side instead of one after the other.
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { run } from './run.mjs';

const FOLDER = 'dist/client';

/** Where visits begin: what the address looks like, and the modules of the screen that opens there. */
const waysIn = [
  ['^/(doctors/overview)?$', 'directory/doctors'],
  ['^/doctors/', 'directory/doctors', 'doctor-profile/doctor-profile'],
  ['^/dr/', 'doctor-profile/virtual-practice'],
  ['^/(login|signup)', 'accounts/signup-page'],
  ['^/conversations$', 'conversations/conversations-list'],
  ['^/conversations/', 'conversation/conversation'],
];

process.env.NG_BUILD_OPTIMIZE_CHUNKS = 'true';
await run('npx', 'ng', 'build', '--stats-json');

const { outputs } = JSON.parse(readFileSync(`${FOLDER}/stats.json`, 'utf8'));
rmSync(`${FOLDER}/stats.json`);

/** The file that holds the module, and all that it imports. */
function filesOf(module) {
  const source = `client/app/${module}.ts`;
  const holder = Object.keys(outputs).find((file) => source in (outputs[file].inputs ?? {}));
  if (!holder) throw new Error(`No built file holds ${source}`);
  const files = new Set([holder]);
  // The set grows by what its files import.
  for (const file of files) {
    const imports = outputs[file]?.imports ?? [];
    imports.filter(({ kind }) => kind === 'import-statement').forEach(({ path }) => files.add(path));
  }
  // The page names the main file itself.
  return [...files].filter((file) => !file.startsWith('main-'));
}

const table = waysIn.map(([address, ...modules]) => [address, [...new Set(modules.flatMap(filesOf))]]);
const script = `<script>
      ${JSON.stringify(table)}
        .find(([address]) => new RegExp(address).test(location.pathname))?.[1]
        .forEach((file) => {
          const link = document.createElement('link');
          document.head.append(Object.assign(link, { rel: 'modulepreload', href: '/' + file }));
        });
    </script>`;
const page = readFileSync(`${FOLDER}/index.html`, 'utf8');
writeFileSync(
  `${FOLDER}/index.html`,
  page.replace('</title>', () => `</title>${script}`),
);
