/*
 * Follows work that is still open when something else happens to it: an answer from another
 * device, a colleague who takes the question, an answer that arrives during an edit, and a page
 * that ends before its message leaves. Each test first puts the demo's question into the accepted
 * state, then acts in the browser and changes the same record directly on the platform, which
 * stands for the other person or device. The assertions then check that typed text survives and
 * that the page tells what happened.
 */
import type { Page } from '@playwright/test';
import type { Question } from '../model/records/question';
import { demoId } from '../platform/demo/demo-values';
import { answerQuestion } from '../platform/questions/answers';
import type { LocalPlatform } from '../platform/platform';
import { button, expect, test, userOf } from './fixtures';

/**
 * A locator is resolved anew at each use, so this follows the editor through reloads. A count of 0
 * means that the page has no textbox at all.
 */
const field = (page: Page) => page.getByRole('textbox').first();
const focused = (page: Page) => page.locator(':focus');

/** Puts the question before the demo's doctor, who has accepted it. */
function accepted(platform: LocalPlatform, more: Partial<Question> = {}) {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // The empty list drops answers from the demo data, so the question is open again. `more` is
  // spread last and can therefore override the fields above it.
  return platform.data.questions.update(demoId('palpitații'), {
    answers: [],
    acceptedBy: doctorId,
    assignedDoctors: [{ doctorId, assignedAt: new Date() }],
    ...more,
  })!;
}

test('an addition to a sent answer is a draft, and so is what was written beside another device', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = accepted(platform, { parentId: 'another' });
  await signIn('doctor');
  await page.goto(`/conversations/${_id}`);
  await field(page).fill('Scris pe telefon.');
  // Called on the backend and not through the page, so the open editor sees it as the same
  // doctor's answer from elsewhere. The sent text then comes first and the unsent text follows
  // after a blank line.
  answerQuestion(platform.backend, _id, userOf(platform, 'doctor')._id, { answer: 'Scris pe laptop.' });
  await expect(field(page)).toHaveValue('Scris pe laptop.\n\nScris pe telefon.');

  // Typing goes in at the caret, which has to be behind the merged text first.
  await field(page).press('ControlOrMeta+End');
  await field(page).pressSequentially(' Și încă ceva.');
  await page.reload();
  await expect(field(page)).toHaveValue('Scris pe laptop.\n\nScris pe telefon. Și încă ceva.');
  await button(page, 'Anulează').click();
  await expect(focused(page)).toHaveText(/Modifică răspuns/);
  // The second reload shows that cancelling also dropped the stored draft; otherwise the editor
  // would open with it again.
  await page.reload();
  await expect(button(page, 'Modifică răspuns')).toBeVisible();
  await expect(field(page)).toHaveCount(0);
});

test('a doctor learns that somebody else has the question, and where it went on', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = accepted(platform);
  await signIn('doctor');
  await page.goto(`/conversations/${_id}`);
  await button(page, /Răspuns final/).click();
  await field(page).fill('Bună ziua!');
  // Any id other than the doctor's own will do here, as the page only has to see that the question
  // is no longer theirs.
  platform.data.questions.update(_id, { acceptedBy: 'somebody' });
  await expect(page.getByText('Un alt doctor a preluat această întrebare')).toBeVisible();
  await button(page, 'Acceptă').click();
  await expect(field(page)).toHaveValue('Bună ziua!');
  // What took the place of the pressed button.
  await expect(focused(page)).toHaveText('Alege o opțiune pentru răspuns');

  // The copy keeps the question's fields; `_id` and `parentId` come after the spread so that they
  // replace the copied values.
  const { _id: childId } = platform.data.questions.insert({
    ...platform.data.questions.get(_id)!,
    _id: 'next',
    parentId: _id,
  });
  const doctorId = userOf(platform, 'doctor')._id;
  platform.data.questions.update(_id, { answers: [{ doctorId, answer: 'Repaus.' }], childId });
  await page.getByRole('link', { name: 'Deschide întrebarea suplimentară' }).click();
  await expect(page).toHaveURL(`/conversations/${childId}`);
});

test('an answer that comes while its question is open is said and read, and leaves the patient’s words', async ({
  page,
  platform,
  signIn,
}) => {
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
  await expect(page.getByRole('heading', { name: 'Răspuns', exact: true })).toBeAttached();
  await expect(page.getByText('Modificările tale nu au fost trimise.')).toBeVisible();
  await expect(page.locator('blockquote')).toHaveText('Am uitat să spun că fumez.');
  // The page reports the reading to the server in a call of its own, so the flag may arrive later
  // than the visible text.
  await expect.poll(() => platform.data.questions.get(_id)!.answers![0]!.seen).toBe(true);
  await button(page, 'Închide').click();
  await expect(page.locator('question-edit')).toHaveCount(0);
});

test('an answer whose page ended before it could leave is told as unsent, and is still here', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id, title } = accepted(platform);
  let isDead = true;
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      // With a handler set, the page's messages reach the server only through `send`. Dropping
      // just the answer keeps the rest of the connection working, so the page has no sign of a
      // failure.
      if (!isDead || !String(text).includes('"answerQuestion"')) server.send(text);
    });
  });
  await signIn('doctor');
  await page.goto(`/conversations/${_id}`);
  await button(page, /Răspuns final/).click();
  await field(page).fill('Bună ziua! Sunt nevinovate.');
  await button(page, 'Trimite răspuns').click();
  await button(page, 'Da, trimite').click();
  // Both dialogs have a button with the same name. Waiting for the second heading keeps the next
  // click from hitting the first dialog.
  await page.getByRole('heading', { name: 'Ai încărcat toate documentele necesare?' }).waitFor();
  await button(page, 'Da, trimite').click();
  await expect(field(page)).toBeHidden();

  // Loading another page ends the one that was still waiting for its answer to be sent.
  await page.goto('/conversations');
  const notice = page.getByText('Răspunsul tău nu a fost trimis');
  await expect(page.getByRole('link', { name: title }).filter({ has: notice })).toBeVisible();
  await page.getByRole('link', { name: title }).click();
  await expect(notice).toBeVisible();
  await expect(field(page)).toHaveValue('Bună ziua! Sunt nevinovate.');
  // The handler reads this variable for each message, so the next attempt gets through.
  isDead = false;
  await button(page, 'Trimite răspuns').click();
  await button(page, 'Da, trimite').click();
  await page.getByRole('heading', { name: 'Ai încărcat toate documentele necesare?' }).waitFor();
  await button(page, 'Da, trimite').click();
  await expect(page.locator('answer-card')).toContainText('Sunt nevinovate.');
  await page.goto('/conversations?filter=answeredByMe');
  await expect(page.getByText('Ai trimis răspuns').first()).toBeVisible();
  await expect(notice).toHaveCount(0);
});
