/** Requests the page's files again when a service worker takes over, so that the worker caches them. */
export function keepLoadedFilesOffline(): void {
  navigator.serviceWorker?.addEventListener('controllerchange', () => {
    const files = performance.getEntriesByType('resource').map(({ name }) => new URL(name));
    const own = files.filter(
      ({ origin, pathname }) => origin === location.origin && /\.(js|css)$|^\/assets\//.test(pathname),
    );
    own.forEach((file) => fetch(file).catch(() => undefined));
  });
}
