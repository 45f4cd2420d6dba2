/** Whoever has such an address can choose the account's password. The login page may be on the way to one. */
const HOLDS_TOKEN = /(reset-password|verify-mail)(\/|%2F)/i;

/** How long one that hangs is waited for, in milliseconds. */
const PATIENCE = 15_000;

/** Adds an outside service's script to the page, unless the address is nobody else's business. */
export function loadScript(src: string, id = ''): Promise<void> {
  if (HOLDS_TOKEN.test(location.pathname + location.search))
    return Promise.reject(new Error(`${src} stays away`));
  return new Promise((resolve, reject) => {
    const script = Object.assign(document.createElement('script'), { src, id, async: true });
    script.onload = () => resolve();
    const fail = () => reject(new Error(`${src} could not be loaded`));
    script.onerror = fail;
    setTimeout(fail, PATIENCE);
    document.head.append(script);
  });
}
