/*
 * Creates a platform from environment variables, adds the demo data before the start, and prints
 * the address and the demo logins.
 */
import { addDemoData, demoLogins } from './demo/demo-data';
import { createPlatform } from './platform';

const { PORT = '3000', ROOT_URL, CLIENT_FOLDER = 'dist/client' } = process.env;
const platform = createPlatform({
  port: Number(PORT),
  rootUrl: ROOT_URL,
  clientFolder: CLIENT_FOLDER,
  loginsFile: 'node_modules/.cache/kelvora/logins.json',
});
await addDemoData(platform);
// A failed start ends the process here, so the address and logins are printed only after success.
await platform.start().catch((error: Error) => {
  console.error(`${error.message} PORT=<number> takes another one.`);
  process.exit(1);
});

console.log(`Kelvora is at ${platform.rootUrl}`);
for (const { role, email, password } of demoLogins) console.log(`${role} ${email} ${password}`);
