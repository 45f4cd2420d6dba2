/*
 * Opens links and a notification the way recipients of messages would. One table holds the
 * expected destination of each link, and the first test walks it as a visitor, as the demo's
 * patient and as a newly inserted patient, changing reader by rewriting the `login` entry of the
 * browser's storage. The second test signs in with an English browser and creates the notification
 * only after the user's record holds that language.
 */
import { demoId } from '../platform/demo/demo-values';
import { notifyAboutQuestion } from '../platform/notifications/notify';
import { expect, test, userOf } from './fixtures';

/** The URL that each link in a message opens for its recipient (`own`), a visitor and another patient. */
const links: Record<string, { own: string; visitor: string; other: string }> = {
  [`conversations/${demoId('palpitații')}`]: {
    own: `/conversations/${demoId('palpitații')}`,
    visitor: `/login?redirect=conversations%2F${demoId('palpitații')}`,
    other: '/doctors/overview',
  },
  'profile/marketing-communication': {
    own: '/profile/marketing-communication',
    visitor: '/login?redirect=profile%2Fmarketing-communication',
    other: '/profile/marketing-communication',
  },
  'profile/ambassador-referral': {
    own: '/profile/ambassador-referral',
    visitor: '/login?redirect=profile%2Fambassador-referral',
    other: '/profile/ambassador-referral',
  },
  'doctors/overview': { own: '/doctors/overview', visitor: '/doctors/overview', other: '/doctors/overview' },
  help: { own: '/help/chat', visitor: '/login?redirect=help', other: '/help' },
};

test('a link from an e-mail to a personal page requires a login', async ({ page, platform }) => {
  const { _id: own } = userOf(platform, 'patient');
  const { _id: other } = platform.data.users.insert({
    roles: ['patient'],
    patientProfile: { firstName: 'Ilinca', lastName: 'Stan' },
  });
  // Local storage belongs to an origin, so a page of the platform must be open before the loop can
  // write or remove a login.
  await page.goto('/help');
  for (const [reader, userId] of Object.entries({ visitor: undefined, own, other })) {
    // For the visitor `userId` is undefined, so `login` is too, and the entry gets removed instead
    // of written.
    const login =
      userId && JSON.stringify({ userId, token: platform.services.credentials.issue(userId, 'login') });
    await page.evaluate((kept) => {
      if (kept) localStorage.setItem('login', kept);
      else localStorage.removeItem('login');
    }, login);
    for (const [link, places] of Object.entries(links)) {
      await page.goto(`/${link}`);
      await expect(page, `${link} as ${reader}`).toHaveURL(places[reader as keyof typeof places]);
    }
  }
});

test('notifications use the language of the patient’s browser', async ({ browser, platform, signIn }) => {
  const { _id } = userOf(platform, 'patient');
  const page = await browser.newPage({ locale: 'en-GB', baseURL: platform.rootUrl });
  await signIn('patient', page);
  await page.goto('/profile/overview');
  // Without this wait, the notification could be created before the browser's language has reached
  // the server.
  await expect.poll(() => platform.data.users.get(_id)!.language).toBe('en');
  notifyAboutQuestion(platform.backend, platform.data.questions.get(demoId('palpitații'))!, 'answered');
  await page.goto('/notifications');
  await expect(page.getByRole('main').getByText(/has answered/)).toBeVisible();
});
