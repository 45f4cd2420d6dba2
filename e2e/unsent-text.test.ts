/*
 * Browser tests of what happens to text and pictures that a doctor or patient has entered but not
 * sent, when the page reloads, the question changes elsewhere or a response fails to arrive. A
 * typical test prepares a demo question through `platform.data`, signs in and types. It then
 * changes the same question behind the page with `answerQuestion` or `questions.update`, or leaves
 * the page, and checks which text is offered again. The page's own calls end up in that same
 * store, so results are read from the screen or from `platform.data`. Helpers that delay calls or
 * hold them back are set up before the page sends the call in question.
 */
import type { Page } from '@playwright/test';
import type { Question } from '../model/records/question';
import { newId } from '../model/rules/new-id';
import { demoId } from '../platform/demo/demo-values';
import { answerQuestion } from '../platform/questions/answers';
import type { LocalPlatform } from '../platform/platform';
import {
  button,
  callsOf,
  clickInDialog,
  delayCalls,
  expect,
  holdBack,
  moveCaretToEnd,
  openDialog,
  screens,
  test,
  userOf,
} from './fixtures';

/**
 * Locators are looked up anew at each use, so this also finds the field after a reload. Because it
 * takes the first text box of the whole page, `toHaveCount(0)` on it means that the page has no
 * text box left.
 */
const field = (page: Page) => page.getByRole('textbox').first();
const focused = (page: Page) => page.locator(':focus');
const report = (page: Page) => openDialog(page).getByLabel('Descrierea problemei');

/**
 * Puts the demo question into the state between acceptance and answer: no answers, and the doctor
 * both as `acceptedBy` and among the assigned doctors. `more` is spread last, so a test can
 * override any of these fields.
 */
function accepted(platform: LocalPlatform, more: Partial<Question> = {}) {
  const { _id: doctorId } = userOf(platform, 'doctor');
  return platform.data.questions.update(demoId('palpitații'), {
    answers: [],
    acceptedBy: doctorId,
    assignedDoctors: [{ doctorId, assignedAt: new Date() }],
    ...more,
  })!;
}

test('a doctor’s unsent text isn’t lost when the doctor answers on another device', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = accepted(platform, { parentId: 'another' });
  const unsent = page.locator('unsent-text');
  await signIn('doctor');
  await page.goto(`/conversations/${_id}`);
  await field(page).fill('Scris pe telefon.');
  // Stores an answer while the page still holds a different draft. Nothing reloads the page here,
  // so the next checks pass only if the change reaches the open page by itself.
  answerQuestion(platform.backend, _id, userOf(platform, 'doctor')._id, { answer: 'Scris pe laptop.' });
  await expect(unsent).toContainText('Scris pe telefon.');
  await expect(field(page)).toHaveCount(0);

  await button(page, 'Modifică răspuns').click();
  // `pressSequentially` types at the caret, whereas `fill` would replace the stored answer.
  // Without this step the addition could land in front of the text or inside it.
  await moveCaretToEnd(field(page));
  await field(page).pressSequentially(' Și încă ceva.');
  // There are two drafts now: the text from before the answer arrived, and the addition to the
  // stored answer. Deleting the first must leave the second, so the editor then shows "Scris pe
  // laptop." plus " Și încă ceva.".
  await page.reload();
  await expect(unsent).toContainText('Scris pe telefon.');
  await button(page, 'Șterge textul').click();
  await button(page, 'Modifică răspuns').click();
  await expect(field(page)).toHaveValue('Scris pe laptop. Și încă ceva.');
  // Cancelling discards the addition for good: after one more reload the editor contains just the
  // stored answer.
  await button(page, 'Anulează').click();
  await expect(focused(page)).toHaveText(/Modifică răspuns/);
  await page.reload();
  await button(page, 'Modifică răspuns').click();
  await expect(field(page)).toHaveValue('Scris pe laptop.');
  await expect(unsent).toHaveCount(0);
});

