import { TestBed } from '@angular/core/testing';
import type { Login } from '@model/contract/accounts';
import { PlatformError } from '@model/ddp/messages';
import { Accounts } from './accounts';
import { PlatformConnection } from './platform-connection';

it('a logout stands, though the stored login was still being renewed', async () => {
  const login: Login = { userId: 'u1', token: 'stored' };
  localStorage.setItem('login', JSON.stringify(login));
  let answer: (login: Login) => void;
  const call = async (method: string) =>
    method === 'login' ? new Promise<Login>((resolve) => (answer = resolve)) : undefined;
  TestBed.configureTestingModule({ providers: [{ provide: PlatformConnection, useValue: { call } }] });
  const accounts = TestBed.inject(Accounts);

  const resumed = accounts.resume();
  await accounts.logout();
  answer!(login);
  await resumed;
  expect(accounts.userId()).toBeNull();
  expect(localStorage.getItem('login')).toBeNull();
});

it('a stored login outlives a fault of the server, which is asked again', async () => {
  vi.useFakeTimers();
  const login: Login = { userId: 'u1', token: 'stored' };
  localStorage.setItem('login', JSON.stringify(login));
  const call = vi.fn().mockRejectedValueOnce(new PlatformError(500)).mockResolvedValueOnce(login);
  TestBed.configureTestingModule({ providers: [{ provide: PlatformConnection, useValue: { call } }] });
  const accounts = TestBed.inject(Accounts);
  const greet = vi.fn();
  accounts.onLogin(greet);

  const resumed = accounts.resume();
  await vi.runAllTimersAsync();
  await resumed;
  expect(greet).toHaveBeenCalledOnce();
  expect(accounts.userId()).toBe('u1');
  vi.useRealTimers();
});
