import { effect, inject, signal, untracked } from '@angular/core';
import { runtimeConfiguration } from '@model/deployment';
import { Accounts } from './accounts';
import { PlatformConnection } from './platform-connection';

/** The proof outlives a renewal that comes late. */
const RENEWAL = 10 * 60_000;

const proof = signal('');
const newPasswords = signal(0);

/** A link in a message may lead anywhere, whatever its address holds. */
function isPlatforms(address: string): boolean {
  const { ROOT_URL, DDP_DEFAULT_CONNECTION_URL } = runtimeConfiguration;
  return [ROOT_URL, DDP_DEFAULT_CONNECTION_URL].some(
    (own) => new URL(own).origin === new URL(address).origin,
  );
}

function withProof(address: string, reader: string): string {
  const url = new URL(address);
  url.searchParams.set('reader', reader);
  return url.href;
}

/**
 * The address of a file that not everybody may read. Browsers tell the platform whose they are by themselves; the
 * phone app can't: there the address does.
 */
export const privateFile = (address: string): string =>
  proof() && isPlatforms(address) ? withProof(address, proof()) : address;

/**
 * The phone's browser, which saves files for the app, keeps addresses and passes them on: what it gets has a proof of
 * its own, which soon ends.
 */
export async function addressOutsideApp(address: string, connection: PlatformConnection): Promise<string> {
  if (!isPlatforms(address) || !new URL(address).searchParams.has('reader')) return address;
  return withProof(address, await connection.call('proveReader'));
}

/** A new password has ended all proofs. */
export const proveReaderAnew = (): void => newPasswords.update((count) => count + 1);

/** On the phone, from the start on. */
export function keepReaderProof(): void {
  if (!window.cordova) return;
  const { userId } = inject(Accounts);
  const connection = inject(PlatformConnection);
  effect((onCleanup) => {
    if (!userId()) return proof.set('');
    if (!connection.session()) return;
    newPasswords();
    // The same proof lasts as long as the app is open: another one would have it read all files again.
    const renew = () =>
      void connection.call('proveReader', untracked(proof) || undefined).then(proof.set, () => undefined);
    renew();
    const timer = setInterval(renew, RENEWAL);
    onCleanup(() => clearInterval(timer));
  });
}
