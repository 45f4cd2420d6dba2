/*
 * Answers a fixed set of paths with a small test page that differs only in its title.
 */
import { plainPath, reply, RequestHandler } from './request-handler';
import { HTML } from './stand-in-page';

const pages: Partial<Record<string, string>> = {
  '/cabinet-virtual': 'Tutorialul video al cabinetului virtual',
  '/cabinet-virtual/exemple': 'Exemple video de cabinete virtuale',
  '/prezentare-doctori': 'Videoclipul de prezentare pentru doctori',
  '/cam-scanner': 'Aplicația Cam Scanner',
  '/pdf24-tools': 'Aplicația PDF24 Tools',
};

/**
 * The title goes into the HTML unescaped, so it must come from the constant table above and never
 * from a request.
 */
const page = (title: string): string => `<!doctype html>
<html lang="ro">
  <meta name="viewport" content="width=device-width" />
  <title>${title}</title>
  <style>
    body { max-width: 24rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.5 system-ui, sans-serif; }
  </style>
  <h1>${title}</h1>
  <p>Pagină de test. Adresa adevărată se alege în setările platformei.</p>
</html>`;

export const publicSite: RequestHandler = ({ response, url }) => {
  const title = pages[plainPath(url)];
  // A path without a title gives false, which leaves the request to the next handler.
  return !!title && reply(response, HTML, page(title));
};
