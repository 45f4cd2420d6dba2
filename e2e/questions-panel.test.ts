/*
 * Drives the administrators' question list and its dialogs in a browser while reading and writing
 * the data of a LocalPlatform directly. A test typically inserts a question with ask, signs in,
 * opens the list through urlOf and then compares the page with the stored record. Many tests write
 * to platform.data while a dialog is open, standing in for a colleague, patient or doctor, and
 * expect the page to follow without a reload. Calls are recorded, refused or held back before the
 * panel is opened, so that tests can control what the page knows at a given moment.
 */
import type { Page } from '@playwright/test';
import type { Question } from '../model/records/question';
import { referenceOf } from '../model/rules/anonymous-id';
import { DAY } from '../model/tables/durations';
import { changeFeedback } from '../platform/questions/feedback';
import { demoId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import {
  button,
  callsOf,
  changeDoctor,
  changePatient,
  clickInDialog,
  expect,
  holdBack,
  openDialog,
  refuseCalls,
  test,
  userOf,
} from './fixtures';

/**
 * Matches any row containing the title, ignoring case, so titles used side by side in one test
 * must not contain one another.
 */
const row = (page: Page, title: string) => page.getByRole('row').filter({ hasText: title });
/**
 * Searches by id with the filters set to "all", so the question stays listed when a test assigns,
 * answers or refunds it.
 */
const urlOf = ({ _id }: Pick<Question, '_id'>) =>
  `/control-panel/questions?assigned=all&answered=all&type=all&search=${_id}&page=1`;

/** Inserts a question, by default paid and without a doctor. */
const ask = (platform: LocalPlatform, question: Partial<Question> = {}) =>
  platform.data.questions.insert({
    title: 'Durere de umăr',
    description: 'De o săptămână.',
    owner: userOf(platform, 'patient')._id,
    baseId: 'umar',
    chosenDoctor: 'auto',
    createdAt: new Date(),
    type: { name: 'Simplă', price: 60, doctorFee: 22 },
    transactions: [{ errorCode: 0, updatedAt: new Date() }],
    answers: [],
    ...question,
  });

// The tests inside are registered once per width; the width in the group's title keeps their names
// apart.
for (const width of [390, 1280]) {
  test.describe(`On a ${width} px wide screen`, () => {
    test.use({ viewport: { width, height: 800 } });

    test('a question can be assigned to a doctor', async ({ browser, page, platform, signIn }) => {
      const { _id } = ask(platform, { medicalImagistics: [{ uploadLink: 'https://imagini.ro' }] });
      await signIn('admin');
      await page.goto('/control-panel');
      // The bare address leads to the list of unassigned questions, where the new question appears
      // because ask gives it no assigned doctor.
      await expect(page).toHaveURL('/control-panel/tasks?type=unassignedQuestions');
      await row(page, 'Durere de umăr').getByRole('link', { name: 'Vezi detalii' }).click();
      await expect(page).toHaveURL(new RegExp(`search=${_id}.*page=1`));

      await button(page, 'Asignează doctori').click();
      const dialog = page.getByRole('dialog');
      // Typed without diacritics on purpose: "padureanu" has to find "Pădureanu".
      await dialog.getByRole('combobox', { name: 'Alege un doctor' }).fill('padureanu');
      await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
      await expect(dialog.getByRole('button', { name: /^Dezasignează pe .*Ana Pădureanu/ })).toBeVisible();
      // Written straight to the data, as if the doctor had just accepted. The open dialog has to
      // show it without being reopened.
      platform.data.questions.update(_id, { acceptedBy: userOf(platform, 'doctor')._id });
      await expect(dialog.getByRole('link')).toContainText(/A acceptat întrebarea\..* - Default: /);
      await dialog.getByRole('textbox', { name: /Onorariu/ }).fill('30');
      await dialog.getByRole('button', { name: 'Salvează onorariul' }).click();
      // The click returns before the server has stored the fee, hence the polling. The question
      // starts with a fee of 22, so 30 can only come from this save.
      await expect.poll(() => platform.data.questions.get(_id)!.type!.doctorFee).toBe(30);
      await page.keyboard.press('Escape');
      // The question now has a doctor, so the list that was opened from the unassigned questions
      // is empty once the dialog is closed.
      await expect(page.getByText('Niciun rezultat')).toBeVisible();

      // A page made from the browser gets a context of its own, so signing in the doctor here
      // doesn't replace the administrator's session.
      const home = await browser.newPage({ baseURL: platform.rootUrl });
      await signIn('doctor', home);
      await home.goto('/conversations');
      await expect(home.getByRole('heading', { name: 'Durere de umăr' })).toBeVisible();
    });

    test('a double click refunds a question only once', async ({ browser, page, platform, signIn }) => {
      const question = ask(platform);
      const home = await browser.newPage({ baseURL: platform.rootUrl });
      await signIn('patient', home);
      await home.goto(`/conversations/${question._id}`);
      // Waiting for this button first proves that the conversation has loaded. The next check
      // would also pass on a page that is still empty.
      await expect(button(home, 'Factură')).toBeVisible();
      await expect(button(home, 'Returnare')).toBeHidden();

      await signIn('admin');
      await page.goto(urlOf(question));
      const refund = button(page, 'Marchează întrebarea ca fiind rambursată');
      await refund.click();
      // The second click follows at once, before the first refund can have been confirmed to the
      // page.
      await button(page, 'Restituie').dblclick();
      await expect(page.getByRole('dialog')).toBeHidden();
      await expect(refund).toBeHidden();
      await expect(page.getByRole('img', { name: 'Status plată: Plată returnată [cod 1002]' })).toBeVisible();
      // The refund is booked as an invoice with the negated price: 60 paid gives -60. A second
      // refund would make the list [-60, -60].
      const invoices = platform.data.invoices.find((invoice) => invoice.question === question._id);
      expect(invoices.map(({ price }) => price)).toEqual([-60]);
      // The patient's page has been open since before the refund, so the button must appear there
      // without a reload.
      await button(home, 'Returnare').click();
      await expect(home.getByRole('dialog')).toContainText('-60 RON');
    });
  });
}

test('a question can’t be assigned to a deactivated doctor', async ({ page, platform, signIn }) => {
  // The doctor is assigned before being deactivated, so that the dialog has an existing assignment
  // to show.
  const question = ask(platform, { assignedDoctors: [{ doctorId: userOf(platform, 'doctor')._id }] });
  changeDoctor(platform, { verified: false });
  await signIn('admin');
  await page.goto(urlOf(question));
  await button(page, 'Asignează doctori').click();
  // Deactivating a doctor doesn't hide an assignment that already exists, so it can still be
  // undone; only the search for new doctors leaves the doctor out.
  await expect(button(page, /^Dezasignează pe .*Ana Pădureanu/)).toBeVisible();
  await page.getByRole('combobox', { name: 'Alege un doctor' }).fill('padureanu');
  await expect(page.getByRole('listbox')).toHaveText('Nu s-a găsit niciun doctor');
});

test('an administrator’s dialog stays open when a colleague changes the question', async ({
  browser,
  page,
  platform,
  signIn,
}) => {
  // Triples the time limit, because ten dialogs are tried one after the other and several of them
  // need a colleague's page as well.
  test.slow();
  const { questions } = platform.data;
  const doctorId = userOf(platform, 'doctor')._id;
  const feedback = { userFeedbackText: 'Mulțumesc', thumbsUpOrDown: 'up' as const };
  const answers = [{ doctorId, answer: 'Da.', createdAt: new Date(), feedback }];
  const colleague = await browser.newPage({ baseURL: platform.rootUrl });
  await signIn('admin', colleague);

  // Goes through the colleague's own page and returns only when the assignment is stored, so the
  // change is real before the caller looks for its effects.
  const assign = async (question: Question) => {
    await colleague.goto(urlOf(question));
    await button(colleague, 'Asignează doctori').click();
    await colleague.getByRole('combobox', { name: 'Alege un doctor' }).fill('padureanu');
    await colleague.getByRole('option', { name: /Ana Pădureanu/ }).click();
    await expect.poll(() => questions.get(question._id)!.assignedDoctors).toHaveLength(1);
  };
  // Waits for the colleague's dialog to close, which marks the refund as done, before the first
  // administrator's dialog is checked.
  const refund = async (question: Question) => {
    await colleague.goto(urlOf(question));
    await button(colleague, 'Marchează întrebarea ca fiind rambursată').click();
    await expect(colleague.getByRole('dialog')).toContainText(`Cod ref. ${referenceOf(question)}`);
    await button(colleague, 'Restituie').click();
    await expect(colleague.getByRole('dialog')).toBeHidden();
  };
  // Leaves the question itself alone. Ten newer questions with the same answers match the same
  // filter and push it off the first page of the list.
  const askMore = async ({ answers }: Question) => {
    for (let count = 0; count < 10; count++) ask(platform, { title: 'Altă întrebare', answers });
  };
  // Assigns and answers in one write, so the question stops matching both parts of the filter
  // "assigned=false&answered=false".
  const answer = async ({ _id }: Question) => {
    questions.update(_id, { assignedDoctors: [{ doctorId }], answers });
  };

  // Locators are looked up again on each use, so this one and those built by field can be created
  // before a dialog exists and shared by the cases.
  const dialog = page.getByRole('dialog');
  const field = (name: string | RegExp) => dialog.getByRole('textbox', { name });
  // Each case opens a dialog with the button "opens", may type "text" into "types", and then lets
  // "happens" change the data. Afterwards the button "goesOn" must still be usable, unless
  // "notice" is set: then that message takes its place. For example, a note "Sună" is being typed
  // while a colleague assigns a doctor, and "Salvează" must still work.
  const cases = [
    {
      opens: 'Asignează doctori',
      types: field(/Onorariu/),
      text: '31',
      happens: assign,
      goesOn: 'Salvează onorariul',
    },
    { opens: 'Vezi detalii', happens: assign, goesOn: 'Urcă fișier' },
    { opens: 'Oferă întrebare gratuită', happens: answer, goesOn: 'Genereaza Cod' },
    { opens: 'Trimite notificare', types: field(/^Mesaj/), text: 'Bună', happens: assign, goesOn: 'Trimite' },
    { opens: 'Șterge întrebare', happens: askMore, goesOn: 'Șterge' },
    {
      opens: 'Marchează întrebarea ca fiind rambursată',
      happens: answer,
      notice: 'Întrebarea s-a schimbat între timp. Citește-o înainte să decizi.',
      goesOn: 'Restituie',
    },
    { opens: 'Marchează întrebarea ca fiind încheiată', happens: askMore, goesOn: 'Marchează întrebarea' },
    { opens: 'Adaugă notă', types: field('Notă'), text: 'Sună', happens: assign, goesOn: 'Salvează' },
    { opens: 'Thumbs up', isAnswered: true, happens: askMore, goesOn: 'Aprobă' },
    {
      opens: 'Feedback',
      isAnswered: true,
      edits: true,
      types: field('Descriere'),
      text: 'Mulțumesc mult',
      happens: askMore,
      goesOn: 'Modifică',
    },
  ];
  await signIn('admin');
  for (const [
    at,
    { opens, isAnswered, edits, types, text = '', happens, notice, goesOn },
  ] of cases.entries()) {
    // The index makes the title unique. It stays a single digit for these ten cases, so
    // "Întrebarea 1" can't also match an "Întrebarea 10".
    const question = ask(platform, { title: `Întrebarea ${at}`, answers: isAnswered ? answers : [] });
    await test.step(opens, async () => {
      // The double negation turns a missing isAnswered into "false"; otherwise the address would
      // contain "undefined".
      await page.goto(`/control-panel/questions?assigned=false&answered=${!!isAnswered}`);
      const listed = row(page, question.title!);
      await listed.getByRole('button', { name: opens }).click();
      if (edits) await button(page, 'Editează').click();
      await types?.fill(text);
      // The change has to happen now, with the dialog open and the text typed but not saved.
      await happens(question);
      // Once this newer question is listed, the page has received all changes.
      const createdAt = new Date(Date.now() + 1000);
      // Dated one second ahead, it is newer than the questions askMore may just have inserted and
      // so lands on the first page.
      const next = ask(platform, { title: `Următoarea ${at}`, answers: question.answers, createdAt });
      await expect(row(page, next.title!)).toBeVisible();
      // An answer can alter the decision to refund, so there the confirming button must go away
      // until the question has been read. In the other cases the change doesn't affect what the
      // administrator is doing.
      if (notice) {
        await expect(dialog).toContainText(notice);
        await expect(button(page, goesOn)).toBeHidden();
      } else await expect(button(page, goesOn)).toBeEnabled();
      if (types) await expect(types).toHaveValue(text);
      await page.keyboard.press('Escape');
      // With unsaved text, Escape doesn't close the dialog at once but asks first, and this button
      // gives the text up.
      if (types) await button(page, 'Renunță').click();
      // Once the dialog is closed the row has to go: the question either has a doctor by now or
      // has been pushed off the page by newer ones.
      await expect(listed).toHaveCount(0);
      // Clears the two questions of this case. Those from askMore stay, but they are older than
      // the questions of later cases and so don't displace them.
      questions.remove(question._id);
      questions.remove(next._id);
    });
  }

  // From here on a single question goes through a colleague's refund, a colleague's note and its
  // deletion, each while a dialog for it is open.
  const question = ask(platform, { title: 'Aceeași întrebare' });
  await page.goto(urlOf(question));
  await button(page, 'Marchează întrebarea ca fiind rambursată').click();
  // The colleague completes the same refund that the first administrator has open but hasn't
  // confirmed.
  await refund(question);
  await expect(dialog).toContainText('Plata a fost deja restituită.');
  await expect(button(page, 'Restituie')).toBeHidden();
  await page.keyboard.press('Escape');
  await button(page, 'Adaugă notă').click();
  await field('Notă').fill('Sună');
  // A different note is stored while "Sună" is still a draft. The dialog must quote the stored
  // text instead of replacing the draft with it.
  questions.update(question._id, { note: { content: 'Revine luni.' } });
  await expect(dialog).toContainText('s-a salvat aici altceva: „Revine luni.”');
  questions.remove(question._id);
  await expect(dialog).toContainText('Întrebarea a fost ștearsă între timp.');
  // Even with the question gone, the draft stays readable, so that its text can be copied
  // elsewhere.
  await expect(field('Notă')).toHaveValue('Sună');
});

test('when a patient’s consents change, an open notification dialog keeps the chosen app and push channels', async ({
  page,
  platform,
  signIn,
}) => {
  const question = ask(platform);
  await signIn('admin');
  await page.goto(urlOf(question));
  await button(page, 'Trimite notificare').click();
  const channel = (name: string) => page.getByRole('dialog').getByRole('switch', { name });
  // Switches App off by hand, which makes it a choice of the administrator that later updates must
  // respect.
  await channel('App').press('Space');
  await expect(channel('Email')).toBeChecked();
  // Withdraws the patient's consents while the dialog is open; only Email is expected to react.
  platform.data.users.update(question.owner!, { marketingCommunicationOptions: [] });
  // This comes first because it proves that the change has arrived. The next two checks expect
  // nothing to have changed and would otherwise pass too early.
  await expect(channel('Email')).not.toBeChecked();
  await expect(channel('App')).not.toBeChecked();
  await expect(channel('Push')).toBeChecked();
});

test('the text of a note stays in its field when saving fails', async ({ page, platform, signIn }) => {
  const question = ask(platform);
  await signIn('admin');
  // Set before the panel is opened, so that the later click on "Salvează" meets a refused call.
  await refuseCalls(page, 'updateQuestionNote');
  await page.goto(urlOf(question));
  await button(page, 'Adaugă notă').click();
  const note = page.getByRole('textbox', { name: 'Notă' });
  await note.fill('Sună pacientul');
  await button(page, 'Salvează').click();
  await expect(page.getByText('Nota nu a putut fi salvată.')).toBeVisible();
  await expect(note).toHaveValue('Sună pacientul');
});

test('text typed while a note is being saved isn’t lost', async ({ page, platform, signIn }) => {
  const question = ask(platform);
  // Holds the sending of the intercepted save until the test calls it; undefined means that the
  // save hasn't been sent yet.
  let letGo: (() => void) | undefined;
  // Only sockets opened after this call are intercepted, so it has to come before signing in and
  // opening the panel.
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    // Once a handler is set, the page's messages are no longer forwarded by themselves, so each
    // one has to be passed on here. Messages from the server still reach the page on their own.
    socket.onMessage((text) => {
      if (String(text).includes('"updateQuestionNote"')) letGo = () => server.send(text);
      else server.send(text);
    });
  });
  await signIn('admin');
  await page.goto(urlOf(question));
  await button(page, 'Adaugă notă').click();
  const note = page.getByRole('textbox', { name: 'Notă' });
  await note.fill('Sună');
  await button(page, 'Salvează').click();
  // Waits until the save is on hold. Anything typed from here on is certain to be typed while the
  // note is being saved.
  await expect.poll(() => !!letGo).toBe(true);
  await note.fill('Sună luni');
  letGo!();
  // The stored note is the text at the time of the click, not the longer one typed since.
  await expect.poll(() => platform.data.questions.get(question._id)!.note?.content).toBe('Sună');
  // The field now differs from the stored note, so it must be possible to save again.
  await expect(button(page, 'Salvează')).toBeEnabled();
  await expect(note).toHaveValue('Sună luni');
});

