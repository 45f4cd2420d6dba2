// Builds the client. With a deployment's settings file as argument, also creates that deployment's site in dist/site.
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import { deploy, deployedPage, readSettings } from './deployed-page.mjs';
import { installPackages, run } from './run.mjs';

const FOLDER = 'dist/client';
const [settingsFile] = process.argv.slice(2);
const settings = settingsFile && readSettings(settingsFile);

await installPackages();
// A static import would fail in a fresh clone, because it would run before the installation.
const { prerender } = await import('./prerender.mjs');

process.env.NG_BUILD_OPTIMIZE_CHUNKS = 'true';
await run('npx', 'ng', 'build', '--stats-json');

const { outputs } = JSON.parse(readFileSync(`${FOLDER}/stats.json`, 'utf8'));
rmSync(`${FOLDER}/stats.json`);
const page = readFileSync(`${FOLDER}/index.html`, 'utf8');
writeFileSync(`${FOLDER}/index.html`, await prerender(FOLDER, page, outputs));

// The best compression is slow, so the web server gets files that are already compressed.
const texts = readdirSync(FOLDER).filter((file) => /-[\w-]{8}\.(js|css)$/.test(file));
await Promise.all(
  texts.map(async (file) => {
    const packed = await promisify(brotliCompress)(readFileSync(`${FOLDER}/${file}`));
    writeFileSync(`${FOLDER}/${file}.br`, packed);
  }),
);

if (settings) deploy('dist/site', (built) => deployedPage(built, settings));
