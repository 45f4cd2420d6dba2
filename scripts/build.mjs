// The production build: few, larger files, and a page that begins with the visit before the client is here. With a file
// of settings, that deployment's site is put into dist/site.
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import { deploy, deployedPage, settingsIn } from './deployed-page.mjs';
import { installPackages, run } from './run.mjs';

const FOLDER = 'dist/client';
const [settingsFile] = process.argv.slice(2);
const settings = settingsFile && settingsIn(settingsFile);

await installPackages();
const { prerender } = await import('./prerender.mjs');

process.env.NG_BUILD_OPTIMIZE_CHUNKS = 'true';
await run('npx', 'ng', 'build', '--stats-json');

const { outputs } = JSON.parse(readFileSync(`${FOLDER}/stats.json`, 'utf8'));
rmSync(`${FOLDER}/stats.json`);
const page = readFileSync(`${FOLDER}/index.html`, 'utf8');
writeFileSync(`${FOLDER}/index.html`, await prerender(FOLDER, page, outputs));

// The best compression takes its time: it is done once, and servers find the result beside the file.
const texts = readdirSync(FOLDER).filter((file) => /-[\w-]{8}\.(js|css)$/.test(file));
await Promise.all(
  texts.map(async (file) => {
    const packed = await promisify(brotliCompress)(readFileSync(`${FOLDER}/${file}`));
    writeFileSync(`${FOLDER}/${file}.br`, packed);
  }),
);

if (settings) deploy('dist/site', (built) => deployedPage(built, settings));