test('an administrator’s correction of a patient’s feedback on one answer doesn’t change the feedback on another answer', async ({
  page,
  platform,
  signIn,
}) => {
  // Both answers come from the same doctor and differ only in their feedback, so a mix-up between
  // them shows in the text or the nickname.
  const answers = ['Bun', 'Foarte bun'].map((userFeedbackText, index) => ({
    doctorId: userOf(platform, 'doctor')._id,
    answer: 'Da.',
    createdAt: new Date(),
    feedback: { userFeedbackText, nickname: `Mara ${index}`, thumbsUpOrDown: 'up' as const },
  }));
  const question = ask(platform, { answers });
  const feedbackOf = (index: number) => platform.data.questions.get(question._id)!.answers![index]!.feedback;
  // Keeps the responses to these two calls from the page until release is called, which makes the
  // state in between observable.
  const { release } = await holdBack(page, 'displayFeedbackInDoctorProfile', 'ignoreFeedback');
  await signIn('admin');
  await page.goto(urlOf(question));
  const open = () => button(page, 'Feedback').first().click();
  await open();
  await button(page, 'Editează').first().click();
  await page.keyboard.press('Escape');

  await open();
  const text = page.getByRole('textbox', { name: 'Descriere' });
  // The form opened for the first answer must not come back when the dialog is reopened.
  await expect(text).toHaveCount(0);
  await button(page, 'Editează').nth(1).click();
  await expect(text).toHaveValue('Foarte bun');
  // Saves a correction of the second feedback past the page, as a colleague would.
  const correct = (enchantedFeedbackText: string) =>
    changeFeedback(platform.backend, question._id, 1, { enchantedFeedbackText });
  // Nothing has been typed yet, so the field simply takes over the colleague's text.
  correct('Bun de la o colegă');
  await expect(text).toHaveValue('Bun de la o colegă');
  await text.fill('Excelent');
  // Now the field holds "Excelent", so the colleague's newer text may only be announced and must
  // not overwrite it.
  correct('Bun de tot');
  await expect(page.getByText('Între timp s-a salvat aici altceva: „Bun de tot”')).toBeVisible();
  await button(page, 'Modifică').click();
  await expect(page.getByRole('dialog')).toContainText('Excelent');
  // Reads both corrections together, so that a save under the wrong index shows up: the first must
  // stay undefined while the second changes.
  const corrected = () => [0, 1].map((index) => feedbackOf(index)!.enchantedFeedbackText);
  expect(corrected()).toEqual([undefined, 'Excelent']);
  // Editing starts from the patient's own words again, and saving them without typing stores them
  // as the correction.
  await button(page, 'Editează').nth(1).click();
  await expect(text).toHaveValue('Foarte bun');
  await button(page, 'Modifică').click();
  await expect(text).toHaveCount(0);
  expect(corrected()).toEqual([undefined, 'Foarte bun']);

  await button(page, 'Generează imagine').last().click();
  // A count of one shows that the picture was made for the last answer and not for both.
  await expect(button(page, 'Șterge imagine')).toHaveCount(1);
  await expect(page.getByRole('img', { name: 'Testimonialul ca imagine' })).toBeVisible();
  await button(page, 'Aprobă').first().click();
  await expect(page.getByText('Doctorul a fost notificat')).toBeVisible();
  await page.locator('stored-switch').click();
  await release('displayFeedbackInDoctorProfile');
  expect(feedbackOf(0)!.visibleToAll).toBe(true);
  // Withdrawing the approval also has to end the publication, so the switch turns off with it.
  await button(page, 'Dezaprobă').click();
  await expect(page.getByRole('switch')).not.toBeChecked();
  // The response is still held back here: the page already shows the switch off, and the button is
  // marked as busy.
  await expect(button(page, 'Dezaprobă')).toHaveAttribute('aria-disabled', 'true');
  await release('displayFeedbackInDoctorProfile');
  await expect.poll(() => feedbackOf(0)).toMatchObject({ approved: false, visibleToAll: false });
  await button(page, 'Ignoră').first().click();
  // The second feedback's form is opened while ignoring the first is still unanswered. The late
  // response must leave that form and its text alone.
  await button(page, 'Editează').last().click();
  await release('ignoreFeedback');
  await expect(page.getByText('Feedback-ul a fost ignorat')).toBeVisible();
  await expect(text).toHaveValue('Foarte bun');
  await button(page, 'Anulează').first().click();
  await button(page, 'Ignoră').click();
  await release('ignoreFeedback');
  // Both feedbacks have been ignored, so the dialog has nothing left to offer and closes by
  // itself.
  await expect(page.getByRole('dialog')).toBeHidden();
  expect(feedbackOf(1)!.ignored).toBe(true);
});