test('after the patient’s next question, the doctor still sees an unsent addition and an unsent report', async ({
  page,
  platform,
  signIn,
}) => {
  // `asked` holds the question's fields without its id, taken before the answer is stored. The
  // follow-up question is built from it further down.
  const { _id: parentId, ...asked } = accepted(platform);
  const { _id: doctorId } = userOf(platform, 'doctor');
  answerQuestion(platform.backend, parentId, doctorId, { answer: 'Repaus.' });
  const unsent = page.locator('unsent-text');
  await signIn('doctor');
  await page.goto(`/conversations/${parentId}`);
  await button(page, 'Modifică răspuns').click();
  await moveCaretToEnd(field(page));
  await field(page).pressSequentially(' Și fără cafea.');
  await button(page, 'Raportează problemă').click();
  await report(page).fill('Lipsește o analiză.');
  // Leaves the conversation with two drafts open, an addition to the answer and a problem report,
  // before the follow-up question exists. Both have to outlive the page they were typed in.
  await page.goto('/conversations');
  // The two questions are linked both ways, by `parentId` here and `childId` on the next line.
  // Clearing `acceptedBy` makes the doctor accept the follow-up first, while the copied
  // `assignedDoctors` still lists the doctor.
  platform.data.questions.insert({ ...asked, _id: 'next', index: 1, parentId, acceptedBy: undefined });
  platform.data.questions.update(parentId, { childId: 'next' });

  await page.goto('/conversations/next');
  await expect(unsent).toContainText('Și fără cafea.');
  await button(page, 'Raportează problemă').click();
  await expect(report(page)).toHaveValue('Lipsește o analiză.');
  await page.keyboard.press('Escape');
  await button(page, 'Acceptă').click();
  await expect(field(page)).toBeInViewport();
  await expect(unsent).toContainText('Și fără cafea.');
  // This answer contains the unsent addition word for word, so the addition counts as sent and its
  // copy disappears, although it was written for the previous question.
  answerQuestion(platform.backend, 'next', doctorId, { answer: 'Da. Și fără cafea.' });
  await expect(unsent).toHaveCount(0);
});

test('an addition that was sent before the page closed isn’t added to the answer again', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = accepted(platform);
  const first = 'Repaus. Beți ceai.';
  answerQuestion(platform.backend, _id, userOf(platform, 'doctor')._id, { answer: first });
  // Reads the store at each call, because the answer changes several times during the test.
  const stored = () => platform.data.questions.get(_id)!.answers![0]!;
  const file = page.locator('file-picker li');
  // Keeps the edit from being stored until `save()` is called, while `calls` shows when the page
  // has sent it. Both are needed to leave the page exactly between sending and saving.
  const save = delayCalls(platform, 'editAnswer');
  const calls = callsOf(page, 'editAnswer');
  await signIn('doctor');
  await page.goto(`/conversations/${_id}`);
  await button(page, 'Modifică răspuns').click();
  await moveCaretToEnd(field(page));
  // The line break and spaces around the text are deliberate: the draft ends in " \n", but the
  // stored answer is compared in trimmed form. The draft must be recognized as sent despite that
  // difference.
  await field(page).pressSequentially('\nLuați 10 mg seara. \n');
  await page.locator('input[type=file]').setInputFiles('platform/demo/files/ekg.png');
  await expect(file.getByRole('img')).toBeVisible();
  await button(page, 'Salvează').click();
  await clickInDialog(page, 'Nu este nevoie');
  // Wait until the call has left the page, otherwise the navigation could come first and nothing
  // would be saved.
  await expect.poll(() => calls).toHaveLength(1);
  await page.goto('/conversations');
  save();
  await expect.poll(() => stored().files).toHaveLength(1);
  const answer = `${first}\nLuați 10 mg seara.`;
  expect(stored().answer!.trim()).toBe(answer);
  // The server may trim the answer.
  platform.data.questions.update(_id, { answers: [{ ...stored(), answer }] });
  await page.goto(`/conversations/${_id}`);
  await button(page, 'Modifică răspuns').click();
  // The page was closed before it could learn of the success, so its draft is still the old one.
  // The addition must nevertheless appear once, and the picture must not be waiting in the picker
  // again.
  await expect(field(page)).toHaveValue(answer);
  await expect(file).toHaveCount(0);

  await moveCaretToEnd(field(page));
  // These words already occur in the answer, after "Repaus.". Finding the added words somewhere in
  // the stored text is therefore no proof that they were sent, and this new addition has to
  // survive the reload.
  await field(page).pressSequentially(' Beți ceai.');
  await page.reload();
  await button(page, 'Modifică răspuns').click();
  await expect(field(page)).toHaveValue(`${answer} Beți ceai.`);
});

