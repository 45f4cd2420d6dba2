import { effect, inject, signal } from '@angular/core';
import { Accounts } from './accounts';
import { PlatformConnection } from './platform-connection';

/** The proof outlives a renewal that comes late. */
const RENEWAL = 10 * 60_000;

const proof = signal('');

/**
 * The address of a file that not everybody may read. Browsers tell the platform whose they are by themselves; the
 * phone app can't, nor can the phone's browser, which saves files for it: there the address does, for a short while.
 */
export function privateFile(address: string): string {
  if (!proof()) return address;
  const url = new URL(address);
  url.searchParams.set('reader', proof());
  return url.href;
}

/** On the phone, from the start on. */
export function keepReaderProof(): void {
  if (!window.cordova) return;
  const { userId } = inject(Accounts);
  const connection = inject(PlatformConnection);
  effect((onCleanup) => {
    if (!userId()) return proof.set('');
    if (!connection.session()) return;
    const renew = () => void connection.call('proveReader').then(proof.set, () => undefined);
    renew();
    const timer = setInterval(renew, RENEWAL);
    onCleanup(() => clearInterval(timer));
  });
}
