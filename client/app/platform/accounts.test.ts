/*
 * Checks that a logout during the renewal of a stored login leaves nobody logged in and nothing
 * stored.
 */
import { TestBed } from '@angular/core/testing';
import type { Login } from '@model/contract/accounts';
import { Accounts } from './accounts';
import { PlatformConnection } from './platform-connection';

it('a logout stands, though the stored login was still being renewed', async () => {
  const login: Login = { userId: 'u1', token: 'stored' };
  localStorage.setItem('login', JSON.stringify(login));
  // Resolves the pending login call, so that the test decides when the server's answer arrives.
  let answer: (login: Login) => void;
  const call = async (method: string) =>
    method === 'login' ? new Promise<Login>((resolve) => (answer = resolve)) : undefined;
  TestBed.configureTestingModule({ providers: [{ provide: PlatformConnection, useValue: { call } }] });
  const accounts = TestBed.inject(Accounts);

  const resumed = accounts.resume();
  await accounts.logout();
  // The answer comes after the logout, and `resume` must finish before the checks, or a late login
  // would go unnoticed.
  answer!(login);
  await resumed;
  expect(accounts.userId()).toBeNull();
  expect(localStorage.getItem('login')).toBeNull();
});