test('correcting the feedback on the first answer deletes its picture, even if no response arrives', async ({
  page,
  platform,
  signIn,
}) => {
  // Only the first answer has a picture. The second serves to check that editing one answer leaves
  // the other's picture in place.
  const answers = ['mara.png', undefined].map((feedbackImage) => ({
    doctorId: userOf(platform, 'doctor')._id,
    answer: 'Da.',
    feedback: { userFeedbackText: 'Bun', thumbsUpOrDown: 'up' as const, feedbackImage },
  }));
  const question = ask(platform, { answers });
  const first = () => platform.data.questions.get(question._id)!.answers![0]!.feedback!;
  const { release } = await holdBack(page, 'updateFeedback', 'generateFeedbackImage');
  await signIn('admin');
  await page.goto(urlOf(question));
  await button(page, 'Feedback').first().click();
  await button(page, 'Editează').last().click();
  await button(page, 'Modifică').click();
  await release('updateFeedback');
  await expect(button(page, 'Modifică')).toHaveCount(0);
  expect(first().feedbackImage).toBe('mara.png');

  await button(page, 'Editează').first().click();
  await button(page, 'Modifică').click();
  // Closes the dialog while the response is still held back, so the picture's deletion can't
  // depend on the page receiving it.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  // The correction is stored although its response hasn't been released: holdBack delays what the
  // page hears, not what the server does.
  await expect.poll(() => first().enchantedFeedbackText).toBe('Bun');
  expect(first().feedbackImage).toBeUndefined();
  await release('updateFeedback');

  // The picture is only stored after the click on "Modifică": the server may run other calls while it draws.
  platform.methods['generateFeedbackImage'] = () => 'mara.png';
  await button(page, 'Feedback').first().click();
  await button(page, 'Generează imagine').first().click();
  await button(page, 'Editează').first().click();
  await page.getByRole('textbox', { name: 'Nickname' }).fill('M.');
  await button(page, 'Modifică').click();
  // Gives an update that is wrongly sent before the picture's response time to reach the server.
  // It would then run before the next line stores the picture, and the picture would survive.
  await page.waitForTimeout(500);
  changeFeedback(platform.backend, question._id, 0, { feedbackImage: 'mara.png' });
  await release('generateFeedbackImage');
  // The nickname arrives with the update, so once it is there, the update has had its chance to
  // remove the picture.
  await expect.poll(() => first().nickname).toBe('M.');
  expect(first().feedbackImage).toBeUndefined();
});

