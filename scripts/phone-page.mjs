/*
 * Adapts the built page to the Cordova app: it fills in the settings, then replaces the viewport,
 * adds the app's meta tags and loads the Cordova script.
 */
import { deployedPage } from './deployed-page.mjs';

const policy =
  "default-src * android-webview-video-poster: gap: data: blob: 'unsafe-inline' 'unsafe-eval' ws: wss:;";
const head = `<head>
    <meta name="format-detection" content="telephone=no" />
    <meta name="viewport" content="user-scalable=no, initial-scale=1, maximum-scale=1, minimum-scale=1, width=device-width, viewport-fit=cover" />
    <meta name="msapplication-tap-highlight" content="no" />
    <meta http-equiv="Content-Security-Policy" content="${policy}" />`;

export function phonePage(page, settings) {
  const replacements = [
    ['<head>', head],
    [/<meta name="viewport" content="width=device-width[^>]*>/, ''],
    ['</head>', '<script src="cordova.js"></script>\n  </head>'],
  ];
  return replacements.reduce(
    (text, [former, own]) => {
      const changed = text.replace(former, () => own);
      // A replacement that changes nothing means that the page's markup has moved on, so the build
      // stops instead of producing an incomplete app page.
      if (changed === text) throw new Error(`The page has no ${former}`);
      return changed;
    },
    deployedPage(page, settings),
  );
}
