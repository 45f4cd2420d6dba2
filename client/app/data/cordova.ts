type Bridge = NonNullable<typeof window.cordova>;

let start: Promise<unknown> | undefined;

/** The phone app's plug-ins are there only from now on, which may be late. In a browser this never resolves. */
export async function cordovaReady(): Promise<Bridge> {
  // The bridge tells late listeners too.
  await (start ??= new Promise((resolve) =>
    document.addEventListener('deviceready', resolve, { once: true }),
  ));
  return window.cordova!;
}
