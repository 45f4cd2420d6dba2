// The production build: few, larger files, and a page that begins with the visit before the client is here.
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { promisify } from 'node:util';
import { brotliCompress } from 'node:zlib';
import { run } from './run.mjs';
import { prepareWaysIn } from './ways-in.mjs';

const FOLDER = 'dist/client';

process.env.NG_BUILD_OPTIMIZE_CHUNKS = 'true';
await run('npx', 'ng', 'build', '--stats-json');

const { outputs } = JSON.parse(readFileSync(`${FOLDER}/stats.json`, 'utf8'));
rmSync(`${FOLDER}/stats.json`);
const page = readFileSync(`${FOLDER}/index.html`, 'utf8');
writeFileSync(`${FOLDER}/index.html`, await prepareWaysIn(FOLDER, page, outputs));

// The best compression takes its time: it is done once, and servers find the result beside the file.
const texts = readdirSync(FOLDER).filter((file) => /-[\w-]{8}\.(js|css)$/.test(file));
await Promise.all(
  texts.map(async (file) => {
    const packed = await promisify(brotliCompress)(readFileSync(`${FOLDER}/${file}`));
    writeFileSync(`${FOLDER}/${file}.br`, packed);
  }),
);
