import { TestBed } from '@angular/core/testing';
import { CONNECTION_LOST, Unanswered } from '@app/data/unanswered';
import { Toasts } from '@app/kit/toast/toasts';
import { PlatformError } from '@model/ddp/messages';
import { refusalNotice, refusalReason } from './user-action';

const again = 'Te rugăm să încerci din nou.';
const unknown = new Unanswered(CONNECTION_LOST);

it.each([
  ['a fault', new PlatformError(500, 'Internal server error'), `Nu s-a șters. ${again}`],
  ['a refusal', new PlatformError(400, 'Nu e al tău.'), 'Nu s-a șters. Nu e al tău.'],
  ['a lost answer', unknown, unknown.reason],
])('%s says what is known, and what helps', (_, error, text) => {
  const toasts = TestBed.inject(Toasts);
  TestBed.runInInjectionContext(() => refusalNotice('Nu s-a șters.'))(error);
  expect(toasts.list().map((toast) => toast.text)).toEqual([text]);
});

it('nothing stands over a lost answer as not done', () => {
  const toasts = TestBed.inject(Toasts);
  const tell = TestBed.runInInjectionContext(() => refusalReason('Eroare la trimitere!'));
  tell(unknown);
  tell(new PlatformError(400, 'Mesajul este prea lung'));
  expect(toasts.list().map(({ title, text }) => [title, text])).toEqual([
    ['Eroare', unknown.reason],
    ['Eroare la trimitere!', 'Mesajul este prea lung'],
  ]);
});
