/*
 * Checks that drafts stay with their writer through logins, logouts, impersonation and changes in
 * other tabs, and at which moments `keepDraft` saves. The tests switch users by setting the
 * signals of a fake `Accounts`. Timers are fake, so typing pauses pass at once. `TestBed.tick()`
 * runs the effect in `keepDraft`; where a test leaves it out, the text must arrive by another
 * route.
 */
import { createEnvironmentInjector, EnvironmentInjector, runInInjectionContext, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Accounts } from '@app/data/accounts';
import { Drafts, keepDraft } from './drafts';
import { leaveOlderDraftsTo } from './older-drafts';

const userId = signal<string | null>('ana');
const isImpersonating = signal(false);

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  userId.set('ana');
  isImpersonating.set(false);
  const user = () => userId() && { emails: [{ address: `${userId()}@example.org` }] };
  const accounts = { userId, isImpersonating, user };
  TestBed.configureTestingModule({ providers: [{ provide: Accounts, useValue: accounts }] });
});
afterEach(() => vi.useRealTimers());

test('on a shared device, users see only their own drafts', () => {
  const drafts = TestBed.inject(Drafts);
  drafts.write('d1-q', { title: 'Tuse' });
  expect(drafts.read('d1-q')).toEqual({ title: 'Tuse' });
  // This key is neither registered nor shaped like the key of an older draft, so `read` must
  // ignore it although its text is valid.
  localStorage.setItem('foreign', '{"title":"No draft"}');
  expect(drafts.read('foreign')).toBeUndefined();

  userId.set(null);
  expect(drafts.read('d1-q')).toBeUndefined();
  userId.set('ana');
  expect(drafts.read('d1-q')).toEqual({ title: 'Tuse' });

  userId.set('ion');
  expect(drafts.read('d1-q')).toBeUndefined();
  // Ion's first read has moved Ana's draft to a key of her own, which frees `d1-q` for his text.
  expect(localStorage.getItem('d1-q')).toBeNull();
  drafts.write('d1-q', { title: 'Febră' });
  for (const [writer, title] of [
    ['ana', 'Tuse'],
    ['ion', 'Febră'],
  ]) {
    // Each switch puts one user's drafts aside and brings back the other's, so both can use the
    // same key.
    userId.set(writer!);
    expect(drafts.read('d1-q')).toEqual({ title });
  }
});

test("as soon as a user opens any draft, the device's drafts without an owner are assigned to that user", () => {
  // Both keys have the shape of older drafts: one ends in `-q`, the other has 17 word characters.
  localStorage.setItem('d1-q', '{"title":"Tuse"}');
  localStorage.setItem('AbCdEfGhIjKlMnOpQ', '{"answer":"Ceai."}');
  const drafts = TestBed.inject(Drafts);
  // This read registers both keys for Ana, including the one that she hasn't opened.
  expect(drafts.read('d1-q')).toEqual({ title: 'Tuse' });
  userId.set('ion');
  expect(drafts.read('AbCdEfGhIjKlMnOpQ')).toBeUndefined();
  userId.set('ana');
  expect(drafts.read('AbCdEfGhIjKlMnOpQ')).toEqual({ answer: 'Ceai.' });
});

test('`leaveOlderDraftsTo` assigns drafts without an owner to the user with the given e-mail address', () => {
  localStorage.setItem('d1-q', '{"title":"Tuse"}');
  leaveOlderDraftsTo('ana@example.org');
  const drafts = TestBed.inject(Drafts);
  userId.set('ion');
  expect(drafts.read('d1-q')).toBeUndefined();
  drafts.write('d1-q', { title: 'Febră' });
  // The older draft already has an owner by now, so this second call must not take it from Ana.
  leaveOlderDraftsTo('ion@example.org');
  userId.set('ana');
  expect(drafts.read('d1-q')).toEqual({ title: 'Tuse' });
});

test("acting as another user doesn't change an administrator's own drafts", () => {
  const drafts = TestBed.inject(Drafts);
  drafts.write('chat', { text: 'Revin imediat' });
  isImpersonating.set(true);
  userId.set('ion');
  // While impersonating, drafts go to session storage, so `chat` in local storage is out of sight.
  drafts.write('d1-q', { title: 'Tuse' });
  expect([drafts.read('d1-q'), drafts.read('chat')]).toEqual([{ title: 'Tuse' }, undefined]);
  isImpersonating.set(false);
  userId.set('ana');
  expect([drafts.read('d1-q'), drafts.read('chat')]).toEqual([undefined, { text: 'Revin imediat' }]);
});

