/*
 * Fetches a question's picture from within the page, as the browser's current user. The answer is
 * 404 for a visitor, 200 once the patient has signed in, and 404 again after local storage is
 * cleared and the page reopened.
 */
import { expect, test } from './fixtures';

test('visitors can’t open the pictures of a patient’s question', async ({ page, platform, signIn }) => {
  const { _id } = platform.data.questions.findOne(({ files }) => files?.[0]?.uuid === 'ekg.png')!;
  const address = `/media/questions/150x150/${_id}/ekg.png`;
  const statusOf = () => page.evaluate((url) => fetch(url).then(({ status }) => status), address);
  await page.goto('/');
  expect(await statusOf()).toBe(404);

  await signIn('patient');
  await page.goto('/conversations');
  await expect(page.getByRole('main').getByRole('link').first()).toBeVisible();
  expect(await statusOf()).toBe(200);
  await page.evaluate(() => localStorage.clear());
  await page.goto('/');
  await expect.poll(statusOf).toBe(404);
});
