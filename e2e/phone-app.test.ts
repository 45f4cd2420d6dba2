/*
 * Runs the web app in an ordinary browser and makes it behave as if it were inside the phone app.
 * Before each test, a script is registered that runs ahead of the page's own code, defines
 * window.cordova and records in window.opened what the in-app browser was asked to open. Some
 * tests register further scripts, several of which extend the same cordova object and so need it
 * to exist already. The tests then click as a user would and check opened, the address bar or the
 * platform's data. These scripts run again on every page load, so opened starts empty after a
 * reload.
 */
import { FlagTypes } from '../model/tables/feature-flags';
import { demoId } from '../platform/demo/demo-values';
import { expect, test, userOf } from './fixtures';

test.describe('In the phone app', () => {
  test.beforeEach(({ page }) =>
    // Imitate the app's plugins, which are ready after a second, and its in-app browser.
    page.addInitScript(() => {
      const opened: unknown[] = [];
      // Nothing is really opened. The listeners are stored beside the address so that a test can
      // later fire an event of the in-app browser itself, as the Google login test does with
      // loadstart.
      const open = (address: string, target: string) => {
        const listeners: Record<string, (event: { url: string }) => void> = {};
        opened.push({ address, target, listeners });
        return {
          // Keeps one listener per event name, so a second registration for the same event
          // replaces the first.
          addEventListener: (event: string, listener: () => void) => (listeners[event] = listener),
          // Closing reports exit at once, within the call, if the app has registered a listener
          // for it.
          close: () => listeners['exit']?.({ url: '' }),
        };
      };
      Object.assign(window, { opened, cordova: { platformId: 'android', InAppBrowser: { open } } });
      let isReady = false;
      // Keeps the browser's own method before the next statement replaces it. It has to stay bound
      // to document, because a detached call would throw.
      const add = document.addEventListener.bind(document);
      document.addEventListener = (event: string, listener: never, ...options: never[]) => {
        // In Cordova, a listener added after deviceready still gets called, whereas a plain DOM
        // event would be missed. The timeout keeps the call asynchronous, and the listener gets no
        // event object.
        if (event === 'deviceready' && isReady) setTimeout(listener);
        else add(event, listener, ...options);
      };
      setTimeout(() => {
        // Set before the event is dispatched: a deviceready listener that adds another one during
        // the dispatch then takes the timeout path. Otherwise the new listener would wait for an
        // event that has already passed.
        isReady = true;
        document.dispatchEvent(new Event('deviceready'));
      }, 1000);
    }),
  );

  test('a file opens outside the app, in the phone’s browser', async ({ page, platform, signIn }) => {
    // The file's address contains the question's id, so the test looks for a question whose first
    // file is the ECG image instead of relying on a fixed id.
    const { _id } = platform.data.questions.findOne(({ files }) => files?.[0]?.uuid === 'ekg.png')!;
    await signIn('patient');
    await page.goto(`/conversations/${_id}`);
    await page.locator('attachment-grid button').first().click();
    await page.getByRole('dialog').getByRole('link', { name: 'Descarcă' }).click();
    // Returns undefined as long as nothing was opened, which is why the first check below polls.
    const latest = () =>
      page.evaluate(() =>
        (window as never as { opened: { address: string; target: string }[] }).opened.at(-1),
      );
    const address = `${platform.rootUrl}media/questions/default/${_id}/ekg.png`;
    await expect.poll(latest).toMatchObject({ target: '_system', address });

    // This link is added outside Angular's templates and has no target, so it must be caught by
    // something that handles links anywhere in the page.
    await page.evaluate(() => {
      document.body.insertAdjacentHTML('beforeend', '<a id="site" href="https://example.org/">Site</a>');
      document.getElementById('site')!.click();
    });
    expect(await latest()).toMatchObject({ address: 'https://example.org/', target: '_blank' });
  });

  test('a link to a video call opens the call inside the app', async ({ page, platform, signIn }) => {
    await signIn('patient');
    await page.goto('/conversations');
    // The link points to the platform's own address and asks for a new window. The app must
    // instead go to that route in place and keep the query.
    await page.evaluate((url) => {
      document.body.insertAdjacentHTML('beforeend', `<a id="call" target="_blank" href="${url}">Apel</a>`);
      document.getElementById('call')!.click();
    }, `${platform.rootUrl}video-meeting/room?question=1`);
    await expect(page).toHaveURL('/video-meeting/room?question=1');
    expect(await page.evaluate(() => (window as never as { opened: unknown[] }).opened)).toEqual([]);
  });

  test('Android’s network events reach the app', async ({ page }) => {
    // Adds to the cordova object from beforeEach and must not replace it, or platformId and
    // InAppBrowser would be gone.
    await page.addInitScript(() => {
      const fired: string[] = [];
      const fireWindowEvent = (type: string) => fired.push(type);
      Object.assign((window as never as { cordova: object }).cordova, { fired, fireWindowEvent });
    });
    await page.goto('/login');
    // The page has to be loaded by now, since the browser reports the change of connection to open
    // pages only.
    await page.context().setOffline(true);
    await page.context().setOffline(false);
    const fired = () => page.evaluate(() => (window as never as { cordova: { fired: [] } }).cordova.fired);
    // The exact list also fails if an event is passed on twice or in the wrong order.
    await expect.poll(fired).toEqual(['offline', 'online']);
  });

  test('the phone’s Facebook plugin signs in without opening a page', async ({ page, platform }) => {
    const { emails } = userOf(platform, 'patient');
    // The identity has the e-mail address of the existing patient, so the login can lead to that
    // account instead of a sign-up.
    const identity = { id: 'maria', email: emails![0]!.address };
    const accessToken = platform.services.socialLogins.issueCode('facebook', identity, identity.id);
    await page.addInitScript(
      (authResponse) => {
        const login = (_permissions: string[], success: (answer: object) => void) => {
          Object.assign(window, { isAsked: true });
          // The answer takes four seconds so that the second click below happens while the first
          // request is still pending.
          setTimeout(() => success({ authResponse }), 4000);
        };
        Object.assign(window, { facebookConnectPlugin: { login } });
      },
      { accessToken, expiresIn: '5184000', userID: identity.id },
    );
    await page.goto('/login');
    const button = page.getByRole('button', { name: 'Continuă cu Facebook' });
    await button.click();
    await page.waitForFunction(() => 'isAsked' in window);
    // Forced, because Playwright would otherwise wait for the button to become clickable, and the
    // impatient second click would come too late.
    await button.click({ force: true });
    await expect(page.getByRole('button', { name: 'Login' })).toHaveCount(0);
    expect(await page.evaluate(() => (window as never as { opened: unknown[] }).opened)).toEqual([]);
  });

  test('a user who restarts an interrupted sign-up with Apple finds the name filled in', async ({
    page,
    platform,
  }) => {
    const { socialLogins } = platform.services;
    // One token for each call of the plugin: the first call answers with index 0, later ones with
    // index 1. Both belong to the same Apple identity.
    const tokens = [1, 2].map(() => socialLogins.issueCode('apple', { id: 'ioana' }, 'ioana'));
    await page.addInitScript((identityTokens) => {
      const signin = (_options: object, success: (answer: object) => void) => {
        // Apple tells an app the user's name only at the first authorization. The flag is in
        // localStorage because it must outlast the reloads, unlike variables of this script.
        const isTold = localStorage.getItem('is-told');
        localStorage.setItem('is-told', 'yes');
        const fullName = isTold ? {} : { givenName: 'Ioana', familyName: 'Munteanu' };
        success({ identityToken: identityTokens[isTold ? 1 : 0], user: 'ioana', fullName });
      };
      const badge = { clear: () => undefined };
      // Read at every page load, so the test can turn the Android phone into an iPhone by storing
      // a value and reloading.
      const platformId = sessionStorage.getItem('platformId') ?? 'android';
      Object.assign((window as never as { cordova: object }).cordova, {
        platformId,
        plugins: { notification: { badge }, SignInWithApple: { signin } },
      });
    }, tokens);
    const button = page.getByRole('button', { name: 'Continuă cu Apple' });
    await page.goto('/login');
    await button.click();
    const opened = () => page.evaluate(() => (window as never as { opened: unknown[] }).opened.length);
    // On Android the Apple login goes through the in-app browser, although the plugin is defined
    // there too.
    await expect.poll(opened).toBe(1);

    await page.evaluate(() => sessionStorage.setItem('platformId', 'ios'));
    await page.reload();
    // In the second round the plugin returns an empty name, so the filled fields prove that the
    // app kept the name from the first round across the reload.
    for (const time of ['at the first login', 'after a reload during the sign-up']) {
      await test.step(time, async () => {
        await button.click();
        await expect(page.getByLabel('Prenume')).toHaveValue('Ioana');
        await expect(page.getByLabel('Nume de familie')).toHaveValue('Munteanu');
        await page.reload();
      });
    }
    expect(await opened()).toBe(0);
  });

  test('a login plugin that never responds doesn’t block other logins', async ({ page }) => {
    await page.addInitScript(() =>
      Object.assign(window, { facebookConnectPlugin: { login: () => undefined } }),
    );
    await page.goto('/login');
    const other = page.getByRole('button', { name: 'Continuă', exact: true });
    await page.getByRole('button', { name: 'Continuă cu Facebook' }).click();
    await expect(other).toHaveClass(/disabled/);
    // The button is released only some time after the user returns to the page, so the click is
    // repeated until it works. The short inner timeout leaves room for new attempts.
    await expect(async () => {
      await page.getByPlaceholder('Adresă de e-mail').click();
      await expect(other).not.toHaveClass(/disabled/, { timeout: 1000 });
    }).toPass();
    await expect(page.getByText('Autentificarea a fost întreruptă')).toBeVisible();
  });

  test('a Google login in the in-app browser signs the user in to the app', async ({ context, page }) => {
    await page.goto('/login');
    await page.getByRole('button', { name: 'Continuă cu Google' }).click();
    // The init script belongs to the first page only, so this second page behaves like a normal
    // browser without cordova.
    const inAppBrowser = await context.newPage();
    const address = await page.waitForFunction(
      () => (window as never as { opened: { address: string }[] }).opened[0]?.address,
    );
    await inAppBrowser.goto((await address.jsonValue())!);
    // Starts waiting before the click, because the redirect could otherwise arrive unnoticed. Its
    // location header holds the address that leads back to the app.
    const wayBack = inAppBrowser.waitForResponse((response) => response.status() === 303);
    await inAppBrowser.getByRole('button', { name: 'Pacient cunoscut' }).click();
    await page.evaluate(
      (url) => {
        interface Opened {
          listeners: { loadstart(event: object): void };
        }
        // Reports the redirect's address as the in-app browser does when it starts loading a page.
        // The app must have registered its loadstart listener by then.
        (window as never as { opened: Opened[] }).opened[0]!.listeners.loadstart({ url });
      },
      await (await wayBack).headerValue('location'),
    );
    await expect(page.getByRole('button', { name: 'Login' })).toHaveCount(0);
  });

  test('a patient who refuses the camera can join a video consultation', async ({ page, signIn }) => {
    await page.addInitScript(() => {
      const names = { CAMERA: 'camera', RECORD_AUDIO: 'microphone', MODIFY_AUDIO_SETTINGS: 'settings' };
      // A request fails as a whole if it includes the camera: camera and microphone together are
      // refused, the microphone alone is granted.
      const requestPermissions = (needed: string[], answer: (held: object) => void) =>
        answer({ hasPermission: !needed.includes('camera') });
      const checkPermission = (needed: string, answer: (held: object) => void) =>
        requestPermissions([needed], answer);
      Object.assign((window as never as { cordova: object }).cordova, {
        plugins: { permissions: { ...names, checkPermission, requestPermissions } },
      });
    });
    await signIn('patient');
    await page.goto('/video-meeting/room');
    await page.getByRole('button', { name: 'Intră doar cu microfonul' }).click();
    await expect(page.frameLocator('iframe').getByRole('button', { name: 'Intră în apel' })).toBeVisible();
  });

  test('a doctor who declines to rate the app can send feedback', async ({ page, platform, signIn }) => {
    platform.data.flags.update(demoId(FlagTypes.DOCTOR_APP_REVIEW.label), { active: true });
    await signIn('doctor');
    await page.goto(`/conversations/${demoId('tensiune')}`);
    await page.getByRole('button', { name: /Cere clarificări/ }).click();
    await page.getByRole('textbox').first().fill('Ce pastile ia?');
    await page.getByRole('button', { name: 'Nu', exact: true }).click();
    await page.locator('#acceptQuestionButton').click();

    const prompt = page.getByRole('dialog');
    await expect(prompt).toHaveAccessibleName(/Evaluare aplicație/);
    await prompt.getByRole('button', { name: 'Nu, ignoră' }).click();
    // Wait until the platform has stored that the doctor was asked for a rating.
    const review = () => userOf(platform, 'doctor').doctorProfile?.appRatingReview;
    // Strictly false, since the value is undefined until an answer is stored.
    await expect.poll(() => review()?.rated).toBe(false);
    await prompt.getByRole('textbox').fill('Aș vrea litere mai mari.');
    await prompt.getByRole('button', { name: 'Trimite feedback' }).click();
    await expect(prompt).toBeHidden();
    // The newest message comes first in the outbox, so index 0 is the feedback just sent.
    expect(platform.services.outbox.messages[0]!.text).toContain('Aș vrea litere mai mari.');
  });
});