test("`remove` doesn't delete a draft if another tab has changed the draft in the meantime", () => {
  const drafts = TestBed.inject(Drafts);
  drafts.write('d1-q', { title: 'Tuse' });
  // Writes past `Drafts`, as another tab would, so the text differs from the one that `Drafts`
  // last saw.
  localStorage.setItem('d1-q', '{"title":"Febră"}');
  drafts.remove('d1-q');
  // This read makes the new text the last one seen, which is why the next `remove` succeeds.
  expect(drafts.read('d1-q')).toEqual({ title: 'Febră' });
  drafts.remove('d1-q');
  expect(drafts.read('d1-q')).toBeUndefined();
});

test('a draft is saved after a pause in typing, and when the user leaves the page', () => {
  const record = signal<object | undefined>(undefined);
  const drafts = TestBed.inject(Drafts);
  TestBed.runInInjectionContext(() => keepDraft(() => 'd1-q', record));
  const type = (text: string) => {
    record.set({ text });
    TestBed.tick();
  };
  // The first record is only the starting point for comparison, so it isn't saved however long the
  // pause.
  type('');
  vi.advanceTimersByTime(5000);
  expect(drafts.read('d1-q')).toBeUndefined();

  type('a');
  vi.advanceTimersByTime(2000);
  type('ab');
  // 4000 ms have passed since `a`, but only 2000 ms since `ab`, and the pause must last 3000 ms.
  vi.advanceTimersByTime(2000);
  expect(drafts.read('d1-q')).toBeUndefined();
  // The progress of an upload creates the same draft again.
  type('ab');
  // The equal record didn't restart the timer: 2000 + 1000 ms completes the pause.
  vi.advanceTimersByTime(1000);
  expect(drafts.read('d1-q')).toEqual({ text: 'ab' });

  type('abc');
  // When the record disappears, the pending text is saved at once, without a pause.
  record.set(undefined);
  TestBed.tick();
  expect(drafts.read('d1-q')).toEqual({ text: 'abc' });
  drafts.remove('d1-q');
  vi.advanceTimersByTime(5000);
  expect(drafts.read('d1-q')).toBeUndefined();

  type('d');
  document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
  expect(drafts.read('d1-q')).toEqual({ text: 'd' });
  // There is no tick here: the `pagehide` listener must read the form itself.
  record.set({ text: 'de' });
  dispatchEvent(new Event('pagehide'));
  expect(drafts.read('d1-q')).toEqual({ text: 'de' });

  record.set({ text: 'def' });
  // The `input` event hands over the text without the effect, and destroying the injector then
  // saves it.
  dispatchEvent(new Event('input'));
  TestBed.resetTestingModule();
  expect(localStorage.getItem('d1-q')).toBe('{"text":"def"}');
});

test('a draft typed just before a logout is saved for the user who logged out, not for the next user', () => {
  for (const next of [null, 'ion']) {
    userId.set('ana');
    const record = signal({ text: '' });
    // A child injector plays the screen, so it can be destroyed while `Drafts` lives on.
    const screen = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    runInInjectionContext(screen, () => keepDraft(() => 'd1-q', record));
    TestBed.tick();
    record.set({ text: 'Mă doare' });
    TestBed.tick();
    userId.set(next);
    // This makes Ion the owner of the register, so Ana's late text must go to the drafts put aside
    // for her.
    if (next) TestBed.inject(Drafts).write('d2-q', { text: 'Al meu' });
    screen.destroy();
    userId.set('ana');
    expect(TestBed.inject(Drafts).read('d1-q')).toEqual({ text: 'Mă doare' });
    TestBed.inject(Drafts).remove('d1-q');
  }
});

test('a discarded draft is not saved again when the screen closes', () => {
  const record = signal({ text: '' });
  const drafts = TestBed.inject(Drafts);
  const draft = TestBed.runInInjectionContext(() => keepDraft(() => 'd1-q', record));
  TestBed.tick();
  for (const text of ['a', 'ab']) {
    record.set({ text });
    TestBed.tick();
    // Only `a` gets its full pause. `ab` is still unsaved when the draft is discarded, and closing
    // would otherwise save it.
    if (text === 'a') vi.advanceTimersByTime(3000);
  }
  expect(drafts.read('d1-q')).toEqual({ text: 'a' });
  draft.discard();
  TestBed.resetTestingModule();
  expect(localStorage.getItem('d1-q')).toBeNull();
});
