// Builds the client for the phone app into dist/phone. The argument is a file with the deployment's settings.
import { deploy, readSettings } from './deployed-page.mjs';
import { phonePage } from './phone-page.mjs';
import { run } from './run.mjs';

const [settingsFile] = process.argv.slice(2);
if (!settingsFile) {
  console.error('Name the file with the settings of the deployment: npm run phone-app -- settings.json');
  process.exit(1);
}
const settings = readSettings(settingsFile);
await run('node', 'scripts/build.mjs');
deploy('dist/phone', (built) => phonePage(built, settings));
