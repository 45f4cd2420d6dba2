/*
 * Checks on a stubbed phone that the reader's proof goes only into addresses of the platform's own
 * origins, is replaced by a fresh one for use outside the app, and vanishes when the user id
 * becomes null. The proof is kept in a module's signal, so the steps build on each other.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { absoluteUrl } from '@model/deployment';
import { Accounts } from './accounts';
import { PlatformConnection } from './platform-connection';
import { addressOutsideApp, keepReaderProof, privateFile } from './private-files';

it('only the platform’s own addresses prove who reads', async () => {
  const connection = { session: () => 'session', call: vi.fn(async () => 'proof') };
  const userId = signal<string | null>('u1');
  // Must come before keepReaderProof(), which does nothing without window.cordova.
  vi.stubGlobal('cordova', {});
  TestBed.configureTestingModule({
    providers: [
      { provide: PlatformConnection, useValue: connection },
      { provide: Accounts, useValue: { userId } },
    ],
  });
  TestBed.runInInjectionContext(keepReaderProof);
  TestBed.tick();
  const file = absoluteUrl('media/questions/q1/ekg.png');
  await vi.waitFor(() => expect(privateFile(file)).toBe(`${file}?reader=proof`));
  // Carries a reader parameter already, so just the foreign origin can keep addressOutsideApp()
  // from replacing it.
  const elsewhere = 'https://example.org/?reader=me';
  expect(privateFile(elsewhere)).toBe(elsewhere);

  connection.call.mockResolvedValue('fresh');
  const outside = (address: string) => addressOutsideApp(address, connection as never);
  expect(await outside(`${file}?reader=proof`)).toBe(`${file}?reader=fresh`);
  expect(await outside(elsewhere)).toBe(elsewhere);

  // The proof ends with the login.
  userId.set(null);
  TestBed.tick();
  expect(privateFile(file)).toBe(file);
  vi.unstubAllGlobals();
});
