import { effect, inject, signal, untracked } from '@angular/core';
import { Accounts } from './accounts';
import { PlatformConnection } from './platform-connection';

/** The proof outlives a renewal that comes late. */
const RENEWAL = 10 * 60_000;

const proof = signal('');

function withProof(address: string, reader: string): string {
  const url = new URL(address);
  url.searchParams.set('reader', reader);
  return url.href;
}

/**
 * The address of a file that not everybody may read. Browsers tell the platform whose they are by themselves; the
 * phone app can't: there the address does.
 */
export const privateFile = (address: string): string => (proof() ? withProof(address, proof()) : address);

/**
 * The phone's browser, which saves files for the app, keeps addresses and passes them on: what it gets has a proof of
 * its own, which soon ends.
 */
export async function addressOutsideApp(address: string, connection: PlatformConnection): Promise<string> {
  if (!new URL(address).searchParams.has('reader')) return address;
  return withProof(address, await connection.call('proveReader'));
}

/** On the phone, from the start on. */
export function keepReaderProof(): void {
  if (!window.cordova) return;
  const { userId } = inject(Accounts);
  const connection = inject(PlatformConnection);
  effect((onCleanup) => {
    if (!userId()) return proof.set('');
    if (!connection.session()) return;
    // The same proof lasts as long as the app is open: another one would have it read all files again.
    const renew = () =>
      void connection.call('proveReader', untracked(proof) || undefined).then(proof.set, () => undefined);
    renew();
    const timer = setInterval(renew, RENEWAL);
    onCleanup(() => clearInterval(timer));
  });
}
