import { TestBed } from '@angular/core/testing';
import { safeSessionStorage } from './browser-storage';
import { PageReloader } from './page-reloader';
import { PlatformConnection } from './platform-connection';

test('what the browser stops when the user leaves for another page does not call that page off', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => new Response());
  const connection = { status: () => 'connected' };
  TestBed.configureTestingModule({ providers: [{ provide: PlatformConnection, useValue: connection }] });
  const newBuild = TestBed.inject(PageReloader);
  // Whatever loads a page notes it first.
  const load = vi.spyOn(safeSessionStorage, 'set').mockReturnValue(false);

  dispatchEvent(new Event('beforeunload'));
  expect(await newBuild.reload('/conversations')).toBe(true);
  expect(load).not.toHaveBeenCalled();

  // The user has stayed, since the other page was a file.
  vi.advanceTimersByTime(10_000);
  await newBuild.reload('/conversations');
  expect(load).toHaveBeenCalled();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
