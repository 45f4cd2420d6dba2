/*
 * Checks how doctors manage their testimonials and edit their public profile, and how a photo is
 * prepared for cropping. The editor tests follow one set of edits through saving, leaving,
 * discarding, failed calls and a closed page, and compare the form with the stored profile.
 * Several change the stored profile while the form is open, to see which side wins for which
 * field. Browser functions that a test replaces are installed before the page loads.
 */
import { createCanvas } from '@napi-rs/canvas';
import { DoctorCategories } from '../model/tables/specialties';
import type { LocalPlatform } from '../platform/platform';
import { changeDoctor, expect, refuseCalls, test, userOf } from './fixtures';

const profileOf = (platform: LocalPlatform) => userOf(platform, 'doctor').doctorProfile!;

test.describe('A doctor’s testimonials', () => {
  test('a doctor can share a testimonial as a picture', async ({ page, platform, signIn }) => {
    const shared: string[] = [];
    await page.exposeFunction('tellShared', (file: string) => shared.push(file));
    await page.addInitScript(() => {
      // The replacement for `navigator.share` runs in the page, while `shared` lives in the test
      // process. The exposed function carries the result across, and has to be registered before
      // the page loads.
      const { tellShared } = window as unknown as { tellShared(file: string): void };
      navigator.share = async ({ files }: ShareData = {}) => {
        // Bytes 1 to 3 of a PNG file spell PNG, after a first byte that isn't a letter. The
        // expected entry 'image/png PNG' therefore confirms the contents as well as the declared
        // type.
        const start = new Uint8Array(await files![0]!.arrayBuffer()).subarray(1, 4);
        tellShared(`${files![0]!.type} ${String.fromCharCode(...start)}`);
      };
    });
    await signIn('doctor');
    await page.goto('/profile/doctor-feedbacks');
    const newest = page.locator('own-testimonial').first();
    await newest.getByRole('button', { name: 'Generează imagine' }).click();
    const picture = newest.getByRole('img', { name: 'Testimonialul ca imagine' });
    // An image that is still loading or broken has a natural width of 0, so visibility alone
    // wouldn't prove that a picture was made.
    await expect
      .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
      .toBeGreaterThan(0);
    await newest.getByRole('button', { name: 'Distribuie' }).click();
    await expect.poll(() => shared).toEqual(['image/png PNG']);

    // Sharing fetches the picture again. The body of an error response must not be shared as if it
    // were the image, so `shared` keeps its single entry.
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

  test('a doctor can hide a testimonial on the public profile', async ({ page, platform, signIn }) => {
    const shownCount = () =>
      userOf(platform, 'doctor').doctorProfile!.feedbacks!.filter((given) => given.visibleToAll).length;
    const before = shownCount();
    await signIn('doctor');
    await page.goto('/profile/doctor-feedbacks');
    // The locator goes by the label for a shown testimonial. A switch that is turned off no longer
    // matches, which is why the count drops by one.
    const visible = page.getByRole('switch', { name: 'Afișat în profil' });
    await expect(visible).toHaveCount(before);
    await visible.first().uncheck();
    await expect.poll(shownCount).toBe(before - 1);
    await expect(visible).toHaveCount(before - 1);

    await refuseCalls(page, 'displayFeedbackInDoctorProfile');
    await page.reload();
    // A key press is used because `uncheck` would itself fail when the switch doesn't end up off,
    // and after the refused call it has to be on again.
    await visible.first().press('Space');
    await expect(page.getByText('Afișarea testimonialului nu a putut fi schimbată.')).toBeVisible();
    await expect(visible).toHaveCount(before - 1);
  });
});

test.describe('A doctor’s public profile', () => {
  const EDITOR = '/profile/edit-doctor';

  test('saving a profile changes only fields that the doctor edited', async ({ page, platform, signIn }) => {
    await signIn('doctor');
    await page.goto(EDITOR);
    await expect(page.getByRole('heading', { name: 'Dr. Ana Pădureanu' })).toBeVisible();
    await page.getByRole('button', { name: 'Editare Profil' }).click();
    await expect(page.getByLabel('Prenume')).toBeDisabled();
    await page.getByLabel('Despre mine').fill('Bun găsit!');
    // Unsaved text is restored after a phone has closed the page.
    await page.evaluate(() => dispatchEvent(new Event('pagehide')));
    // A second page in the same context shares local storage with the first, so it can pick up the
    // draft written on `pagehide`.
    const later = await page.context().newPage();
    await later.goto(EDITOR);
    await later.getByRole('button', { name: 'Editare Profil' }).click();
    await expect(later.getByLabel('Despre mine')).toHaveValue('Bun găsit!');
    await expect(later.getByText('nu este salvat încă')).toBeVisible();
    await later.close();
    await page.getByRole('button', { name: 'Șterge', exact: true }).first().click();

    const conferences = page.locator('career-entries').filter({ hasText: 'Conferințe' });
    await conferences.getByRole('button', { name: 'Adaugă conferință' }).click();
    // Two entries are added but just the last is filled in. The blank one must be missing from the
    // saved list.
    await conferences.getByRole('button', { name: 'Adaugă conferință' }).click();
    const added = conferences.getByRole('group').last();
    await added.getByLabel('Numele conferinței').fill('Congresul inimii');
    // Other changes reach the profile while the form is open. The doctor edited the description,
    // so that text must win over the one written elsewhere. Phone and location weren't edited, so
    // their new values must survive the save.
    changeDoctor(platform, { activity: { helped: 2000 }, freeAnswer: true, about: 'Scris de altcineva' });
    const elsewhere = { phone: '0722 000 111', location: 'Sibiu' };
    changeDoctor(platform, {
      ...elsewhere,
      conferences: [...profileOf(platform).conferences!, { name: 'Zilele Sibiului' }],
    });
    await expect(page.getByLabel('Despre mine')).toHaveValue('Bun găsit!');
    await page.getByRole('button', { name: 'Salvează' }).click();
    await expect(page).toHaveURL('/profile/overview');
    // The draft has to go once the text is saved, or it could be offered again later as unsaved.
    expect(await page.evaluate(() => localStorage.getItem('about-me'))).toBeNull();

    expect(profileOf(platform)).not.toHaveProperty('profilePicture');
    expect(profileOf(platform)).toMatchObject({
      firstName: 'Ana',
      category: 'Cardiologie',
      specialityIndex: DoctorCategories.indexOf('Cardiologie'),
      about: 'Bun găsit!',
      ...elsewhere,
      activity: { helped: 2000 },
      freeAnswer: true,
      summary: { specialty: 'Cardiologie' },
      currentWorkPlace: [{ workplace: 'Centrul de Cardiologie Aurora', phone: '0300 000 108' }],
    });
    // The lists are merged, not overwritten: an entry that was already there, the one typed in the
    // form and the one added elsewhere all remain.
    expect(profileOf(platform).conferences!.map(({ name }) => name)).toEqual([
      'Zilele aritmologiei',
      'Congresul inimii',
      'Zilele Sibiului',
    ]);
  });

  test('leaving the profile editor asks about unsaved changes', async ({ page, platform, signIn }) => {
    await signIn('doctor');
    await page.goto('/profile/overview');
    // Coming from the overview by a link puts it in the history, so that `goBack` below has a page
    // to return to.
    await page.locator(`main a[href="${EDITOR}"]`).first().click();
    await page.getByRole('button', { name: 'Editare Profil' }).click();
    const papers = page.locator('career-entries').filter({ hasText: 'Articole științifice' });
    const before = profileOf(platform).papers!.length;
    await papers.getByRole('button', { name: 'Șterge' }).first().click();
    const dialog = page.getByRole('dialog', { name: 'Modificări nesalvate' });
    // The link and the browser's Back button must both be stopped by the question. Escape closes
    // it without leaving or losing the edit, so the second round starts from the same state.
    for (const leave of [() => page.getByRole('link', { name: 'Înapoi' }).click(), () => page.goBack()]) {
      await leave();
      await expect(dialog).toBeVisible();
      await expect(page).toHaveURL(EDITOR);
      await page.keyboard.press('Escape');
      await expect(dialog).toBeHidden();
    }
    await expect(papers.getByRole('group')).toHaveCount(before - 1);

    await page.getByRole('button', { name: 'Vizualizare profil public' }).click();
    await dialog.getByRole('button', { name: 'Salvează' }).click();
    await expect.poll(() => profileOf(platform).papers!.length).toBe(before - 1);
    await expect(page.getByRole('heading', { name: 'Dr. Ana Pădureanu' })).toBeVisible();
    await page.getByRole('link', { name: 'Înapoi' }).click();
    await expect(page).toHaveURL('/profile/overview');
  });

  test('the profile editor doesn’t restore text that the doctor has discarded', async ({
    page,
    platform,
    signIn,
  }) => {
    await signIn('doctor');
    const about = page.getByLabel('Despre mine');
    const openForm = async () => {
      await page.goto(EDITOR);
      await page.getByRole('button', { name: 'Editare Profil' }).click();
    };
    await openForm();
    await about.fill('Mai bine nu');
    await page.getByRole('link', { name: 'Înapoi' }).click();
    // Here the dialog's button drops the edits but stays on the page. The link then leaves without
    // asking again, and the reopened form must show the stored text.
    await page.getByRole('dialog').getByRole('button', { name: 'Anulează' }).click();
    await page.getByRole('link', { name: 'Înapoi' }).click();
    await expect(page).toHaveURL('/profile/overview');
    await openForm();
    await expect(about).toHaveValue(profileOf(platform).about!);

    await about.fill('Început pe telefon');
    await page.evaluate(() => dispatchEvent(new Event('pagehide')));
    // The stored text changes after the draft was written, so the reopened form must prefer the
    // newer text. The listener accepts a browser dialog that the unsaved text may raise, letting
    // the navigation go on.
    changeDoctor(platform, { about: 'Scris pe laptop' });
    page.on('dialog', (question) => question.accept());
    await openForm();
    await expect(about).toHaveValue('Scris pe laptop');
  });

  test('a doctor’s profile changes aren’t lost when saving fails', async ({ page, platform, signIn }) => {
    await refuseCalls(page, 'updateDoctorProfile');
    await signIn('doctor');
    await page.goto(EDITOR);
    await page.getByRole('button', { name: 'Editare Profil' }).click();
    const location = page.getByLabel('Locație').first();
    await location.fill('Cluj-Napoca');
    await page.getByRole('button', { name: 'Salvează' }).click();
    await expect(page.getByText('Profilul nu a putut fi salvat.')).toBeVisible();
    await expect(location).toHaveValue('Cluj-Napoca');

    await page.getByRole('button', { name: 'Vizualizare profil public' }).click();
    const dialog = page.getByRole('dialog', { name: 'Modificări nesalvate' });
    // Saving from the dialog is refused too. The dialog closes but the edits must be kept, which
    // shows when leaving asks once more. Discarding them then leaves the stored location as it
    // was.
    await dialog.getByRole('button', { name: 'Salvează' }).click();
    await expect(dialog).toBeHidden();
    await page.getByRole('link', { name: 'Înapoi' }).click();
    await expect(dialog).toBeVisible();
    await dialog.getByRole('button', { name: 'Anulează' }).click();
    await page.getByRole('link', { name: 'Înapoi' }).click();
    await expect(page).toHaveURL('/profile/overview');
    expect(profileOf(platform).location).toBe('București');
  });

  test('the profile editor rejects future years and empty names', async ({ page, platform, signIn }) => {
    // For an unverified doctor the name can be edited; in the first editor test, where the doctor
    // isn't changed this way, the field is disabled.
    changeDoctor(platform, { verified: false });
    await signIn('doctor');
    await page.goto(EDITOR);
    await page.getByRole('button', { name: 'Editare Profil' }).click();
    const save = page.getByRole('button', { name: 'Salvează' });
    const left = page.getByLabel('Anul plecării').first();
    // The year comes from the browser, whose clock the form uses. If it is 2030 there, 2031 is
    // rejected and 2030 accepted.
    const next = (await page.evaluate(() => new Date().getFullYear())) + 1;
    for (const [typed, isTaken] of [
      [String(next), false],
      [String(next - 1), true],
      ['01', false],
      ['prezent', true],
    ] as const) {
      await left.fill(typed);
      await expect(save).toBeEnabled({ enabled: isTaken });
    }
    await page.getByLabel('Prenume').fill('');
    await page.getByRole('button', { name: 'Există erori în formular!' }).click();
    await expect(page.getByLabel('Prenume')).toBeFocused();
    await page.getByRole('button', { name: 'Modifică' }).click();
    const broken = { name: 'poza.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('?') };
    await page.locator('input[type=file]').setInputFiles(broken);
    await expect(page.getByText('Imaginea nu poate fi citită.')).toBeVisible();
    await page.getByRole('dialog').getByRole('button', { name: 'Anulează' }).click();
    // With errors in the form, the link doesn't leave the editor's address. The empty name must
    // still be there when the form is opened again, and cancelling then leads to the overview.
    await page.getByRole('link', { name: 'Înapoi' }).click();
    await expect(page.getByText('Modificările tale nu sunt salvate.')).toBeVisible();
    await expect(page).toHaveURL(EDITOR);
    await page.getByRole('button', { name: 'Editare Profil' }).click();
    await expect(page.getByLabel('Prenume')).toHaveValue('');
    await page.getByRole('button', { name: 'Anulează' }).click();
    await expect(page).toHaveURL('/profile/overview');
  });
});

test('a large photo from a phone is reduced and turned upright before the user crops it', async ({
  page,
}) => {
  await page.goto('/doctor-signup');
  await page.getByRole('button', { name: 'Modifică' }).click();
  // EXIF data with orientation 6, as in photos taken with an upright phone.
  const exif = Buffer.from('ffe1002245786966000049492a0008000000010012010300010000000600000000000000', 'hex');
  const photo = createCanvas(2400, 1800).toBuffer('image/jpeg');
  // A JPEG starts with a two-byte marker, and the EXIF segment has to follow it directly, so the
  // file is cut there and the segment put in between.
  const buffer = Buffer.concat([photo.subarray(0, 2), exif, photo.subarray(2)]);
  await page.locator('input[type=file]').setInputFiles({ name: 'IMG_1.JPG', mimeType: 'image/jpeg', buffer });
  const cropped = page.locator('image-cropper img').first();
  // Turned upright, 2400 × 1800 becomes 1800 × 2400, and dividing by 1.5 gives 1200 × 1600.
  // Without the turn, the same reduction would give 1600 × 1200.
  await expect(cropped).toHaveJSProperty('naturalWidth', 1200);
  await expect(cropped).toHaveJSProperty('naturalHeight', 1600);
});
