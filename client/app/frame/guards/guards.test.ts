/*
 * Runs the route guards inside a real Angular router, with a small table of routes, blank screens
 * and a stub in place of the server connection. A test puts the server's replies into `answers`,
 * calls `start`, and compares the URL that `open` or `settled` returns with the one the guards
 * should lead to. `start` has to come before `open`, because it assigns the `router` that both
 * helpers read. `beforeEach` resets replies, mocks and `localStorage`, but not the records in
 * `Users`.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router, RouterOutlet } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { Users } from '@app/data/collections';
import { CONNECTION_LOST } from '@app/data/connection-errors';
import { Toasts } from '@app/kit/toast/toasts';
import { PlatformError } from '@model/ddp/messages';
import { adminGuard } from './admin.guard';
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

/**
 * Server replies by method name. A method without an entry resolves with undefined.
 */
let answers: Record<string, (...args: unknown[]) => unknown>;
/**
 * Being async, it turns an exception thrown by a reply into a rejected promise. The reply is
 * looked up at each call, so a test can change it while a page is open.
 */
const call = vi.fn(async (method: string, ...args: unknown[]) => answers[method]?.(...args));
const refuse = (code: string | number) => () => {
  throw new PlatformError(code);
};

let router: Router;
let accounts: Accounts;

function start(userId?: string): void {
  // Stored before `Accounts` is injected, so that the login is already there when the service is
  // created. Without a `userId`, the test runs as a visitor.
  if (userId) localStorage.setItem('login', JSON.stringify({ userId, token: 'stored' }));
  accounts = TestBed.inject(Accounts);
  router = TestBed.inject(Router);
  TestBed.runInInjectionContext(guardOpenPage);
  // The router creates screens only inside an outlet; without one, `canDeactivate` guards would
  // get no component.
  TestBed.createComponent(Frame);
}

async function open(url: string): Promise<string> {
  await router.navigateByUrl(url);
  return settled();
}

/**
 * The first wait lets pending replies arrive, the tick runs the effects they trigger, and the
 * second wait lets navigations started by those effects finish. Replies that take longer than
 * these few milliseconds need `vi.waitFor`.
 */
async function settled(): Promise<string> {
  await new Promise((resolve) => setTimeout(resolve, 5));
  TestBed.tick();
  await new Promise((resolve) => setTimeout(resolve, 5));
  return router.url;
}

