// The production build: few, larger files, and a page that begins with the visit before the client is here.
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { run } from './run.mjs';
import { prepareWaysIn } from './ways-in.mjs';

const FOLDER = 'dist/client';

process.env.NG_BUILD_OPTIMIZE_CHUNKS = 'true';
await run('npx', 'ng', 'build', '--stats-json');

const { outputs } = JSON.parse(readFileSync(`${FOLDER}/stats.json`, 'utf8'));
rmSync(`${FOLDER}/stats.json`);
const page = readFileSync(`${FOLDER}/index.html`, 'utf8');
writeFileSync(`${FOLDER}/index.html`, await prepareWaysIn(FOLDER, page, outputs));