test('failing to publish a patient’s feedback shows a single error', async ({ page, platform, signIn }) => {
  const answers = [true, false].map((approved) => ({
    doctorId: userOf(platform, 'doctor')._id,
    answer: 'Da.',
    feedback: { userFeedbackText: 'Bun', thumbsUpOrDown: 'up' as const, approved },
  }));
  const question = ask(platform, { answers });
  await refuseCalls(page, 'ignoreFeedback', 'displayFeedbackInDoctorProfile');
  await signIn('admin');
  await page.goto(urlOf(question));
  await button(page, 'Feedback').first().click();
  await page.locator('stored-switch').click();
  // A list given to toHaveText must match in length too, so a second message would fail the test.
  await expect(page.locator('.toasts .message')).toHaveText([
    'A aparut o eroare iar feedback-ul nu s-a actualiat',
  ]);
  // The refused call must leave the switch off, in agreement with the stored feedback.
  await expect(page.getByRole('switch')).not.toBeChecked();
  await button(page, 'Ignoră').click();
  await expect(page.locator('.toasts .message').last()).toHaveText(
    'A aparut o eroare neprevazuta la ignorarea feedbackului!',
  );
});

test('a video consultation can be moved to another free hour', async ({ page, platform, signIn }) => {
  const doctor = platform.data.users.findOne(({ doctorProfile }) => doctorProfile?.videoMeeting)!;
  // One hour ahead, so the call hasn't begun; it lasts 1,800,000 ms, which is 30 minutes.
  const start = new Date(Date.now() + 3_600_000);
  const question = ask(platform, {
    isVideoMeeting: true,
    chosenDoctor: doctor._id,
    assignedDoctors: [{ doctorId: doctor._id, assignedAt: new Date() }],
    videoMeetingDetails: {
      date: start,
      interval: { startingTime: start, endingTime: new Date(start.getTime() + 1_800_000) },
    },
  });
  await signIn('admin');
  // Records the calls that really move the consultation, for the count at the end.
  const moves = callsOf(page, 'updateVideoMeetingTimeSlotInterval');
  const { release } = await holdBack(page, 'timeSlotIsAvailable');
  await page.goto(urlOf(question));
  await button(page, 'Asignează doctori').click();
  const callNotice = page.getByText('Consultația video rămâne la doctorul de acum');
  await expect(callNotice).toBeVisible();
  // The notice follows the doctor's verification while the dialog is open. The doctor is verified
  // again before the schedule is used.
  changeDoctor(platform, { verified: false }, doctor._id);
  await expect(callNotice).toBeHidden();
  changeDoctor(platform, { verified: true }, doctor._id);
  await page.getByText('Program Doctor').click();
  const save = button(page, 'Salveaza noul interval orar');
  await expect(save).toBeDisabled();
  await expect(page.locator('[aria-description="Are intervale libere"]').first()).toBeVisible();
  const hour = button(page, /^\d\d:\d\d$/).first();
  await hour.click();
  const notice = page.getByText('Noul interval orar nu este salvat încă.');
  // Clicking the same text folds the schedule away. The notice has to remain as a reminder, and
  // unfolding must show the hour still selected.
  await page.getByText('Program Doctor').click();
  await expect(notice).toBeVisible();
  await page.getByText('Program Doctor').click();
  await expect(hour).toHaveAttribute('aria-pressed', 'true');
  await save.click();
  // The calendar is locked while the availability check is pending, so the hour can't change
  // between the check and the move.
  await expect(page.locator('video-meeting-calendar')).toHaveJSProperty('inert', true);
  await release('timeSlotIsAvailable');
  await expect(page.getByText('Intrebarea s-a actualziat cu success.')).toBeVisible();
  const moved = platform.data.questions.get(question._id)!.videoMeetingDetails!.interval!;
  expect(moved.startingTime.getTime()).not.toBe(start.getTime());
  await expect(notice).toBeHidden();

  const chooseLastHour = async () => {
    await page.getByText('Program Doctor').click();
    await button(page, /^\d\d:\d\d$/)
      .last()
      .click();
  };
  await chooseLastHour();
  const check = platform.methods['timeSlotIsAvailable'];
  platform.methods['timeSlotIsAvailable'] = () => false;
  await save.click();
  // The dialog is closed before the check has answered, so the failure has to be reported on the
  // page itself.
  await page.keyboard.press('Escape');
  await expect(openDialog(page)).toHaveCount(0);
  await release('timeSlotIsAvailable');
  await expect(page.getByText('Intervalul orar nu a putut fi schimbat.')).toBeVisible();
  platform.methods['timeSlotIsAvailable'] = check;

  await button(page, 'Asignează doctori').click();
  await chooseLastHour();
  // The other consultation runs from an hour after the test's start to 30 days ahead, long enough
  // to overlap the hour just chosen. It is inserted after the choice, so the hour was still free
  // when it was selected.
  const endingTime = new Date(Date.now() + 30 * DAY);
  const interval = { startingTime: start, endingTime };
  ask(platform, {
    isVideoMeeting: true,
    chosenDoctor: doctor._id,
    videoMeetingDetails: { date: start, interval },
  });
  await save.click();
  await release('timeSlotIsAvailable');
  await expect(page.getByText('Intervalul orar ales nu este disponibil')).toBeVisible();
  // Of three attempts only the first found its hour free. The other two must stop after the check,
  // without calling the move.
  expect(moves).toHaveLength(1);
});