test('a picture that was sent before the page closed isn’t added to the question again', async ({
  page,
  platform,
  signIn,
}) => {
  const _id = demoId('consultație video');
  const picture = page.locator('file-picker li');
  // The edit still reaches the store, as the poll below shows, but the page gets no response and
  // can't know that the picture was saved.
  await holdBack(page, 'editQuestion');
  await signIn('patient');
  await page.goto(`/conversations/${_id}`);
  await button(page, 'Editează').click();
  await page.locator('input[type=file]').setInputFiles('platform/demo/files/ekg.png');
  await expect(picture.getByRole('img')).toBeVisible();
  await page.reload();
  await button(page, 'Editează').click();
  // Not sent yet, so the reload brings the picture back into the picker. After the save it must be
  // among the attached images instead, and just once.
  await expect(picture).toHaveCount(1);
  await button(page, 'Salvează').click();
  await expect.poll(() => platform.data.questions.get(_id)!.files).toHaveLength(1);
  await page.reload();
  await button(page, 'Editează').click();
  await expect(page.locator('attached-images').getByRole('img')).toHaveCount(1);
  await expect(picture).toHaveCount(0);
});

test('a doctor can take back a question from a colleague', async ({ page, platform, signIn }) => {
  const { _id, assignedDoctors } = accepted(platform);
  await signIn('doctor');
  await page.goto(`/conversations/${_id}`);
  await button(page, /Răspuns final/).click();
  await field(page).fill('Bună ziua!');
  // A colleague takes over while the draft is open. The first doctor stays among the assigned
  // doctors and can accept the question again, which brings the draft back once the type of answer
  // is chosen.
  platform.data.questions.update(_id, {
    acceptedBy: 'somebody',
    assignedDoctors: [...assignedDoctors!, { doctorId: 'somebody' }],
  });
  await expect(page.getByText('Un alt doctor a preluat această întrebare')).toBeVisible();
  await button(page, 'Acceptă').click();
  await expect(focused(page)).toHaveText('Alege o opțiune pentru răspuns');
  await button(page, /Răspuns final/).click();
  await expect(field(page)).toHaveValue('Bună ziua!');
});

test('a patient’s unsent edit stays visible when the doctor answers', async ({ page, platform, signIn }) => {
  const { _id } = accepted(platform);
  await signIn('patient');
  await page.goto('/conversations');
  await page.getByRole('link', { name: /Palpitații/ }).click();
  await expect(focused(page)).toHaveRole('heading');
  await expect(focused(page)).toContainText('Palpitații');
  await button(page, 'Editează').click();
  await page.locator('question-edit').getByLabel('Descriere').fill('Am uitat să spun că fumez.');

  answerQuestion(platform.backend, _id, userOf(platform, 'doctor')._id, { answer: 'Repaus.' });

  await expect(page.getByRole('status').getByText('Răspuns nou de la Dr. Ana Pădureanu')).toBeAttached();
  // Checks for presence in the page, not for a position on screen. The unsent edit must be shown
  // along with the new answer, now as a quotation instead of a form.
  await expect(page.getByRole('heading', { name: 'Răspuns', exact: true })).toBeAttached();
  await expect(page.getByText('Modificările tale nu au fost trimise.')).toBeVisible();
  await expect(page.locator('blockquote')).toHaveText('Am uitat să spun că fumez.');
  await button(page, 'Șterge textul').click();
  await expect.poll(() => platform.data.questions.get(_id)!.answers![0]!.seen).toBe(true);
  await expect(page.locator('question-edit')).toHaveCount(0);
});

test('a description that the patient has emptied stays empty after a reload', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = accepted(platform);
  const text = page.locator('question-edit').getByLabel('Descriere');
  await signIn('patient');
  await page.goto(`/conversations/${_id}`);
  await button(page, 'Editează').click();
  // An empty draft is different from no draft. If the page treated the empty text as missing, it
  // would fill in the stored description again.
  await text.fill('');
  await page.reload();
  await button(page, 'Editează').click();
  await expect(text).toHaveValue('');
});

