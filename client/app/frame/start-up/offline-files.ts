/**
 * The service worker keeps the files that pass through it. Those that this page had loaded before the worker
 * was there pass through it now, out of the browser's cache, so that the page starts without a network too.
 */
export function keepLoadedFilesOffline(): void {
  navigator.serviceWorker?.addEventListener('controllerchange', () => {
    const files = performance.getEntriesByType('resource').map(({ name }) => name);
    const ownCode = files.filter((file) => file.startsWith(location.origin) && /\.(js|css)$/.test(file));
    ownCode.forEach((file) => fetch(file).catch(() => undefined));
  });
}
