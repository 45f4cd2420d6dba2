/*
 * Browser tests that follow a patient's feedback on an answer from the form to the server and on
 * to the doctor's conversation and public profile. Most start from a question written straight
 * into the platform's data, sign in a patient or doctor, and then work through the page. Results
 * are checked on the page, in the stored records, in the outbox or in the recorded calls. Several
 * tests refuse a call, lose its response or change records while a page is open, to see what
 * becomes of the text already typed. Such interference is set up before the page that sends the
 * call is opened.
 */
import type { Page } from '@playwright/test';
import { signedIn } from '../platform/ddp/test-client';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { HOME_ZONE, readClock } from '../model/rules/time-zones';
import { DAY } from '../model/tables/durations';
import { doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { changeFeedback } from '../platform/questions/feedback';
import { button, callsOf, expect, loseResponse, refuseCalls, test, userOf } from './fixtures';

const thanksField = (page: Page) => page.getByPlaceholder('Oferă un mesaj de mulțumire doctorului');

/**
 * Inserts a new question by the demo patient with one answer from the demo doctor, and returns its
 * id. Without a nickname, the patient details hold no name. Inside, the local doctorId hides the
 * imported function of the same name.
 */
function answered(platform: LocalPlatform, nickname?: string): string {
  const now = new Date();
  const doctorId = userOf(platform, 'doctor')._id;
  const { _id } = platform.data.questions.insert({
    baseId: 'thread',
    title: 'Tuse seacă',
    patientDetails: { nickname },
    description: 'Tușesc noaptea.',
    index: 0,
    owner: userOf(platform, 'patient')._id,
    createdAt: now,
    updatedAt: now,
    answers: [{ doctorId, answer: 'Ceai și odihnă.', updatedAt: now, files: [] }],
  });
  return _id;
}

test('a thank-you message is published after its approval', async ({ browser, page, platform, signIn }) => {
  // Markup, a template expression and quotes must all appear literally. If the image were created,
  // its error handler would set the title to "x", which the last line of this test rules out; an
  // evaluated expression would show 49.
  const hostile = `Mulțumesc <img src=x onerror="document.title='x'"> {{ 7 * 7 }} & "atât"`;
  const nickname = '<b>Ion</b>';
  const questionId = answered(platform);
  const { _id: doctorId } = userOf(platform, 'doctor');
  await signIn('patient');
  await page.goto(`/conversations/${questionId}`);
  const question = page.getByRole('group', { name: 'Ești mulțumit(ă) de răspuns?' });
  await question.getByRole('button', { name: 'Da' }).click();
  await thanksField(page).fill(hostile);
  await page.getByLabel('Pseudonim').fill(nickname);
  // Both records change while the form holds unsent text. The confirmation must still show that
  // text, so updates from the server may not reset the form.
  platform.data.users.update(userOf(platform, 'patient')._id, { notifications: { notifications: [] } });
  platform.data.questions.update(questionId, { updatedAt: new Date() });
  await button(page, 'Trimite').click();
  const confirmation = page.getByRole('dialog', { name: 'Confirmă mesaj de mulțumire' });
  await expect(confirmation).toContainText(hostile);
  // Going back from the confirmation keeps the message, which is then sent unchanged.
  await button(page, 'Modifică').click();
  await expect(thanksField(page)).toHaveValue(hostile);
  await button(page, 'Trimite').click();
  await button(page, 'Confirmă').click();
  await expect(page.locator('#submittedPositiveFeedbackText')).toHaveText(hostile);
  await expect(page.getByRole('status').filter({ hasText: 'Mesajul a fost trimis' })).toBeAttached();
  await expect(page.getByText('Aprecierea ta')).toBeVisible();

  // A page opened from the browser has its own context and cookies, so the doctor and the patient
  // stay signed in side by side.
  const doctor = await browser.newPage();
  await signIn('doctor', doctor);
  await doctor.goto(`${platform.rootUrl}conversations/${questionId}`);
  // The answer must be visible first, because a check for zero matches would pass at once on a
  // page that is still loading.
  await expect(doctor.getByText('Ceai și odihnă.')).toBeVisible();
  await expect(doctor.getByText('Mulțumesc <img')).toHaveCount(0);

  const { client: admin } = await signedIn(platform, { roles: ['admin'] });
  await admin.call('approveFeedback', questionId, true, doctorId, 'Tuse seacă', 0);
  // The doctor's page was not reloaded: the approved message has to arrive while it is open.
  await expect(doctor.getByText(hostile)).toBeVisible();
  await expect(doctor.getByText(`—${nickname}`)).toBeVisible();

  await page.goto(`/doctors/${doctorId}`);
  await expect(page.getByRole('heading', { name: 'Ana Pădureanu' }).first()).toBeVisible();
  await expect(page.locator('blockquote').first()).toBeVisible();
  // Approval alone does not put the message on the profile. The doctor has to turn on the switch
  // first, and the patient's page shows the result after a reload.
  await expect(page.getByText(hostile)).toHaveCount(0);
  await doctor.getByRole('switch', { name: 'Testimonial ascuns din profil' }).click();
  await expect(doctor.getByRole('switch', { name: 'Testimonial afișat în profil' })).toBeChecked();
  await page.reload();
  await expect(page.getByText(hostile)).toBeVisible();
  await expect(page.getByText(nickname)).toBeVisible();
  await expect(page).not.toHaveTitle('x');
});

test('feedback contains the patient’s name only if the question does', async ({ page, platform, signIn }) => {
  await signIn('patient');
  const sent = callsOf(page, 'userFeedbackText');
  // Pairs of the question's nickname and the name expected in the form. The two-word nickname
  // yields its first word, but "Lia" yields nothing, so the form does not simply copy whatever
  // nickname the question has.
  for (const [nickname, name] of [
    ['Maria Popa', 'Maria'],
    ['Lia', ''],
    [undefined, ''],
  ]) {
    // Each case gets its own question, so no earlier feedback or draft affects it.
    await page.goto(`/conversations/${answered(platform, nickname)}`);
    await button(page, 'Da').click();
    await expect(page.getByLabel('Pseudonim')).toHaveValue(name!);
    await button(page, 'Nu').click();
    await page.getByPlaceholder('Ce te-a nemulțumit?').fill('Prea scurt.');
    await button(page, 'Trimite').click();
    // While no call has been recorded, pop returns undefined and the poll tries again. Taking the
    // call out of the list keeps it from satisfying the next case. Only the message and the name
    // are compared, not the arguments after them.
    await expect.poll(() => sent.pop()?.slice(0, 2)).toEqual(['Prea scurt.', name]);
  }
});

test('a thank-you message stays in its field when sending fails', async ({ page, platform, signIn }) => {
  const questionId = answered(platform);
  await signIn('patient');
  await refuseCalls(page, 'userFeedbackText');
  await page.goto(`/conversations/${questionId}`);
  await button(page, 'Da').click();
  await thanksField(page).fill('Mulțumesc!');
  await button(page, 'Trimite').click();
  await button(page, 'Confirmă').click();
  await expect(page.getByText('Mesajul nu a putut fi trimis')).toBeVisible();
  await expect(thanksField(page)).toHaveValue('Mulțumesc!');
  // The draft has to outlast the page itself, not just the failed call.
  await page.reload();
  await expect(thanksField(page)).toHaveValue('Mulțumesc!');
});

test('after a second doctor has held the call, the message for the first doctor isn’t filled in', async ({
  page,
  platform,
  signIn,
}) => {
  const questionId = answered(platform);
  // Builds an answer that has no text, only a consultation date the given number of days ago,
  // expressed as a clock reading in the home time zone.
  const heldBy = (_id: string, daysAgo: number) => {
    const finalConsultationDate = readClock(new Date(Date.now() - daysAgo * DAY), HOME_ZONE);
    return { doctorId: _id, createdAt: new Date(), remoteConsultation: { finalConsultationDate } };
  };
  const first = heldBy(doctorId('Cardiologie', 2), 3);
  // Replaces the written answer with the first doctor's call, so that at this point he is the only
  // one the message can be meant for.
  platform.data.questions.update(questionId, {
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
    remoteConsultation: { voiceOrVideo: 'voice' },
    answers: [first],
  });
  await signIn('patient');
  await page.goto(`/conversations/${questionId}`);
  await button(page, 'Da').click();
  await thanksField(page).fill('Mulțumesc, domnule doctor!');
  // Shows that the draft does come back while there is one doctor. Without this step, the empty
  // field at the end could also mean that drafts are never restored.
  await page.reload();
  await expect(thanksField(page)).toHaveValue('Mulțumesc, domnule doctor!');

  // The second call is more recent, one day ago against three, and comes last in the list. The
  // text meant for the first doctor must not be offered for it.
  const answers = [first, heldBy(userOf(platform, 'doctor')._id, 1)];
  platform.data.questions.update(questionId, { answers });
  await button(page, 'Da').click();
  await expect(thanksField(page)).toHaveValue('');
});

test('a patient can complain about an answer and contact support', async ({ page, platform, signIn }) => {
  const questionId = answered(platform);
  await signIn('patient');
  await page.goto(`/conversations/${questionId}`);
  await button(page, 'Nu').click();
  await page.getByPlaceholder('Ce te-a nemulțumit?').fill('Prea scurt.');
  await button(page, 'Trimite').click();
  await expect(page.getByText('Prea scurt.')).toBeVisible();
  // The search is limited to the feedback element, so a button of that name elsewhere on the page
  // cannot be hit.
  await page
    .locator('patient-feedback')
    .getByRole('button', { name: /^Contactează asistență/ })
    .click();
  const dialog = page.getByRole('dialog', { name: 'Asistență clienți' });
  await dialog.getByLabel('Descrierea problemei').fill('Aștept un răspuns mai lung.');
  await dialog.getByRole('button', { name: 'Trimite' }).click();
  await expect(page.locator('toast-list').getByText('Mesajul a fost trimis')).toBeVisible();
  await expect(dialog).toBeHidden();
  // Reads the first message in the outbox, so nothing else may be sent earlier in this test. The
  // text may contain more than the patient's description.
  expect(platform.services.outbox.messages[0]!.text).toContain('Aștept un răspuns mai lung.');
});

test('a doctor can turn a patient’s thank-you message into an image to download', async ({
  page,
  platform,
  signIn,
}) => {
  // Relies on a demo question with this exact title that already has a thank-you message; without
  // it, the test fails here.
  const { _id } = platform.data.questions.findOne(({ title }) => title === 'Colesterol 240 la 42 de ani')!;
  await signIn('doctor');
  await page.goto(`/conversations/${_id}`);
  await button(page, 'Generează imagine').click();
  const picture = page.getByAltText('Testimonialul ca imagine');
  // The natural width is 0 until the image has loaded, so polling also waits for the picture to be
  // ready.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(1080);
  // The wait starts before the click and is awaited after it; otherwise the download could begin
  // unnoticed.
  const download = page.waitForEvent('download');
  await page.getByRole('link', { name: 'Descarcă' }).click();
  expect((await download).suggestedFilename()).toMatch(/\.png$/);
  await button(page, 'Șterge imaginea').click();
  await expect(picture).toHaveCount(0);
  await expect(button(page, 'Generează imagine')).toBeEnabled();
});

test('a doctor can publish a patient’s thank-you message even after the patient has asked a follow-up question', async ({
  page,
  platform,
  signIn,
}) => {
  const { questions } = platform.data;
  const earlier = answered(platform);
  // Stores approved feedback through the backend, without going through the patient's form and the
  // administrator's approval.
  changeFeedback(platform.backend, earlier, 0, {
    thumbsUpOrDown: 'up',
    userFeedbackText: 'Mulțumesc!',
    approved: true,
  });
  // Read after the feedback has been stored. The id is taken out to become the follow-up's
  // parentId, and the other fields are carried over.
  const { _id: parentId, ...question } = questions.get(earlier)!;
  const assignedDoctors = [{ doctorId: userOf(platform, 'doctor')._id }];
  const transactions = [{ errorCode: MobilpayErrorCode.APPROVED }];
  // The follow-up has no answers, so the thank-you message exists only on the earlier question.
  const latest = { ...question, index: 1, parentId, answers: [], assignedDoctors, transactions };
  const { _id: childId } = questions.insert(latest);
  // The link back needs the id from the insertion, so the earlier question is updated last. The
  // two then refer to each other.
  questions.update(earlier, { childId });

  await signIn('doctor');
  await page.goto(`/conversations/${childId}`);
  const pair = page.locator('question-answer-pair');
  await pair.getByRole('switch', { name: 'Testimonial ascuns din profil' }).click();
  await expect(pair.getByRole('switch', { name: 'Testimonial afișat în profil' })).toBeChecked();
  await pair.getByRole('button', { name: 'Generează imagine' }).click();
  await expect(pair.getByAltText('Testimonialul ca imagine')).toBeVisible();
  await pair.getByRole('button', { name: 'Șterge imaginea' }).click();
  await expect(pair.getByRole('button', { name: 'Generează imagine' })).toBeEnabled();
  await expect(pair.getByAltText('Testimonialul ca imagine')).toHaveCount(0);
  // The switch was used on the follow-up's page, but the flag must end up on the earlier
  // question's answer, where the feedback is stored.
  expect(questions.get(earlier)!.answers![0]!.feedback).toMatchObject({ visibleToAll: true });
});

test('a patient’s thank-you message is displayed as sent even if the server’s confirmation gets lost', async ({
  page,
  platform,
  signIn,
}) => {
  const questionId = answered(platform);
  await loseResponse(page, 'userFeedbackText');

  await signIn('patient');
  await page.goto(`/conversations/${questionId}`);
  await button(page, 'Da').click();
  await thanksField(page).fill('Mulțumesc mult!');
  await button(page, 'Trimite').click();
  await button(page, 'Confirmă').click();
  await expect(page.locator('#submittedPositiveFeedbackText')).toHaveText('Mulțumesc mult!');
  const draft = () => page.evaluate((id) => localStorage.getItem(`${id}-feedback`), questionId);
  // The draft, stored under the question's id plus "-feedback", must disappear even though the
  // page never gets the response. The check for the failure text comes afterwards, when the page
  // has settled on the message being sent.
  await expect.poll(draft).toBeNull();
  await expect(page.getByText('nu s-a trimis nimic')).toHaveCount(0);
});
