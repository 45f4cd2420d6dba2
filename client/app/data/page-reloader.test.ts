import { TestBed } from '@angular/core/testing';
import { safeSessionStorage } from './browser-storage';
import { PageReloader } from './page-reloader';
import { PlatformConnection } from './platform-connection';

test('the automatic reload after a website update is skipped if the browser is already opening another page', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => new Response());
  const connection = { status: () => 'connected' };
  TestBed.configureTestingModule({ providers: [{ provide: PlatformConnection, useValue: connection }] });
  const pageReloader = TestBed.inject(PageReloader);
  const load = vi.spyOn(safeSessionStorage, 'set').mockReturnValue(false);

  dispatchEvent(new Event('beforeunload'));
  expect(await pageReloader.reload('/conversations')).toBe(true);
  expect(load).not.toHaveBeenCalled();

  vi.advanceTimersByTime(10_000);
  await pageReloader.reload('/conversations');
  expect(load).toHaveBeenCalled();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
