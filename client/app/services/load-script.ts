/** Matches URLs with secret tokens or search terms, even inside the login page's `redirect` parameter. */
const PRIVATE_URL = /(reset-password|verify-mail)(\/|%2F)|([?&]|%3F|%26)(search|token)(=|%3D)/i;

/** Loads an external script, but waits while the page's URL, which the script can read, contains private data. */
export async function loadScript(src: string, id = ''): Promise<void> {
  while (PRIVATE_URL.test(location.pathname + location.search)) {
    await new Promise((resolve) => setTimeout(resolve, 1000));
  }
  return new Promise((resolve, reject) => {
    const script = Object.assign(document.createElement('script'), { src, id, async: true });
    script.onload = () => resolve();
    script.onerror = () => reject(new Error(`${src} could not be loaded`));
    document.head.append(script);
  });
}