test('"Asignează doctori" warns that a new doctor makes a past call count as missed', async ({
  page,
  platform,
  signIn,
}) => {
  const doctorId = userOf(platform, 'doctor')._id;
  // The call began a day ago and ended 30 minutes later, and the doctor was assigned the day
  // before it, so it is over without an answer.
  const startingTime = new Date(Date.now() - DAY);
  const endingTime = new Date(startingTime.getTime() + 1_800_000);
  const question = ask(platform, {
    isVideoMeeting: true,
    chosenDoctor: doctorId,
    assignedDoctors: [{ doctorId, assignedAt: new Date(Date.now() - 2 * DAY) }],
    videoMeetingDetails: { date: startingTime, interval: { startingTime, endingTime } },
  });
  await signIn('admin');
  await page.goto(urlOf(question));
  await button(page, 'Asignează doctori').click();
  const warning = page.getByText('toți citesc imediat că nu a avut loc');
  await expect(warning).toBeVisible();
  // After an acceptance the warning also has to say that the doctor who accepted must be taken off
  // the list.
  platform.data.questions.update(question._id, { acceptedBy: doctorId });
  await expect(warning).toContainText('scoate-l din listă pe cel care a acceptat întrebarea');
  // An answer from the doctor means that the call no longer counts as missed, so there is nothing
  // left to warn about.
  platform.data.questions.update(question._id, {
    answers: [{ doctorId, answer: 'Odihnă.', createdAt: new Date() }],
  });
  await expect(warning).toBeHidden();
});

