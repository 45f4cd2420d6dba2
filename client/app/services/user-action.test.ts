/*
 * Checks how failed actions are reported and how clicks are queued. Handlers and actions are
 * created in an injection context and then called outside it, and the results are read from the
 * list in `Toasts`. The tests for running actions use `work`, which leaves each promise open until
 * the test ends it, so the state between click and result can be checked.
 */
import { TestBed } from '@angular/core/testing';
import { CONNECTION_LOST, ConnectionError } from '@app/data/connection-errors';
import { Toasts } from '@app/kit/toast/toasts';
import { PlatformError } from '@model/ddp/messages';
import { optimisticValue } from './optimistic-value';
import { errorToast, errorReasonToast, userAction } from './user-action';

const again = 'Te rugăm să încerci din nou.';
const unknown = new ConnectionError(CONNECTION_LOST);

it.each([
  ['advises to try again', new PlatformError(500, 'Internal server error'), `Nu s-a șters. ${again}`],
  ['says why the server refused it', new PlatformError(400, 'Nu e al tău.'), 'Nu s-a șters. Nu e al tău.'],
  ['advises to check the result if the connection was lost', unknown, unknown.reason],
])('the error message of a failed action %s', (_, error, text) => {
  const toasts = TestBed.inject(Toasts);
  TestBed.runInInjectionContext(() => errorToast('Nu s-a șters.'))(error);
  expect(toasts.list().map((toast) => toast.text)).toEqual([text]);
});

it('an error message has a specific title if the server refused the request, and a general one otherwise', () => {
  const toasts = TestBed.inject(Toasts);
  const tell = TestBed.runInInjectionContext(() => errorReasonToast('Eroare la trimitere!'));
  tell(unknown);
  tell(new PlatformError(400, 'Mesajul este prea lung'));
  expect(toasts.list().map(({ title, text }) => [title, text])).toEqual([
    ['Eroare', unknown.reason],
    ['Eroare la trimitere!', 'Mesajul este prea lung'],
  ]);
});

/**
 * `begun` records the order in which runs start. `end` settles the oldest run that is still open:
 * it rejects with the given error, or resolves without one.
 */
function work() {
  const begun: string[] = [];
  const ends: ((error?: Error) => void)[] = [];
  const run = (about: string) =>
    new Promise<void>((resolve, reject) => {
      begun.push(about);
      ends.push((error) => (error ? reject(error) : resolve()));
    });
  return { begun, run, end: (error?: Error) => ends.shift()!(error) };
}
/**
 * Waits for a new task, so that all pending promise callbacks, including the start of the next
 * queued click, have run.
 */
const pause = () => new Promise((resolve) => setTimeout(resolve));

it('while an action is running for an item, more clicks for this item are ignored', async () => {
  const { begun, run, end } = work();
  const hide = TestBed.runInInjectionContext(() => userAction(run, 'Nu s-a ascuns.'));
  void hide('a');
  void hide('a');
  void hide('b');
  const last = hide('b');
  // The second click for "a" gets the promise of the first. The clicks for "b" differ from the
  // latest one, so one of them is queued and the other joins it.
  expect(begun).toEqual(['a']);
  expect([hide.isDoing('a'), hide.isDoing('b'), hide.isDoing('c')]).toEqual([true, true, false]);
  // A failed run must not block the queue: the error is caught and shown, and then "b" starts.
  end(new PlatformError(500, 'x'));
  await pause();
  expect(begun).toEqual(['a', 'b']);
  end();
  await last;
  expect(hide.isBusy()).toBe(false);
  // Repeated arguments are ignored only while something runs or waits, so this click starts at
  // once.
  void hide('b');
  expect(begun).toEqual(['a', 'b', 'b']);
});

it('an action calls its error handler if the server refuses the request, but not if the response is lost', async () => {
  const refusals: unknown[] = [];
  const remove = TestBed.runInInjectionContext(() =>
    userAction(
      (_id: string, error: Error) => Promise.reject(error),
      ({ reason }, id) => refusals.push([reason, id]),
    ),
  );
  await remove('a', new PlatformError(400, 'Nu e al tău.'));
  await remove('b', unknown);
  expect(refusals).toEqual([['Nu e al tău.', 'a']]);
  expect(TestBed.inject(Toasts).list()).toMatchObject([{ text: unknown.reason }]);
});

it("a user's choice is visible before it is saved, and undone if the server refuses it", async () => {
  const { run, end } = work();
  let stored = 'PFA';
  const choice = TestBed.runInInjectionContext(() => optimisticValue(() => stored, 'Nu s-a schimbat.'));
  const { list } = TestBed.inject(Toasts);
  const saved = [choice.save('SRL', run('SRL')), choice.save('PFI', run('PFI'))];
  // This ends the save of "SRL". The newer choice "PFI" is still being saved, so it stays visible
  // and the older refusal shows no toast.
  end(new PlatformError(500, 'x'));
  await saved[0];
  expect([choice.value(), list().length]).toEqual(['PFI', 0]);
  stored = 'PFI';
  end();
  await saved[1];
  expect(choice.value()).toBe('PFI');

  const refused = choice.save('SRL', run('SRL'));
  expect(choice.value()).toBe('SRL');
  // No newer choice exists this time, so the value falls back to the stored "PFI" and one toast
  // appears.
  end(new PlatformError(500, 'x'));
  await refused;
  expect([choice.value(), list().length]).toEqual(['PFI', 1]);

  const lost = choice.save('SRL', run('SRL'));
  stored = 'SRL';
  // After a lost connection the stored value decides, here "SRL", and the number of toasts stays
  // at 1.
  end(new ConnectionError(CONNECTION_LOST));
  await lost;
  expect([choice.value(), list().length]).toEqual(['SRL', 1]);
});
