type Bridge = NonNullable<typeof window.cordova>;

let start: Promise<unknown> | undefined;

/** Resolves when the phone app's plugins are ready. Never resolves in browsers. */
export async function cordovaReady(): Promise<Bridge> {
  // Cordova also fires `deviceready` for listeners that are added after the event.
  await (start ??= new Promise((resolve) =>
    document.addEventListener('deviceready', resolve, { once: true }),
  ));
  return window.cordova!;
}
