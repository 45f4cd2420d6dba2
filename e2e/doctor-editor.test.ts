import { expect, refuse, test, userOf } from './fixtures';

test.describe('The testimonials', () => {
  test('become pictures that the doctor shares, and no error page goes out as one', async ({
    page,
    platform,
    signIn,
  }) => {
    const shared: string[] = [];
    await page.exposeFunction('tellShared', (file: string) => shared.push(file));
    await page.addInitScript(() => {
      const { tellShared } = window as unknown as { tellShared(file: string): void };
      navigator.share = async ({ files }: ShareData = {}) => {
        const start = new Uint8Array(await files![0]!.arrayBuffer()).subarray(1, 4);
        tellShared(`${files![0]!.type} ${String.fromCharCode(...start)}`);
      };
    });
    await signIn('doctor');
    await page.goto('/profile/doctor-feedbacks');
    const newest = page.locator('own-testimonial').first();
    await newest.getByRole('button', { name: 'Generează imagine' }).click();
    const picture = newest.getByRole('img', { name: 'Testimonialul ca imagine' });
    await expect
      .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
      .toBeGreaterThan(0);
    await newest.getByRole('button', { name: 'Distribuie' }).click();
    await expect.poll(() => shared).toEqual(['image/png PNG']);

    await page.route('**/testimonial/**', (route) => route.fulfill({ status: 502, body: 'Bad gateway' }));
    await newest.getByRole('button', { name: 'Distribuie' }).click();
    await expect(page.getByText('Imaginea nu a putut fi distribuită')).toBeVisible();
    expect(shared).toHaveLength(1);

    await newest.getByRole('button', { name: 'Șterge imaginea' }).click();
    await expect(newest.getByRole('button', { name: 'Generează imagine' })).toBeVisible();
    expect(userOf(platform, 'doctor').doctorProfile!.feedbacks!.some((given) => given.feedbackImage)).toBe(
      false,
    );
  });

  test('are shown or hidden as the server has it', async ({ page, platform, signIn }) => {
    const shownCount = () =>
      userOf(platform, 'doctor').doctorProfile!.feedbacks!.filter((given) => given.visibleToAll).length;
    const before = shownCount();
    await signIn('doctor');
    await page.goto('/profile/doctor-feedbacks');
    const visible = page.getByRole('switch', { name: 'Afișat în profil' });
    await expect(visible).toHaveCount(before);
    await visible.first().uncheck();
    await expect.poll(shownCount).toBe(before - 1);
    await expect(visible).toHaveCount(before - 1);

    await refuse(page, 'displayFeedbackInDoctorProfile');
    await page.reload();
    await visible.first().press('Space');
    await expect(page.getByText('Modificarea nu a putut fi salvată.')).toBeVisible();
    await expect(visible).toHaveCount(before - 1);
  });
});
