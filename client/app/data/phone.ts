type Bridge = NonNullable<typeof window.cordova>;

/** The phone app's plug-ins are there only from now on, which may be late. In a browser this never resolves. */
export const phoneIsReady = (): Promise<Bridge> =>
  new Promise((resolve) => {
    // The bridge tells late listeners too.
    document.addEventListener('deviceready', () => resolve(window.cordova!), { once: true });
  });
