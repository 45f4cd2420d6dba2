import { readFileSync } from 'node:fs';

/** The settings of one deployment, which the client names in `model/deployment.ts`. */
export function settingsIn(file) {
  const settings = JSON.parse(readFileSync(file, 'utf8'));
  for (const name of ['ROOT_URL', 'DDP_DEFAULT_CONNECTION_URL']) {
    if (!/^https?:\/\/.+\/$/.test(settings[name]))
      throw new Error(`${file}: ${name} is an address that ends in "/"`);
  }
  return settings;
}

/**
 * The built page for one deployment: with its settings, and with whole addresses for the previews of links. Between
 * these quotes no percent-encoded text can end.
 */
export const deployedPage = (page, settings) =>
  page
    .replace(/decodeURIComponent\(`[^`]*`\)/, () => {
      const text = encodeURIComponent(JSON.stringify(settings));
      return `decodeURIComponent(\`${text}\`)`;
    })
    .replace(/(?<="og:url" content=")[^"]*/, () => settings.ROOT_URL)
    .replace(/(?<="og:image" content=")[^"]*(?=assets\/)/, () => settings.ROOT_URL);