test('after a reload during a save, the stored edit isn’t shown as unsent', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = accepted(platform);
  const text = page.locator('question-edit').getByLabel('Descriere');
  await holdBack(page, 'editQuestion');
  await signIn('patient');
  await page.goto(`/conversations/${_id}`);
  await button(page, 'Editează').click();
  await text.fill('Am uitat să spun că fumez.');
  await button(page, 'Salvează').click();
  // The reload must come after the edit is stored but before the page hears of it. The draft then
  // equals the stored description, so there is nothing unsent to show.
  await expect.poll(() => platform.data.questions.get(_id)!.description).toBe('Am uitat să spun că fumez.');
  await page.reload();
  answerQuestion(platform.backend, _id, userOf(platform, 'doctor')._id, { answer: 'Repaus.' });
  // Wait for the answer first. The two checks for absence below would mean little if they ran
  // before the page had received it.
  await expect(page.getByRole('heading', { name: 'Răspuns', exact: true })).toBeAttached();
  await expect(button(page, 'Editează')).toHaveCount(0);
  await expect(page.locator('question-edit')).toHaveCount(0);
});

test('a restored second opinion shows later corrections of the question before it can be paid', async ({
  page,
  platform,
  signIn,
}) => {
  await page.setViewportSize(screens.phone);
  const { _id } = platform.data.questions.update(demoId('eczemă'), { description: 'Mă mănâncă.' })!;
  const correct = (description: string) => platform.data.questions.update(_id, { description });
  const text = openDialog(page).getByLabel('Explică problema în detaliu');
  const note = page.getByText('Între timp s-a salvat aici altceva:');
  await signIn('patient');
  await page.goto(`/conversations/${_id}`);
  await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill('pădureanu');
  await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
  await button(page, 'Întreabă încă un doctor').click();
  // Nothing has been typed in the dialog yet, so its text follows the correction.
  correct('Mă mănâncă noaptea.');
  await expect(text).toHaveValue('Mă mănâncă noaptea.');
  // From here on the patient has a draft of their own. It comes back when the dialog is reopened,
  // without the note, because the stored description hasn't changed since the draft was written.
  await text.fill('Mă mănâncă\n\nnoaptea.');
  await button(page, 'Anulează').click();
  await button(page, 'Întreabă încă un doctor').click();
  await expect(text).toHaveValue('Mă mănâncă\n\nnoaptea.');
  await expect(note).toHaveCount(0);
  await button(page, 'Anulează').click();

  // This correction arrives while the dialog is closed. The next line waits until the page has it,
  // so that the reopened dialog can compare the draft with it.
  correct('Mă mănâncă noaptea. Sunt alergică la penicilină.');
  await expect(page.getByText('Sunt alergică la penicilină.')).toBeVisible();
  await button(page, 'Întreabă încă un doctor').click();
  await expect(text).toHaveValue('Mă mănâncă\n\nnoaptea.');
  // The first click doesn't lead to the payment but moves the focus to the note with the newer
  // description. The second click, after the patient could read it, goes on. On the phone-sized
  // screen the whole note must be scrolled into view.
  await button(page, 'Plătește').click();
  await expect(note).toBeFocused();
  await expect(note).toContainText('Sunt alergică la penicilină.');
  await expect(note).toBeInViewport({ ratio: 1 });
  await button(page, 'Plătește').click();
  await expect(button(page, 'Aprobă plata')).toBeVisible();
});

for (const width of [390, 290]) {
  test(`in a window ${width} pixels wide, an answered question opens at the patient’s unsent edit`, async ({
    page,
    platform,
    signIn,
  }) => {
    await page.setViewportSize({ width, height: 700 });
    const { _id } = accepted(platform);
    await signIn('patient');
    await page.goto(`/conversations/${_id}`);
    await button(page, 'Editează').click();
    await page.locator('question-edit').getByLabel('Descriere').fill('Am uitat să spun că fumez.');
    await page.goto('/conversations');
    // Forty lines are meant to be taller than the 700 pixel window, so the notice about the unsent
    // edit is fully visible only if the page opens at the right place.
    const answer = 'Bătăile pe care le simțiți sunt extrasistole.\n'.repeat(40);
    answerQuestion(platform.backend, _id, userOf(platform, 'doctor')._id, { answer });
    await page.getByRole('link', { name: /Palpitații/ }).click();
    await expect(page.locator('answer-card')).toBeInViewport();
    await expect(page.getByText('Modificările tale nu au fost trimise.')).toBeInViewport({ ratio: 1 });
  });
}

