// Builds the client for the phone app into dist/phone, for the deployment whose settings a JSON file holds.
import { deploy, settingsIn } from './deployed-page.mjs';
import { phonePage } from './phone-page.mjs';
import { run } from './run.mjs';

const [settingsFile] = process.argv.slice(2);
if (!settingsFile) {
  console.error('Name the file with the settings of the deployment: npm run phone-app -- settings.json');
  process.exit(1);
}
const settings = settingsIn(settingsFile);
await run('node', 'scripts/build.mjs');
deploy('dist/phone', (built) => phonePage(built, settings));