test('the refund dialog names the doctor, and its error message the question', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id: chosenDoctor, doctorProfile } = userOf(platform, 'doctor');
  // Overrides the default "auto" with a doctor's id, so that the refund dialog has a name to show.
  const question = ask(platform, { chosenDoctor });
  await refuseCalls(page, 'refundQuestion');
  await signIn('admin');
  await page.goto(urlOf(question));
  await button(page, 'Marchează întrebarea ca fiind rambursată').click();
  await expect(openDialog(page)).toContainText(`Doctor: ${doctorProfile!.prefix} Ana Pădureanu`);
  // Starts listening before the click, because the native message box opens during it. With a
  // listener in place Playwright leaves the box open, so it must be dismissed below.
  const alert = page.waitForEvent('dialog');
  // The message box blocks the page, so the click must not wait for anything that follows it.
  await button(page, 'Restituie').click({ noWaitAfter: true });
  expect((await alert).message()).toContain(`Durere de umăr\nCod ref. ${referenceOf(question)}\n`);
  await (await alert).dismiss();
});

test('an administrator can stop a question from being offered to further groups of doctors', async ({
  page,
  platform,
  signIn,
}) => {
  const question = ask(platform, {
    chosenDoctor: 'dynamic',
    preference: 'Cardiologie',
    numberOfGroupsAssigned: 1,
  });
  // Planned an hour ahead, so that it doesn't come due while the test is running.
  const event = platform.data.scheduledEvents.insert({
    properties: { type: 'Dynamic Doctors Groups Assignment', questionId: question._id },
    executionDate: new Date(Date.now() + 3_600_000),
  });
  // Holds back the list of planned events, so that the note can be started before the
  // administrator's first click gets its result.
  const { release } = await holdBack(page, 'scheduledEventsByQuestionId');
  await signIn('admin');
  await page.goto(urlOf(question));
  await button(page, /grupuri de doctori/).click();
  await button(page, 'Adaugă notă').click();
  const note = page.getByRole('textbox', { name: 'Notă' });
  await note.fill('Sună');
  await release('scheduledEventsByQuestionId');
  await button(page, 'Șterge').click();
  await expect.poll(() => platform.data.scheduledEvents.get(event._id)).toBeUndefined();
  // Deleting the planned event opens and closes on top of the note's dialog, whose unsaved text
  // must survive.
  await expect(note).toHaveValue('Sună');
  await clickInDialog(page, 'Salvează');
  await expect(button(page, /grupuri de doctori/)).toHaveCount(0);
});

