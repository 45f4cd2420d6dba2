/*
 * Tests how long toasts stay, how they survive a reload, what screen readers are told, and when
 * the connection notice appears. Fake timers make the time limits exact to the millisecond. A new
 * test module stands for a page reload, and a new ToastList for a dialog that opens.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PlatformConnection } from '@app/data/platform-connection';
import { ToastList } from './toast-list';
import { Toasts } from './toasts';

it('a toast stays visible while the mouse pointer is over it', () => {
  vi.useFakeTimers();
  const toasts = TestBed.inject(Toasts);
  toasts.info('Salvat', undefined, { timeOut: 1000 });
  // Has no time limit, so it must outlast the other toast.
  toasts.error('Rămâne', undefined, { timeOut: 0 });
  const [toast] = toasts.list();

  toasts.hold(toast!);
  // Far beyond the limit of 1000 ms, which must not run during the hold.
  vi.advanceTimersByTime(5000);
  expect(toasts.list()).toHaveLength(2);
  toasts.release(toast!);
  // Releasing starts the full time again: the toast is still there after 999 ms and gone after
  // 1000.
  vi.advanceTimersByTime(999);
  expect(toasts.list()).toHaveLength(2);
  vi.advanceTimersByTime(1);
  expect(toasts.list().map(({ text }) => text)).toEqual(['Rămâne']);
  vi.useRealTimers();
});

it('a toast with `afterReload` appears once, after the next reload', () => {
  TestBed.inject(Toasts).success('Gata', undefined, { afterReload: true });
  expect(TestBed.inject(Toasts).list()).toEqual([]);
  // The next `inject` creates a new Toasts, whose constructor reads the session storage as after a
  // reload.
  TestBed.resetTestingModule();
  expect(TestBed.inject(Toasts).list()).toMatchObject([{ kind: 'success', text: 'Gata' }]);
  TestBed.resetTestingModule();
  expect(TestBed.inject(Toasts).list()).toEqual([]);
});

it('screen readers announce a toast only once, even if it moves into a new dialog', () => {
  vi.useFakeTimers();
  const readFrom = () => {
    const list = TestBed.createComponent(ToastList);
    list.detectChanges();
    // Leaves out toasts with `aria-live="off"`, which were marked as read before this list was
    // created.
    const toasts = [...(list.nativeElement as Element).querySelectorAll('.message:not([aria-live=off]) p')];
    return toasts.map(({ textContent }) => textContent);
  };
  TestBed.inject(Toasts).info('Salvat');
  expect(readFrom()).toEqual(['Salvat']);
  // After this time "Salvat" counts as announced, so the next list reads only "Trimis".
  vi.advanceTimersByTime(1000);
  TestBed.inject(Toasts).info('Trimis');
  expect(readFrom()).toEqual(['Trimis']);
  // The read "Salvat" is replaced by a new toast at the end, hence the order below.
  TestBed.inject(Toasts).info('Salvat');
  expect(readFrom()).toEqual(['Trimis', 'Salvat']);
  vi.useRealTimers();
});

it('users who stay disconnected are advised to try another network', () => {
  vi.useFakeTimers();
  const status = signal('connecting');
  TestBed.configureTestingModule({ providers: [{ provide: PlatformConnection, useValue: { status } }] });
  const list = TestBed.createComponent(ToastList);
  const textAfter = (time: number) => {
    // The first call runs the effect that starts or clears the timers, the second renders the text
    // they set.
    list.detectChanges();
    vi.advanceTimersByTime(time);
    list.detectChanges();
    return (list.nativeElement as Element).textContent.trim();
  };
  expect(textAfter(3999)).toBe('');
  expect(textAfter(1)).toBe('Se restabilește conexiunea ...');
  // 3999 + 1 + 16,000 makes 20,000 ms, the delay of the second notice.
  expect(textAfter(16_000)).toBe('Fără conexiune. Încearcă altă rețea.');
  status.set('connected');
  expect(textAfter(0)).toBe('');
  vi.useRealTimers();
});
