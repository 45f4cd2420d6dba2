/**
 * The service worker keeps the files that pass through it. Those that this page had loaded before the worker
 * was there pass through it now, out of the browser's cache, so that the page starts without a network too.
 */
export function keepLoadedFilesOffline(): void {
  navigator.serviceWorker?.addEventListener('controllerchange', () => {
    const files = performance.getEntriesByType('resource').map(({ name }) => new URL(name));
    const own = files.filter(
      ({ origin, pathname }) => origin === location.origin && /\.(js|css)$|^\/assets\//.test(pathname),
    );
    own.forEach((file) => fetch(file).catch(() => undefined));
  });
}
