/*
 * Turns a finished client build into a copy for one deployment. The settings are read and checked
 * first, then the build is copied to a folder and its page is rewritten with those settings.
 * Problems with the settings end the process with a message instead of reaching the caller.
 */
import { spawnSync } from 'node:child_process';
import { cpSync, readFileSync, rmSync, writeFileSync } from 'node:fs';

const REQUIRED = [
  ...['name', 'address', 'taxId', 'tradeRegister'].map((detail) => `operator.${detail}`),
  'publicSiteOrigin',
  'generalEmail',
  'supportEmail',
  'supportPhone',
  'ambassadorContactEmail',
];

export function readSettings(file) {
  try {
    const settings = JSON.parse(readFileSync(file, 'utf8'));
    for (const name of ['ROOT_URL', 'DDP_DEFAULT_CONNECTION_URL']) {
      // The final slash matters, because the address is later put directly before "assets/".
      if (!/^https?:\/\/.+\/$/.test(settings[name]))
        throw new Error(`${name} must be a URL that ends in "/"`);
    }
    // Follows a dotted path such as "operator.name" and gives undefined if a step is missing.
    // Empty values count as missing too.
    const valueOf = (path) =>
      path.split('.').reduce((value, name) => value?.[name], settings.PUBLIC_SETTINGS);
    const missing = REQUIRED.filter((path) => !valueOf(path));
    if (missing.length) throw new Error(`PUBLIC_SETTINGS lacks ${missing.join(', ')}`);
    const { status, stdout } = spawnSync('git', ['rev-parse', 'HEAD'], { encoding: 'utf8' });
    // Without a usable git repository the hash is simply left out.
    return { ...settings, ...(status === 0 && { gitCommitHash: stdout.trim() }) };
  } catch ({ code, message }) {
    console.error(code === 'ENOENT' ? `There is no file ${file}.` : `${file}: ${message}`);
    process.exit(1);
  }
}

export function deploy(folder, pageOf) {
  // Clears files left by an earlier build.
  rmSync(folder, { recursive: true, force: true });
  cpSync('dist/client', folder, { recursive: true });
  writeFileSync(`${folder}/index.html`, pageOf(readFileSync('dist/client/index.html', 'utf8')));
  console.log(`The files to copy are in ${folder}.`);
}

/** The settings are encoded, because a backtick would end the template string in the page. */
export const deployedPage = (page, settings) =>
  page
    .replace(/decodeURIComponent\(`[^`]*`\)/, () => {
      const text = encodeURIComponent(JSON.stringify(settings));
      return `decodeURIComponent(\`${text}\`)`;
    })
    .replace(/(?<="og:url" content=")[^"]*/, () => settings.ROOT_URL)
    .replace(/(?<="og:image" content=")[^"]*(?=assets\/)/, () => settings.ROOT_URL);
