/** Matches URLs with secret tokens or search terms, even inside the login page's `redirect` parameter. */
const PRIVATE_URL = /(reset-password|verify-mail)(\/|%2F)|([?&]|%3F|%26)(search|token)(=|%3D)/i;

const SCRIPT_TIMEOUT_MS = 15_000;

/** Loads an external script, but waits while the page's URL, which the script can read, contains private data. */
export async function loadScript(src: string, id = ''): Promise<void> {
  while (PRIVATE_URL.test(location.pathname + location.search)) {
    await new Promise((resolve) => setTimeout(resolve, 1000));
  }
  return new Promise((resolve, reject) => {
    const script = Object.assign(document.createElement('script'), { src, id, async: true });
    script.onload = () => resolve();
    const fail = () => reject(new Error(`${src} could not be loaded`));
    script.onerror = fail;
    setTimeout(fail, SCRIPT_TIMEOUT_MS);
    document.head.append(script);
  });
}
