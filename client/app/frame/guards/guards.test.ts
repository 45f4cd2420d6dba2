import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, RouterOutlet } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { CONNECTION_LOST } from '@app/data/connection-errors';
import { PlatformError } from '@model/ddp/messages';
import { authGuard, guardOpenPage } from './auth.guard';
import { deactivatedDoctorGuard } from './deactivated-doctor.guard';
import { latestQuestionGuard } from './latest-question.guard';
import { pendingChangesGuard } from './pending-changes.guard';
import { tokenLoginGuard } from './token-login.guard';

const canDeactivate = vi.fn();
const switchState = vi.fn();

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Screen {}

@Component({ selector: 'editor', template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Editor {
  canDeactivate = canDeactivate;
  switchState = switchState;
}

@Component({
  template: '<router-outlet />',
  imports: [RouterOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class Frame {}

/** What the server answers to each method. */
let answers: Record<string, (...args: unknown[]) => unknown>;
const call = vi.fn(async (method: string, ...args: unknown[]) => answers[method]?.(...args));
const refuse = (code: string | number) => () => {
  throw new PlatformError(code);
};

let router: Router;
let accounts: Accounts;

/** A client that keeps this user's login from an earlier visit. */
function start(userId?: string): void {
  if (userId) localStorage.setItem('login', JSON.stringify({ userId, token: 'stored' }));
  accounts = TestBed.inject(Accounts);
  router = TestBed.inject(Router);
  TestBed.runInInjectionContext(guardOpenPage);
  TestBed.createComponent(Frame);
}

async function open(url: string): Promise<string> {
  await router.navigateByUrl(url);
  return settled();
}

async function settled(): Promise<string> {
  await new Promise((resolve) => setTimeout(resolve, 5));
  TestBed.tick();
  await new Promise((resolve) => setTimeout(resolve, 5));
  return router.url;
}

beforeEach(() => {
  answers = {};
  vi.clearAllMocks();
  canDeactivate.mockReset();
  switchState.mockReset();
  localStorage.clear();
  TestBed.configureTestingModule({
    providers: [
      { provide: PlatformConnection, useValue: { call, callUnlessImpersonating: vi.fn() } },
      provideRouter([
        { path: 'conversations', component: Screen, canActivate: [authGuard] },
        {
          path: 'conversations/:questionId',
          component: Screen,
          canActivate: [latestQuestionGuard, authGuard],
        },
        {
          path: 'doctors/:doctorId',
          component: Screen,
          canActivate: [tokenLoginGuard, deactivatedDoctorGuard],
        },
        { path: 'profile', canActivate: [authGuard], children: [{ path: 'wallet', component: Screen }] },
        {
          path: 'editor',
          component: Editor,
          canActivate: [authGuard],
          canDeactivate: [pendingChangesGuard],
        },
        // `Screen` has no outlet, like a page that waits for its data.
        {
          path: 'waiting',
          component: Screen,
          children: [{ path: 'editor', component: Editor, canDeactivate: [pendingChangesGuard] }],
        },
        { path: ':state', outlet: 'modal', component: Screen },
        { path: '**', component: Screen },
      ]),
    ],
  });
});

describe('a page for signed-in users', () => {
  it('sends others to the login, which leads back', async () => {
    start();
    expect(await open('/conversations?filter=answeredByMe')).toBe(
      '/login?redirect=conversations%3Ffilter%3DansweredByMe',
    );
  });

  it.each([
    ['once the server refuses the stored login', refuse(403), '/login?redirect=profile%2Fwallet'],
    ['but not while the connection is broken', refuse(CONNECTION_LOST), '/profile/wallet'],
  ])('goes away %s', async (_when, login, expected) => {
    start('u1');
    expect(await open('/profile/wallet')).toBe('/profile/wallet');
    answers['login'] = login;
    await accounts.resume();
    expect(await settled()).toBe(expected);
  });

  it('is any page over which a patient writes to a doctor', async () => {
    start('u1');
    await open('/doctors/auto(modal:write-question)');
    answers['login'] = refuse(403);
    await accounts.resume();
    expect(await settled()).toBe('/login?redirect=doctors%2Fauto(modal:write-question)');
  });

  it('goes away when the login is refused while the page opens', async () => {
    start('u1');
    answers['login'] = refuse(403);
    answers['latestQuestionId'] = async (id) => {
      await accounts.resume();
      return id;
    };
    expect(await open('/conversations/q1')).toBe('/login?redirect=conversations%2Fq1');
  });

  it('asks once to be left when it holds unsaved changes', async () => {
    start('u1');
    await open('/editor');
    canDeactivate.mockReturnValue(false);
    answers['login'] = refuse(403);
    await accounts.resume();
    expect(await settled()).toBe('/editor');
    expect(canDeactivate).toHaveBeenCalledOnce();
  });

  it('leaves it to the screen where a logout leads', async () => {
    start('u1');
    await open('/conversations');
    await accounts.logout();
    expect(await settled()).toBe('/conversations');
  });
});

describe('a login link', () => {
  it('asks for no login when its user is signed in, and is none without the user', async () => {
    start('u1');
    await open('/conversations?token=once&uid=u1');
    await open('/doctors/overview?token=once');
    expect(call).not.toHaveBeenCalled();
  });

  it('signs its user in once, though the page leads to a newer one, and starts that page anew', async () => {
    start();
    const replace = vi.fn();
    vi.stubGlobal('location', { origin: location.origin, replace });
    answers['latestQuestionId'] = () => 'q2';
    answers['login'] = async () => {
      await new Promise((resolve) => setTimeout(resolve, 20));
      return { id: 'u1', token: 'new' };
    };
    expect(await open('/conversations/q1?token=once&uid=u1')).toBe('/conversations/q2?token=once&uid=u1');
    await vi.waitFor(() => expect(replace).toHaveBeenCalledWith('/conversations/q1'));
    const logins = call.mock.calls.filter(([method]) => method === 'login');
    expect(logins).toEqual([['login', { selector: { id: 'u1' }, token: 'once' }]]);
    vi.unstubAllGlobals();
  });

  it('signs in for the expired login that the device still holds', async () => {
    start('u1');
    vi.stubGlobal('location', { origin: location.origin, replace: vi.fn() });
    const link = '/doctors/auto?token=once&uid=u1';
    await open(link);
    answers['login'] = (credentials) =>
      'resume' in (credentials as object) ? refuse(403)() : { id: 'u1', token: 'new' };
    await accounts.resume();
    expect(await settled()).toBe(link);
    expect(accounts.userId()).toBe('u1');
    await vi.waitFor(() => expect(location.replace).toHaveBeenCalledWith('/doctors/auto'));
    vi.unstubAllGlobals();
  });

  it.each([
    ['/conversations?token=old&uid=u1', '/login?redirect=conversations%3Ftoken%3Dold%26uid%3Du1'],
    ['/doctors/auto?token=old&uid=u1', '/doctors/auto?token=old&uid=u1'],
  ])('%s that is refused ends on %s', async (link, expected) => {
    start();
    answers['login'] = refuse(403);
    expect(await open(link)).toBe(expected);
  });
});

it.each([
  ['its own id', () => 'q1', '/conversations/q1'],
  ['the id of a newer question', (id: unknown) => (id === 'q1' ? 'q2' : id), '/conversations/q2'],
  ['no id', () => undefined, '/not-found'],
  ['an error', refuse('500'), '/doctors/auto'],
])('a conversation for which the server gives %s', async (_answer, latestQuestionId, expected) => {
  start('u1');
  await open('/doctors/auto');
  answers['latestQuestionId'] = latestQuestionId;
  expect(await open('/conversations/q1')).toBe(expected);
});

it('a conversation opens without an answer when there is no page to stay on', async () => {
  start('u1');
  answers['latestQuestionId'] = refuse(CONNECTION_LOST);
  expect(await open('/conversations/q1')).toBe('/conversations/q1');
});

it("a deactivated doctor's page opens, then goes away, unless the user has left it", async () => {
  start();
  let answer: (isDeactivated: boolean) => void;
  answers['checkIfDoctorIsDeactivated'] = () => new Promise((resolve) => (answer = resolve));
  expect(await open('/doctors/d1')).toBe('/doctors/d1');
  answer!(true);
  expect(await settled()).toBe('/not-found');

  await open('/doctors/d1');
  await open('/doctors/overview');
  answer!(true);
  expect(await settled()).toBe('/doctors/overview');
});

it.each([
  [true, undefined, '/next'],
  [Promise.resolve(true), undefined, '/next'],
  [false, false, '/editor'],
  [false, true, '/next'],
])('a screen that answers %s, then %s, is left for %s', async (first, second, expected) => {
  start('u1');
  await open('/editor');
  canDeactivate.mockReturnValue(first);
  switchState.mockReturnValue(second);
  expect(await open('/next')).toBe(expected);
});

it('a screen that is not there yet holds nobody back', async () => {
  start('u1');
  await open('/waiting/editor');
  expect(await open('/next')).toBe('/next');
});
