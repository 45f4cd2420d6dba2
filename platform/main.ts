import { addDemoData, demoLogins } from './demo/demo-data';
import { createPlatform } from './platform';

const platform = createPlatform({
  port: Number(process.env.PORT ?? 3000),
  clientFolder: 'dist/client',
  loginsFile: 'node_modules/.cache/kelvora/logins.json',
});
await addDemoData(platform);
await platform.start().catch((error: Error) => {
  console.error(`${error.message} PORT=<number> npm start takes another one.`);
  process.exit(1);
});

console.log(`Kelvora is at ${platform.rootUrl}`);
for (const { role, email, password } of demoLogins) console.log(`${role} ${email} ${password}`);