test('an unpaid question can’t be paid while it has unsaved changes', async ({ page, signIn }) => {
  await signIn('patient');
  await page.goto(`/conversations/${demoId('plată eșuată')}`);
  const pay = button(page, 'Plătește cu cardul');
  await button(page, 'Editează').click();
  const text = page.locator('question-edit').getByLabel('Descriere');
  const before = await text.inputValue();
  await expect(pay).toBeVisible();
  await text.fill(`${before} Am și febră.`);
  await expect(pay).toBeHidden();
  // Typing the original text again counts as no change, so the payment button returns without a
  // save.
  await text.fill(before);
  await expect(pay).toBeVisible();
  await text.fill(`${before} Am și febră.`);
  await button(page, 'Salvează').click();
  await expect(pay).toBeVisible();
});

test('a patient who edits a question sees links to its unanswered copies until the text is changed', async ({
  page,
  platform,
  signIn,
}) => {
  const question = accepted(platform);
  // Both copies point to the original through `duplicateQuestionId` and take over its text and its
  // lack of answers.
  const type = { ...question.type, duplicateQuestionId: question._id };
  const copies = [newId(), newId()].map((_id) => platform.data.questions.insert({ ...question, _id, type }));
  const links = page.getByRole('link', { name: 'Deschide conversația' });
  const text = page.locator('question-edit').getByLabel('Descriere');
  await signIn('patient');
  await page.goto(`/conversations/${question._id}`);
  await button(page, 'Editează').click();
  await expect(links).toHaveCount(2);
  await text.fill(`${question.description} Am și febră.`);
  // Once the text differs, the links give way to a single notice, not one for each copy. Restoring
  // the text brings the links back, and the last one leads to the copy inserted last.
  await expect(links).toHaveCount(0);
  await expect(page.getByText('Modificările de aici nu ajung la el.')).toHaveCount(1);
  await text.fill(question.description!);
  await links.last().click();
  await expect(page).toHaveURL(`/conversations/${copies[1]!._id}`);
});

test('a problem report is kept with its question until the server has accepted it', async ({
  page,
  signIn,
}) => {
  const message = report(page);
  const open = (name: string) => page.goto(`/conversations/${demoId(name)}`);
  const write = button(page, 'Raportează problemă');
  const texts = { tensiune: 'Nu pot deschide analizele.', extrasistole: 'Pacientul cere o factură.' };
  await signIn('doctor');
  const connection = await holdBack(page, 'reportProblem');
  // Each question must start with an empty report, so the draft of the first can't leak into the
  // second. The loop ends with the dialog of the second question open, and the next step sends
  // that report.
  for (const [name, text] of Object.entries(texts)) {
    await open(name);
    await write.click();
    await expect(message).toHaveValue('');
    await message.fill(text);
    await page.reload();
    await write.click();
    await expect(message).toHaveValue(text);
  }

  await clickInDialog(page, 'Trimite');
  await page.keyboard.press('Escape');
  // Leaves through a link in the page, not `goto`, because a full page load would drop the call
  // that is still waiting for its response.
  await page.getByRole('link', { name: 'Conversații' }).first().click();
  await expect(page).toHaveURL(/conversations$/);
  await connection.release('reportProblem');
  await expect(page.getByText('Mesajul a fost trimis')).toBeVisible();
  // The accepted report is gone and the other one is still there. Overriding a key keeps its
  // position, so the loop ends on the question whose report is written next.
  for (const [name, text] of Object.entries({ ...texts, extrasistole: '' })) {
    await open(name);
    await write.click();
    await expect(message).toHaveValue(text);
  }

  await message.fill('Pacientul cere o factură.');
  await clickInDialog(page, 'Trimite');
  await page.keyboard.press('Escape');
  await page.getByRole('link', { name: 'Conversații' }).first().click();
  await expect(page).toHaveURL(/conversations$/);
  await page.goBack();
  await write.click();
  // The report is extended while its shorter version is still on its way. The acceptance of the
  // shorter one must not delete the newer text.
  await message.fill('Pacientul cere o factură. Și o rețetă.');
  await connection.release('reportProblem');
  await expect(page.getByText('Mesajul a fost trimis')).toBeVisible();
  await page.reload();
  await write.click();
  await expect(message).toHaveValue('Pacientul cere o factură. Și o rețetă.');
});