test('an administrator can add a file to a question while another question’s file uploads', async ({
  page,
  platform,
  signIn,
}) => {
  const [slow, question] = [ask(platform, { title: 'Durere de șold' }), ask(platform)];
  const filesOf = ({ _id }: Question) => platform.data.questions.get(_id)!.files;
  const addFile = async ({ title }: Question) => {
    await row(page, title!).getByRole('button', { name: 'Vezi detalii' }).click();
    // Waiting starts before the click that opens the file chooser; otherwise the event could be
    // missed.
    const chooser = page.waitForEvent('filechooser');
    await button(page, 'Urcă fișier').click();
    await (await chooser).setFiles({ name: 'scrisoare', mimeType: '', buffer: Buffer.from('Bună ziua') });
  };
  let goOn = () => {};
  // The promise runs its function at once, so goOn already holds the real resolver when the test
  // reaches its call.
  const isHeld = new Promise<void>((resolve) => (goOn = resolve));
  // Stops requests whose address contains the first question's id. The list's own address doesn't,
  // so the page still loads.
  await page.route(new RegExp(slow._id), (route) => isHeld.then(() => route.continue()));
  await signIn('admin');
  await page.goto('/control-panel/questions?assigned=false&answered=false');
  await addFile(slow);
  // The first dialog is closed while its upload is still waiting, which must not cancel the
  // upload.
  await button(page, 'Închide').last().click();
  await addFile(question);
  // The second file is stored while the first is held, so the uploads don't wait for one another.
  await expect.poll(() => filesOf(question)).toMatchObject([{ admin: true }]);
  await expect(page.getByRole('dialog')).toContainText('"admin": true');
  goOn();
  await expect.poll(() => filesOf(slow)).toMatchObject([{ admin: true }]);
});

