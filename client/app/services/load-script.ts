/**
 * Whoever has the token of a mailed link can sign in with it or choose the account's password, and what people search for
 * is nobody else's business. The login page may be on the way to such an address, which is encoded then.
 */
const IS_PRIVATE = /(reset-password|verify-mail)(\/|%2F)|([?&]|%3F|%26)(search|token)(=|%3D)/i;

/** How long one that hangs is waited for, in milliseconds. */
const SCRIPT_TIMEOUT_MS = 15_000;

/** Adds an outside service's script to the page, as soon as everybody may read its address. */
export async function loadScript(src: string, id = ''): Promise<void> {
  while (IS_PRIVATE.test(location.pathname + location.search)) {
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