beforeEach(() => {
  answers = {};
  vi.clearAllMocks();
  // `clearAllMocks` only forgets recorded calls. `mockReset` also drops the return values set by
  // the previous test, so both mocks return undefined again.
  canDeactivate.mockReset();
  switchState.mockReset();
  localStorage.clear();
  // The wildcard route is last because the router takes the first match. It catches `/login`,
  // `/not-found` and `/next`, so redirects to them end in a completed navigation.
  TestBed.configureTestingModule({
    providers: [
      {
        provide: PlatformConnection,
        useValue: { call, callUnlessImpersonating: vi.fn(), session: () => undefined },
      },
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
        { path: 'control-panel', component: Screen, canActivate: [authGuard, adminGuard] },
        { path: 'profile', canActivate: [authGuard], children: [{ path: 'wallet', component: Screen }] },
        {
          path: 'editor',
          component: Editor,
          canActivate: [authGuard],
          canDeactivate: [pendingChangesGuard],
        },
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

describe('the login guard', () => {
  it('a page for signed-in users redirects visitors to the login', async () => {
    start();
    expect(await open('/conversations?filter=answeredByMe')).toBe(
      '/login?redirect=conversations%3Ffilter%3DansweredByMe',
    );
  });

  it.each([
    [
      'redirects to the login if the server refuses the stored login',
      refuse(403),
      '/login?redirect=profile%2Fwallet',
    ],
    ['stays open while the connection is broken', refuse(CONNECTION_LOST), '/profile/wallet'],
  ])('a page for signed-in users %s', async (_when, login, expected) => {
    start('u1');
    expect(await open('/profile/wallet')).toBe('/profile/wallet');
    // Set only after the page has opened, so the redirect has to come from watching the open page,
    // not from the route's guard during the first navigation.
    answers['login'] = login;
    await accounts.resume();
    expect(await settled()).toBe(expected);
  });

  it('a patient who is writing a question is sent to the login page when the stored login has expired', async () => {
    start('u1');
    // The `doctors/:doctorId` route has no `authGuard`, so the page alone is open to visitors.
    // Here the modal outlet is occupied too.
    await open('/doctors/auto(modal:write-question)');
    answers['login'] = refuse(403);
    await accounts.resume();
    expect(await settled()).toBe('/login?redirect=doctors%2Fauto(modal:write-question)');
  });

  it('a page redirects to the login if the server refuses the stored login while the page is loading', async () => {
    start('u1');
    answers['login'] = refuse(403);
    // The stored login is refused while `latestQuestionGuard` waits for this reply. Returning the
    // requested id lets that guard pass, so the redirect must come from the login check.
    answers['latestQuestionId'] = async (id) => {
      await accounts.resume();
      return id;
    };
    expect(await open('/conversations/q1')).toBe('/login?redirect=conversations%2Fq1');
  });

  it('when the stored login has expired, a user with unsaved changes can cancel the redirect to the login page', async () => {
    start('u1');
    await open('/editor');
    // `switchState` returns undefined after the reset, which the guard turns into false, so the
    // redirect is cancelled. The single recorded call shows that the screen is asked only once.
    canDeactivate.mockReturnValue(false);
    answers['login'] = refuse(403);
    await accounts.resume();
    expect(await settled()).toBe('/editor');
    expect(canDeactivate).toHaveBeenCalledOnce();
  });

  it('a user who logs out stays on the same page instead of being sent to the login page', async () => {
    start('u1');
    await open('/conversations');
    await accounts.logout();
    expect(await settled()).toBe('/conversations');
  });
});

it('a patient who logs in after an administrator’s logout is redirected from the control panel to the profile', async () => {
  Users.write('u1', { _id: 'u1', roles: ['patient'] });
  start('u1');
  await open('/login?redirect=control-panel');
  expect(await open('/control-panel')).toBe('/profile');
  expect(accounts.userId()).toBe('u1');
  Users.write('u1', undefined);
});

describe('login links', () => {
  it('a login link sends no login request if its user is already signed in, or if the link contains no user id', async () => {
    start('u1');
    await open('/conversations?token=once&uid=u1');
    await open('/doctors/overview?token=once');
    expect(call).not.toHaveBeenCalled();
  });

  it('a login link sends a single login request, even if a redirect runs the login code twice', async () => {
    Users.write('u2', { _id: 'u2', roles: ['patient'] });
    start('u2');
    const replace = vi.fn();
    vi.stubGlobal('location', { origin: location.origin, replace });
    answers['latestQuestionId'] = () => 'q2';
    answers['login'] = async () => {
      // Keeps the first login running while the redirect from `q1` to `q2` runs the guards again
      // with the same token, so `tokensUnderWay` has to hold back the second request.
      await new Promise((resolve) => setTimeout(resolve, 20));
      return { id: 'u1', token: 'new' };
    };
    expect(await open('/conversations/q1?token=once&uid=u1')).toBe('/conversations/q2?token=once&uid=u1');
    // The 20 ms reply and the 100 ms `RELOAD_DELAY` outlast `open`. The target is the page of the
    // first guard run, `q1`, without `token` and `uid`.
    await vi.waitFor(() => expect(replace).toHaveBeenCalledWith('/conversations/q1'));
    const logins = call.mock.calls.filter(([method]) => method === 'login');
    expect(logins).toEqual([['login', { selector: { id: 'u1' }, token: 'once' }]]);
    vi.unstubAllGlobals();
  });

  it('a login link signs its user in again after the stored login has expired', async () => {
    start('u1');
    vi.stubGlobal('location', { origin: location.origin, replace: vi.fn() });
    const link = '/doctors/auto?token=once&uid=u1';
    // `followLoginLink` keeps the token in the URL until the user's record has loaded. This test
    // provides no record, so the token is still there when the stored login is refused.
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
    [
      'the login page if the linked page requires a login',
      '/conversations?token=old&uid=u1',
      '/login?redirect=conversations%3Ftoken%3Dold%26uid%3Du1',
    ],
    ['a public page without a login', '/doctors/auto?token=old&uid=u1', '/doctors/auto?token=old&uid=u1'],
  ])('an expired login link opens %s', async (_page, link, expected) => {
    start();
    answers['login'] = refuse(403);
    expect(await open(link)).toBe(expected);
  });

  it.each([
    ['an expired login link', 403, 'Linkul nu mai este valabil'],
    ['a temporary error', 500, 'Autentificarea a fost întreruptă. Încearcă din nou.'],
  ])('after %s, a message says why nobody was logged in', async (_cause, code, message) => {
    start();
    const warn = vi.spyOn(TestBed.inject(Toasts), 'warning');
    answers['login'] = refuse(code);
    await open('/doctors/auto?token=once&uid=u1');
    expect(warn).toHaveBeenCalledExactlyOnceWith(message);
  });
});

// Each row gives the role, the latest question's id, the paid questions and the expected URL. For
// a doctor with latest `q2` and nothing paid, viewing is allowed but `isPaid` is false, so `q1`
// opens. With `q2` paid, both checks hold and the guard redirects to `q2`.
it.each([
  [
    'a doctor can open an answered question while its follow-up is unpaid',
    'doctor',
    'q2',
    [],
    '/conversations/q1',
  ],
  [
    'a doctor can open an answered question whose follow-up is for a colleague',
    'doctor',
    'colleague',
    ['colleague'],
    '/conversations/q1',
  ],
  [
    'a visitor logs in before a redirect to a follow-up',
    undefined,
    'q2',
    ['q2'],
    '/login?redirect=conversations%2Fq1',
  ],
  ['a doctor is redirected to a paid follow-up', 'doctor', 'q2', ['q2'], '/conversations/q2'],
  ['a patient is redirected to an unpaid follow-up', 'patient', 'q2', [], '/conversations/q2'],
  ['a paid question opens if its follow-up was deleted', 'patient', undefined, ['q1'], '/conversations/q1'],
] as const)('%s', async (_rule, role, latestId, paid: readonly unknown[], expected) => {
  if (role) Users.write('u1', { _id: 'u1', roles: [role] });
  start(role && 'u1');
  answers['latestQuestionId'] = () => latestId;
  answers['isQuestionPaid'] = (id) => paid.includes(id);
  // Only `q2` may be viewed. Any other id throws, which the guard counts as a no, so `colleague`
  // leads to `q1` although it is paid.
  answers['currentDoctorCanViewConversation'] = (id) => id === 'q2' || refuse(403)();
  expect(await open('/conversations/q1')).toBe(expected);
  Users.write('u1', undefined);
});

it.each([
  ['a conversation opens if the URL contains its latest question', () => 'q1', '/conversations/q1'],
  ["the URL of a conversation that doesn't exist redirects to an error page", () => undefined, '/not-found'],
  ['when a conversation fails to load, the user stays on the previous page', refuse('500'), '/doctors/auto'],
])('%s', async (_rule, latestQuestionId, expected) => {
  start('u1');
  // This earlier navigation sets `router.navigated`, so a failing guard returns false and the page
  // stays. In the next test nothing has been opened before, so an error lets the requested page
  // open.
  await open('/doctors/auto');
  answers['latestQuestionId'] = latestQuestionId;
  expect(await open('/conversations/q1')).toBe(expected);
});

it("if the server can't be reached, a bookmark of a conversation opens a loading screen, not an error page", async () => {
  start('u1');
  answers['latestQuestionId'] = refuse(CONNECTION_LOST);
  expect(await open('/conversations/q1')).toBe('/conversations/q1');
});

it('the page of a deactivated doctor redirects to an error page', async () => {
  start();
  let answer: (isDeactivated: boolean) => void;
  // Holds the reply back until the test calls `answer`, because the page is expected to open
  // without waiting for it.
  answers['checkIfDoctorIsDeactivated'] = () => new Promise((resolve) => (answer = resolve));
  expect(await open('/doctors/d1')).toBe('/doctors/d1');
  answer!(true);
  expect(await settled()).toBe('/not-found');

  await open('/doctors/d1');
  await open('/doctors/overview');
  answer!(true);
  expect(await settled()).toBe('/doctors/overview');
});

// Each row gives the results of `canDeactivate` and `switchState`. In the last one, false is
// followed by true, so the guard lets the user leave; in the third, false is followed by false and
// the URL stays `/editor`.
it.each([
  ['opens the link if the page has no unsaved changes', true, undefined, '/next'],
  ['waits for the check for unsaved changes, then opens the link', Promise.resolve(true), undefined, '/next'],
  ['does not open the link while the page has unsaved changes', false, false, '/editor'],
  ['opens the link despite unsaved changes if the page can close its form first', false, true, '/next'],
])('clicking a link on an editing page %s', async (_when, first, second, expected) => {
  start('u1');
  await open('/editor');
  canDeactivate.mockReturnValue(first);
  switchState.mockReturnValue(second);
  expect(await open('/next')).toBe(expected);
});

it('the user can leave a page that is still loading', async () => {
  start('u1');
  // `Screen` has no outlet for its child route, so `Editor` is never created and
  // `pendingChangesGuard` receives null.
  await open('/waiting/editor');
  expect(await open('/next')).toBe('/next');
});
