/*
 * Checks three things that a conversation page offers a patient besides the answer: SMS messages,
 * installing the app, and a video call. Each test first shapes the demo records through
 * `platform.data` so that the offer applies, then opens the conversation as the patient. Later
 * writes to the same records must show up in the open page without a reload.
 */
import { expect, refuseCalls, test, userOf } from './fixtures';

test('a patient can save a phone number for SMS messages', async ({ browser, page, platform, signIn }) => {
  const { _id, patientProfile } = userOf(platform, 'patient');
  platform.data.users.update(_id, {
    patientProfile: { ...patientProfile!, phone: '' },
    marketingCommunicationOptions: ['account'],
  });
  const question = platform.data.questions.findOne(({ title }) => title === 'Palpitații de o săptămână')!;
  const phone = () => userOf(platform, 'patient').patientProfile?.phone;

  const refused = await browser.newPage();
  await signIn('patient', refused);
  await refuseCalls(refused, 'updatePatientPhoneNumber');
  // The refused page goes first, while the stored number is still empty, so the check that nothing
  // was saved means something. The second round saves the same number successfully and leaves the
  // error checks out through `continue`.
  for (const screen of [refused, page]) {
    if (screen === page) await signIn('patient');
    await screen.goto(`${platform.rootUrl}conversations/${question._id}`);
    await expect(screen.getByText('Te vom anunța pe email')).toContainText('maria@example.org');
    const field = screen.getByLabel('Numărul de telefon personal');
    const save = screen.getByRole('button', { name: 'Salvează' });
    // This number is too short, so the button must stay disabled until the complete one is filled
    // in.
    await field.fill('0722 12 34');
    await expect(save).toBeDisabled();
    await field.fill('0722 123 456');
    await save.click();
    if (screen === page) continue;
    await expect(screen.getByText('Numărul de telefon nu a putut fi salvat')).toBeVisible();
    await expect(field).toHaveValue('0722 123 456');
    expect(phone()).toBe('');
  }
  await expect(page.getByText('Număr de telefon salvat!')).toBeVisible();
  await expect(page.getByLabel('Numărul de telefon personal')).toHaveCount(0);
  expect(phone()).toBe('0722 123 456');

  const { marketingCommunicationOptions: consents } = userOf(platform, 'patient');
  expect(consents).toEqual(['account', 'account-sms']);
  // With the email consent gone and only the SMS one left, the text must change from email to SMS.
  platform.data.users.update(_id, { marketingCommunicationOptions: ['account-sms'] });
  await expect(page.getByText('Te vom anunța prin SMS')).toBeVisible();
});

test('the offer to install the app appears only once per patient', async ({ page, platform, signIn }) => {
  const owner = userOf(platform, 'patient')._id;
  const { _id, answers } = platform.data.questions.findOne(
    (question) => question.owner === owner && !!question.answers?.length,
  )!;
  // Marks the answers as read before the page opens, so the test starts from a conversation with
  // nothing new in it.
  platform.data.questions.update(_id, { answers: answers!.map((answer) => ({ ...answer, seen: true })) });
  // Runs before the page's own scripts on every load, so the fake prompt exists again after the
  // reload. Without it, the missing dialog there would prove nothing.
  await page.addInitScript(() => {
    const prompt = async () => (document.body.dataset['asked'] = 'yes');
    Object.assign(window, { installPrompt: { prompt } });
  });
  await signIn('patient');
  await page.goto(`/conversations/${_id}`);
  await page.getByRole('button', { name: 'Da, adaugă' }).click();
  await expect(page.locator('body')).toHaveAttribute('data-asked', 'yes');
  await page.reload();
  await expect(page.locator('feedback-bubble').first()).toBeAttached();
  await expect(page.getByRole('dialog')).toHaveCount(0);
});

test('a video call can be booked only while the doctor is online', async ({ page, platform, signIn }) => {
  const owner = userOf(platform, 'patient')._id;
  const { _id, answers } = platform.data.questions.findOne(
    (question) => question.owner === owner && !!question.type?.isForVirtualPractice && !question.childId,
  )!;
  const { doctorId } = answers![0]!;
  const { doctorProfile } = platform.data.users.get(doctorId)!;
  const { virtualPractice } = doctorProfile!;
  await signIn('patient');
  await page.goto(`/conversations/${_id}`);
  const meet = page.getByRole('button', { name: 'Consultație video', exact: true });
  await expect(meet).toBeEnabled();
  // Changes the doctor's own status and that of the virtual practice together. The inner `status`
  // is true for red and false for green, the reverse of what one might expect.
  const be = (status: 'green' | 'red') =>
    platform.data.users.update(doctorId, {
      doctorProfile: {
        ...doctorProfile!,
        status,
        virtualPractice: { ...virtualPractice, status: status !== 'green' },
      },
    });
  be('red');
  await expect(meet).toBeDisabled();
  be('green');
  await expect(meet).toBeEnabled();
});
