type Bridge = NonNullable<typeof window.cordova>;

let start: Promise<unknown> | undefined;

/** Resolves when the phone app's plugins are ready, which can take a while. In browsers, this never resolves. */
export async function cordovaReady(): Promise<Bridge> {
  // `deviceready` also fires for listeners that are added later.
  await (start ??= new Promise((resolve) =>
    document.addEventListener('deviceready', resolve, { once: true }),
  ));
  return window.cordova!;
}