test('HTML written by users is shown as text in the control panel', async ({ page, platform, signIn }) => {
  // Contains a quote that would end an attribute, an image with an error handler, a script and a
  // template expression. If the markup were run, it would set window.hasRun.
  const hostile = `"><img src=x onerror="window.hasRun=1"><script>window.hasRun=1</script>{{constructor}}`;
  const { _id: doctorId } = userOf(platform, 'doctor');
  changePatient(platform, { firstName: hostile });
  changeDoctor(platform, { firstName: hostile, about: hostile });
  const question = ask(platform, {
    title: hostile,
    description: hostile,
    source: hostile,
    preference: hostile,
    note: { content: hostile },
    patientDetails: { nickname: hostile, city: hostile },
    assignedDoctors: [{ doctorId }],
    answers: [
      {
        doctorId,
        answer: hostile,
        createdAt: new Date(),
        feedback: {
          userFeedbackText: hostile,
          nickname: hostile,
          thumbsUpOrDown: 'up',
          createdAt: new Date(),
        },
        remoteConsultation: {
          finalConsultationDate: { date: '01.02.2030', hour: '10', minute: '00' },
          patientConsultationURL: 'javascript:window.hasRun=1',
        },
      },
    ],
  });
  await signIn('admin');
  // The question appears among these tasks because its positive feedback hasn't been approved.
  await page.goto('/control-panel/tasks?type=feedbacksToApprove');
  await expect(row(page, hostile)).toBeVisible();
  await page.goto(urlOf(question));
  await expect(row(page, hostile)).toBeVisible();
  // These dialogs show different parts of the same question. The note's button is called "Editează
  // notă" here because the question already has a note.
  for (const name of [
    'Vezi detalii',
    'Asignează doctori',
    'Trimite notificare',
    'Șterge întrebare',
    'Editează notă',
    'Feedback',
  ]) {
    await button(page, name).first().click();
    await expect(page.getByRole('dialog')).toBeVisible();
    // The answer's consultation address uses the javascript: scheme, which must not become a link.
    await expect(page.locator('dialog[open] a[href^="javascript"]')).toHaveCount(0);
    await page.keyboard.press('Escape');
  }
  expect(await page.evaluate(() => 'hasRun' in window)).toBe(false);
});

test('only administrators load the code of the control panel', async ({ browser, platform, signIn }) => {
  // Opens the address in a context of its own and counts the loaded scripts that contain the
  // panel's code. The third parameter is where the visit should end: the address itself, or the
  // login page for those who are turned away.
  const panelCode = async (role: 'patient' | 'doctor' | 'admin', address: string, end = address) => {
    const page = await browser.newPage({ baseURL: platform.rootUrl });
    const scripts: Promise<string>[] = [];
    // Attached before signing in, so that scripts loaded on the way there count as well.
    page.on('response', (response) => {
      // A body that can't be read counts as empty text, so a single lost response doesn't fail the
      // whole count.
      if (response.request().resourceType() === 'script') scripts.push(response.text().catch(() => ''));
    });
    await signIn(role, page);
    await page.goto(address);
    await page.waitForURL(end);
    // Scripts may load only when a page needs them, so counting waits until the network is quiet.
    await page.waitForLoadState('networkidle');
    return (await Promise.all(scripts)).filter((code) => code.includes('control-panel-questions')).length;
  };
  const panel = '/control-panel/questions?assigned=all&answered=all&type=all&search=&page=1';
  // Shows that the searched text does occur in the panel's code. Without this, the zeros below
  // would prove nothing.
  expect(await panelCode('admin', panel)).toBeGreaterThan(0);
  expect(await panelCode('patient', panel, '/login')).toBe(0);
  expect(await panelCode('doctor', panel, '/login')).toBe(0);
  expect(await panelCode('patient', `/conversations/${demoId('palpitații')}`)).toBe(0);
  expect(await panelCode('doctor', `/conversations/${demoId('palpitații')}`)).toBe(0);
});
