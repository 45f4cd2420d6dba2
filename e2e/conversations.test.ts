/*
 * Drives the conversation list in a real browser, as patient, doctor and administrator, against a
 * platform that runs locally. Tests shape the data by writing straight to the platform's tables
 * through `ask`, `removeQuestions` and `changeDoctor`, often while the page is open, and then wait
 * for the page to follow without a reload. Many counts rest on the demo data: the patient starts
 * with more than ten conversations, of which the list first shows ten. Tests that need exact
 * contents therefore remove questions before they add their own. Where an end state isn't enough,
 * observers in the page record what the list showed on the way there.
 */
import type { Page } from '@playwright/test';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { DefaultPriceSettings } from '../model/tables/prices';
import { QuestionName } from '../model/tables/question-kinds';
import type { Question } from '../model/records/question';
import { demoLogins } from '../platform/demo/demo-data';
import type { LocalPlatform } from '../platform/platform';
import { button, changeDoctor, expect, waitUntilLoaded, test, userOf } from './fixtures';
import { inputMethods, tabTo } from './input-methods';

/**
 * A locator looks up its elements anew at each use, so it can be created before the cards exist
 * and stays valid when the list is drawn again.
 */
const cards = (page: Page) => page.locator('[conversation-preview]');
/**
 * The text is matched as a substring of the whole card and without regard to case, so 'Tensiune'
 * finds 'Tensiune mare la tatăl meu'. A title that is part of another one would match both cards.
 */
const card = (page: Page, title: string) => cards(page).filter({ hasText: title });
const searchBox = (page: Page) => page.getByPlaceholder('Caută după nume sau subiect');
/**
 * Reads the headings at once without waiting for cards, which is why callers wrap it in
 * `expect.poll`.
 */
const titles = (page: Page) => cards(page).getByRole('heading').allInnerTexts();

/**
 * Returns a handle to an array that lives in the page and keeps growing, so callers read it with
 * `jsonValue()` at the end. The array survives navigation within the app but not a page load, so
 * nothing may reload the page between the two steps.
 */
const watchCards = (page: Page) =>
  page.evaluateHandle(() => {
    const numbers: number[] = [];
    new MutationObserver(() => {
      const now = document.querySelectorAll('[conversation-preview]').length;
      // Many mutations leave the number of cards unchanged, and those are skipped. The array is
      // empty at first and `at(-1)` gives undefined, so the first mutation is recorded whatever
      // the number is.
      if (now !== numbers.at(-1)) numbers.push(now);
    }).observe(document.body, { subtree: true, childList: true });
    return numbers;
  });

/**
 * Inserts a free, unanswered question and returns the record, whose `_id` callers use for later
 * updates. `more` is spread last, so it can replace any default, for example `updatedAt` or
 * `type`.
 */
const ask = ({ data }: LocalPlatform, title: string, more: Partial<Question> = {}) => {
  const now = new Date();
  return data.questions.insert({
    title,
    description: 'Ce pot face?',
    type: { name: QuestionName.FREE, price: 0, doctorFee: 10 },
    createdAt: now,
    updatedAt: now,
    answers: [],
    ...more,
  });
};
/**
 * The predicate may return any value, and a truthy one selects the question for removal.
 */
const removeQuestions = ({ data }: LocalPlatform, meets: (question: Question) => unknown) =>
  data.questions.find(meets).forEach(({ _id }) => data.questions.remove(_id));

test.describe('Links to the conversations', () => {
  // The steps run once per input method, and `hand` hides whether they are done by one method or
  // another.
  for (const [name, hand] of Object.entries(inputMethods)) {
    test(`a logged-out patient has to log in first and then sees the conversations (${name})`, async ({
      page,
    }) => {
      await page.goto('/conversations?filter=myConversations');
      await expect(page).toHaveURL(({ pathname }) => pathname === '/login');
      // `searchParams.get` decodes the value, so the target is compared in plain form. It has no
      // leading slash.
      expect(new URL(page.url()).searchParams.get('redirect')).toBe('conversations?filter=myConversations');
      const { email, password } = demoLogins.find(({ role }) => role === 'patient')!;
      await hand.type(page.getByPlaceholder('Adresă de e-mail'), email);
      await hand.press(button(page, 'Continuă'));
      await hand.type(page.getByPlaceholder('Parolă'), password);
      await page.keyboard.press('Enter');
      // The comparison includes the query, so this also checks that the filter from the link is
      // gone after the login.
      await expect(page).toHaveURL('/conversations');
      await expect(cards(page)).toHaveCount(10);
      await expect(page).toHaveTitle('Întrebările mele | Kelvora');
    });
  }

  test('a link from an e-mail logs the doctor in only if its token is valid', async ({ page, platform }) => {
    const { _id: uid } = userOf(platform, 'doctor');
    await page.goto(`/conversations?filter=answeredByMe&token=wrong&uid=${uid}`);
    await expect(page).toHaveURL(({ pathname }) => pathname === '/login');

    // The valid token is issued after the failed attempt, so the first visit can't have used it
    // up.
    const token = platform.services.credentials.issue(uid, 'one-time-login');
    await page.goto(`/conversations?filter=answeredByMe&token=${token}&uid=${uid}`);
    // The login removes the token from the URL.
    await expect(page).toHaveURL('/conversations?filter=answeredByMe');
    // Without a value, this checks just that the attribute is present.
    await expect(button(page, 'Răspunse')).toHaveAttribute('aria-current');
    await expect(card(page, 'Extrasistole pe holter')).toBeVisible();
  });

  test('the conversations’ old URL sends administrators to the control panel', async ({ page, signIn }) => {
    await signIn('admin');
    await page.goto('/questions-and-answers');
    await expect(page).toHaveURL('/control-panel/dashboard');
  });
});

for (const width of [390, 1280]) {
  test.describe(`In a ${width} px wide window`, () => {
    // The width of 390 gets a height of 844, a tall narrow window, and 1280 gets 720.
    test.use({ viewport: { width, height: width < 768 ? 844 : 720 } });

    for (const [name, hand] of Object.entries(inputMethods)) {
      test(`a patient can find a conversation, open it and go back to the list (${name})`, async ({
        page,
        signIn,
      }) => {
        await signIn('patient');
        await page.goto('/conversations');
        await expect(cards(page)).toHaveCount(10);

        // Two characters are one short of the minimum of three, so the list and the URL must stay
        // as they are.
        await hand.type(searchBox(page), 'ge');
        await expect(page.getByText('Introdu cel puțin 3 caractere')).toBeVisible();
        // The next two checks already hold before any search could start and would pass at once.
        // The pause gives a wrongly started search time to show itself.
        await page.waitForTimeout(700);
        await expect(cards(page)).toHaveCount(10);
        await expect(page).toHaveURL('/conversations');
        // The new text has to replace 'ge' rather than follow it, as the URL expected next shows.
        await hand.type(searchBox(page), 'genunchi');
        await expect(page).toHaveURL('/conversations?search=genunchi');
        await expect.poll(() => titles(page)).toEqual(['RMN și radiografie de genunchi']);
        // After the reload the term can be taken from the URL, so the box and the result must both
        // come back.
        await page.reload();
        await expect(searchBox(page)).toHaveValue('genunchi');
        await expect.poll(() => titles(page)).toEqual(['RMN și radiografie de genunchi']);
        await hand.type(searchBox(page), 'nimic de găsit');
        await expect(page.getByRole('heading', { name: 'Nu s-a găsit nicio conversație' })).toBeVisible();
        await hand.press(button(page, 'Șterge căutarea'));
        // The button to clear the search belongs to the empty result and goes away with it, so the
        // focus needs a new place.
        await expect(searchBox(page)).toBeFocused();
        await expect(searchBox(page)).toHaveValue('');
        await expect(page).toHaveURL('/conversations');
        await expect(cards(page)).toHaveCount(10);

        // Bringing the last card into view makes the list load more than its first ten.
        await cards(page).last().scrollIntoViewIfNeeded();
        await expect.poll(() => cards(page).count()).toBeGreaterThan(10);
        // The count below is compared after going back, so it must not be taken while cards are
        // still arriving.
        await waitUntilLoaded(page);
        const number = await cards(page).count();
        // Index 11 is the twelfth card, which lies beyond the first ten. Focus can return to it
        // only if the list also restores what was loaded by scrolling.
        const chosen = cards(page).nth(11);
        await hand.press(chosen);
        await expect(page).toHaveURL(/\/conversations\/\w{17}$/);
        await page.goBack();
        await expect(cards(page)).toHaveCount(number);
        await expect(chosen).toBeFocused();
        await hand.press(chosen);
        // The page's own link back has to restore the focus just as the browser's history does.
        await hand.press(page.getByRole('link', { name: 'Înapoi' }));
        await expect(chosen).toBeFocused();
        await expect(chosen).toBeInViewport();

        // Unlike going back, opening the list from the navigation starts it afresh with ten cards.
        await page.getByRole('link', { name: 'Conversații', exact: true }).click();
        await expect(cards(page)).toHaveCount(10);
        await hand.press(page.getByRole('link', { name: 'Conversație nouă' }));
        await expect(page).toHaveURL('/doctors/overview');
      });

      test(`a doctor can switch the list between unanswered and answered questions (${name})`, async ({
        page,
        signIn,
      }) => {
        await signIn('doctor');
        // For a doctor, `myConversations` leads to the tab of waiting questions.
        await page.goto('/conversations?filter=myConversations&search=tensiune');
        // The name is matched as a substring, so the button is still found when a number follows
        // its label.
        const waiting = page.getByRole('button', { name: 'În așteptare' });
        await expect(waiting).toHaveAttribute('aria-current');
        // The number ignores the search: two questions wait, although 'tensiune' leaves one card
        // in the list.
        await expect(waiting).toContainText('2');
        await expect.poll(() => titles(page)).toEqual(['Tensiune mare la tatăl meu']);
        await expect(card(page, 'Tensiune')).toContainText('Onorariu 22.00 lei');

        // Records each moment at which waiting and other cards stand side by side, which would
        // mean that the old tab's cards linger among the new ones. Two cards giving true and false
        // make a set of size 2 and add 'true,false'. Lists of one kind, or empty ones, give a size
        // of at most 1 and add nothing.
        const seen = await page.evaluateHandle(() => {
          const mixed: string[] = [];
          new MutationObserver(() => {
            const texts = [...document.querySelectorAll('[conversation-preview]')].map(({ textContent }) =>
              textContent.includes('Se așteaptă răspuns'),
            );
            if (new Set(texts).size > 1) mixed.push(texts.join());
          }).observe(document.body, { subtree: true, childList: true, characterData: true });
          return mixed;
        });
        await hand.press(button(page, 'Răspunse'));
        await expect(page).toHaveURL('/conversations?filter=answeredByMe');
        await expect(card(page, 'Extrasistole pe holter')).toContainText('Ai trimis răspuns');
        // Switching the tab drops the search, both from the URL and from the box.
        await expect(searchBox(page)).toHaveValue('');
        await expect(card(page, 'Tensiune mare la tatăl meu')).toHaveCount(0);
        await hand.press(waiting);
        await expect(page).toHaveURL('/conversations?filter=assignedToMe');
        await expect(cards(page)).toHaveCount(2);
        // Read after both switches, so it covers the way there and the way back.
        expect(await seen.jsonValue()).toEqual([]);

        await page.goBack();
        await expect(button(page, 'Răspunse')).toHaveAttribute('aria-current');
        await expect(card(page, 'Extrasistole pe holter')).toBeVisible();
        await hand.press(page.locator('#questionsButton'));
        await expect(page).toHaveURL('/conversations');
        // Without a filter in the URL, a doctor gets the tab of waiting questions.
        await expect(waiting).toHaveAttribute('aria-current');
        await expect(cards(page)).toHaveCount(2);
      });
    }
  });
}

test('after a server restart, an open list of conversations shows new answers without a reload', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id: owner } = userOf(platform, 'patient');
  const { _id: doctorId } = userOf(platform, 'doctor');
  const { questions } = platform.data;
  await signIn('patient');
  await page.goto('/conversations');
  await expect(cards(page)).toHaveCount(10);
  // Starts after the ten cards are there, so the growth from an empty list during loading isn't
  // recorded.
  const seen = await watchCards(page);

  const asked = ask(platform, 'Durere de gât', { owner, chosenDoctor: 'auto' });
  await expect(cards(page).first()).toContainText('Durere de gât');
  await expect(cards(page).first()).toContainText('Nu cunoști specialitatea');
  await expect(cards(page).first()).toContainText('Se așteaptă răspuns');
  questions.update(asked._id, { assignedDoctors: [{ doctorId, assignedAt: new Date() }] });
  await expect(cards(page).first()).toContainText('Dr. Ana Pădureanu');

  await platform.stop();
  // Written while the server is down, so the open page can learn of the answer only after it has
  // connected again.
  questions.update(asked._id, { answers: [{ doctorId, answer: 'Gargară cu apă sărată.' }] });
  await platform.start();
  await expect(cards(page).first()).toContainText('Ai primit răspuns');
  await expect(cards(page).first()).toContainText('Gargară cu apă sărată.');
  await expect(cards(page).first()).toContainText('Răspuns necitit');
  // Shows that live updates go on after the reconnection, beyond the catching up itself.
  ask(platform, 'Durere de urechi', { owner, chosenDoctor: doctorId });
  await expect(cards(page).first()).toContainText('Durere de urechi');
  // The list may have nine cards for a moment, while a new question replaces the tenth card.
  expect((await seen.jsonValue()).filter((count) => count < 9)).toEqual([]);
});

test('a doctor sees why the list of conversations is empty', async ({ page, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // The defaults stand in for fields a question lacks. Questions assigned to the doctor and those
  // the doctor answered both go, which leaves both tabs empty.
  removeQuestions(platform, ({ assignedDoctors = [], answers = [] }) =>
    [...assignedDoctors, ...answers].some((doctor) => doctor.doctorId === doctorId),
  );
  const waiting = page.getByRole('button', { name: 'În așteptare' });
  changeDoctor(platform, { verified: false, status: 'green' });

  await signIn('doctor');
  await page.goto('/conversations');
  await expect(page.getByRole('heading', { name: 'Profilul tău nu este încă activat!' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Se așteaptă întrebări ...' })).toBeVisible();
  // With the profile verified, the offline status becomes the reason shown. The base fee of 40
  // matters further down, where the card shows it as the fee.
  changeDoctor(platform, {
    verified: true,
    status: 'red',
    priceSettings: { ...DefaultPriceSettings, baseFee: 40 },
  });
  await expect(page.getByRole('heading', { name: 'Profilul tău este offline!' })).toBeVisible();
  changeDoctor(platform, { virtualPractice: undefined });
  await expect(page.getByRole('heading', { name: 'offline și de aceea nu vei primi' })).toBeVisible();
  // The reasons replace one another, so the headings from the earlier states must be gone.
  await expect(page.getByRole('heading', { name: /activat|Se așteaptă/ })).toHaveCount(0);
  await expect(searchBox(page)).toHaveCount(0);
  // `toHaveText` compares the whole text, so this proves that no number is shown when nothing
  // waits.
  await expect(waiting).toHaveText('În așteptare');

  // Two doctors share the question, so that the other one can answer it first below.
  const assignedDoctors = [doctorId, 'another'].map((id) => ({ doctorId: id, assignedAt: new Date() }));
  const { _id } = ask(platform, 'Tuse', {
    chosenDoctor: 'dynamic',
    type: { name: QuestionName.SIMPLE, price: 60, doctorFee: DefaultPriceSettings.baseFee },
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
    assignedDoctors,
    owner: 'abcdef',
  });
  await expect(waiting).toContainText('1');
  // The name comes from the first four characters of the owner 'abcdef', in capitals. The check
  // needs exactly one card, which the removal at the start ensures.
  await expect(cards(page)).toContainText('Anonim ABCD');
  await expect(cards(page)).toContainText('Primul doctor disponibil');
  await expect(cards(page)).toContainText('Onorariu 40.00 lei');
  // Once the colleague has answered and the assignment is gone, the card and the number must
  // disappear from the open page.
  platform.data.questions.update(_id, { assignedDoctors: [], answers: [{ doctorId: 'another' }] });
  await expect(cards(page)).toHaveCount(0);
  await expect(waiting).toHaveText('În așteptare');
});

test('the Tab key reaches conversations that load while scrolling', async ({ page, platform, signIn }) => {
  const { _id: owner } = userOf(platform, 'patient');
  removeQuestions(platform, (question) => question.owner === owner);
  await signIn('patient');
  await page.goto('/conversations');
  await expect(page.getByRole('heading', { name: 'Momentan nu ai conversații' })).toBeVisible();
  await expect(searchBox(page)).toHaveCount(0);

  for (let number = 1; number <= 12; number++) {
    // The dates run from 1 to 12 January 2026, so no two questions share an `updatedAt`, as they
    // might if inserted within the same millisecond.
    ask(platform, `Întrebarea ${number}`, { owner, updatedAt: new Date(2026, 0, number) });
  }
  await expect(cards(page)).toHaveCount(10);
  await expect(button(page, 'Încarcă mai multe')).toBeVisible();
  // Reaching the tenth card by keyboard has to load the remaining two without a press of the
  // button.
  await tabTo(cards(page).nth(9));
  await expect(cards(page)).toHaveCount(12);
  await page.keyboard.press('Tab');
  // The focus must move on to the eleventh card rather than to the button, which disappears when
  // nothing is left to load.
  await expect(cards(page).nth(10)).toBeFocused();
  await expect(button(page, 'Încarcă mai multe')).toHaveCount(0);
});

test('a question and its follow-ups are one entry in a patient’s list of conversations', async ({
  page,
  browser,
  platform,
  signIn,
}) => {
  const { _id: owner } = userOf(platform, 'patient');
  const { _id: doctorId } = userOf(platform, 'doctor');
  removeQuestions(platform, () => true);
  const assignedDoctors = [{ doctorId, assignedAt: new Date() }];
  // Links questions into a chain in two passes, because a question's `childId` is known only once
  // the next question has been inserted.
  const thread = (name: string, ...questions: Partial<Question>[]) => {
    const ids = questions.map((more, index) => {
      return ask(platform, `${name} ${index}`, { owner, chosenDoctor: doctorId, index, ...more })._id;
    });
    ids.forEach((_id, index) => {
      // Indexes outside the array give undefined, so the first question has no parent and the last
      // no child. Of three questions, the middle one gets `ids[0]` as parent and `ids[2]` as
      // child, and all three share `ids[0]` as `baseId`.
      const [parentId, childId] = [ids[index - 1], ids[index + 1]];
      platform.data.questions.update(_id, { baseId: ids[0], parentId, childId });
    });
  };
  const answered = { answers: [{ doctorId, answer: 'Nu este grav.', createdAt: new Date() }] };
  thread('Tuse', answered, answered, answered);
  // One answered question is followed by two that wait for the doctor, which patient and doctor
  // see as different numbers of entries.
  thread('Febră', answered, { assignedDoctors }, { assignedDoctors });

  // Has to be set up before the page opens its connection. With a handler on each side nothing is
  // passed on automatically, so both handlers forward messages themselves.
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    let thumb: string | undefined;
    socket.onMessage((text) => {
      const { id, method } = JSON.parse(String(text));
      if (method === 'userFeedbackThumbs') thumb = id;
      server.send(text);
    });
    server.onMessage((text) => {
      // Drops server messages that carry the id of the feedback call, so the page never gets its
      // reply. Everything else passes, and before that call nothing needs to be parsed.
      if (!thumb || JSON.parse(String(text)).id !== thumb) socket.send(text);
    });
  });
  await signIn('patient');
  await page.goto('/conversations');
  await card(page, 'Tuse 2').click();
  await expect(page.locator('question-answer-pair')).toHaveCount(2);
  await button(page, 'Da').click();
  await page.locator('#questionsButton').click();
  // Six questions in two chains make two entries, and the last question of a chain gives the entry
  // its title.
  await expect(cards(page)).toHaveCount(2);
  await expect(card(page, 'Tuse 2')).toBeVisible();

  // A page made from the browser has a context of its own, so the doctor's login doesn't replace
  // the patient's and the changed connection doesn't apply here.
  const doctor = await browser.newPage({ baseURL: platform.rootUrl });
  await signIn('doctor', doctor);
  await doctor.goto('/conversations');
  await expect(cards(doctor)).toHaveCount(2);
  // For the doctor each waiting question is an entry, even within one chain. Their order doesn't
  // matter here.
  await expect.poll(() => titles(doctor)).toEqual(expect.arrayContaining(['Febră 1', 'Febră 2']));
});

test('a patient can scroll to all conversations even if the server also sends the earlier questions of each conversation', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id: owner } = userOf(platform, 'patient');
  removeQuestions(platform, () => true);
  const ids = Array.from({ length: 24 }, (_, number) => ask(platform, `Tuse ${number}`, { owner })._id);
  await page.routeWebSocket('**/websocket', (socket) => {
    // Only messages from the server are handled here. Those from the page have no handler and
    // still go through by themselves.
    socket.connectToServer().onMessage((text) => {
      const message = JSON.parse(String(text));
      const at = ids.indexOf(message.id);
      // Every second question becomes the follow-up of the question before it.
      if (message.msg === 'added' && at % 2 === 0) message.fields.childId = ids[at + 1];
      socket.send(JSON.stringify(message));
    });
  });
  await signIn('patient');
  await page.goto('/conversations');
  // A batch may consist largely of earlier questions that get no card, so one scroll may not be
  // enough. Each attempt scrolls again, and the short timeout keeps it from waiting long for cards
  // that need another scroll. Of 24 questions, 12 remain as cards.
  await expect(async () => {
    await cards(page).last().scrollIntoViewIfNeeded();
    await expect(cards(page)).toHaveCount(12, { timeout: 1000 });
  }).toPass();
});

test('going back to the conversations restores the scroll position', async ({ page, platform, signIn }) => {
  const { _id: owner } = userOf(platform, 'patient');
  for (let number = 1; number <= 60; number++) {
    // Titles repeat the word 1 to 12 times: number 12 gives one and number 11 gives twelve. The
    // cards thus differ in height, and a position can't be restored by assuming equal heights.
    ask(platform, 'Întrebarea '.repeat(1 + (number % 12)) + number, { owner });
  }
  await signIn('patient');
  await page.goto('/conversations');
  await expect(cards(page)).toHaveCount(10);
  await expect(async () => {
    await cards(page).last().scrollIntoViewIfNeeded();
    // The 60 new questions join more than ten from the demo data, so the total exceeds 70.
    expect(await cards(page).count()).toBeGreaterThan(70);
  }).toPass();
  const all = await cards(page).count();
  const chosen = cards(page).nth(62);
  await chosen.scrollIntoViewIfNeeded();
  // The box is measured relative to the viewport, so an equal `y` later means an equal scroll
  // position.
  const place = await chosen.boundingBox();
  const title = await chosen.getByRole('heading').innerText();
  await chosen.click();
  await expect(page).toHaveURL(/\/conversations\/\w{17}$/);

  // Starts on the conversation's own page, so it sees the list being built from nothing.
  const seen = await watchCards(page);
  await page.goBack();
  await expect(cards(page)).toHaveCount(all);
  // With 0 digits the positions may differ by less than half a pixel. The full count is awaited
  // first, since cards still being added could move this one.
  expect((await chosen.boundingBox())!.y).toBeCloseTo(place!.y, 0);
  await expect(chosen).toContainText(title);
  // The first cards drawn must be fewer than 20, so the list may not build all of its more than 70
  // cards in one go.
  expect((await seen.jsonValue()).find((count) => count > 0)).toBeLessThan(20);
});

test('the list of conversations shows the time of an agreed call, except to doctors who don’t hold it', async ({
  browser,
  page,
  platform,
  signIn,
}) => {
  const { _id: owner } = userOf(platform, 'patient');
  const { _id: doctorId } = userOf(platform, 'doctor');
  // Builds a question whose agreed date belongs to the answer of `holder`, which decides whether a
  // doctor may see the time.
  const agreedWith = (holder: string): Partial<Question> => ({
    owner,
    remoteConsultation: { voiceOrVideo: 'voice' },
    answers: [
      {
        doctorId: holder,
        remoteConsultation: { finalConsultationDate: { date: '05.02.2099', hour: '18', minute: '30' } },
      },
    ],
  });
  ask(platform, 'Apel propriu', agreedWith(doctorId));
  // The colleague holds the call, but the question is also assigned to the demo doctor and so
  // appears in that doctor's list.
  ask(platform, 'Apelul colegului', { ...agreedWith('colleague'), assignedDoctors: [{ doctorId }] });
  await signIn('patient');
  await page.goto('/conversations');
  for (const title of ['Apel propriu', 'Apelul colegului'])
    await expect(card(page, title)).toContainText('Joi, 5 Februarie 18:30');

  const doctor = await browser.newPage({ baseURL: platform.rootUrl });
  await signIn('doctor', doctor);
  await doctor.goto('/conversations?filter=answeredByMe');
  await expect(card(doctor, 'Apel propriu')).toContainText('18:30');
  await doctor.goto('/conversations');
  // Waiting for the card first makes sure that the missing time is checked on a card that has been
  // drawn.
  await expect(card(doctor, 'Apelul colegului')).toBeVisible();
  await expect(card(doctor, 'Apelul colegului')).not.toContainText('18:30');
});

test('conversations show patients’ names once an account has questions about several people', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id: owner } = userOf(platform, 'patient');
  removeQuestions(platform, (question) => question.owner === owner);
  const askFor = (nickname: string, title: string) =>
    ask(platform, title, { owner, patientDetails: { nickname }, chosenDoctor: 'auto' });
  askFor('Maia', 'Tuse');
  askFor('Maia', 'Febră');
  await signIn('patient');
  await page.goto('/conversations');
  await expect(card(page, 'Tuse')).toBeVisible();
  // Two questions about the same person don't need a name to tell them apart.
  await expect(card(page, 'Tuse')).not.toContainText('Maia');
  askFor('Ion', 'Insulină');
  await expect(card(page, 'Insulină')).toContainText('Ion');
  // The second person also changes cards that were already on the page, not just the new one.
  await expect(card(page, 'Tuse')).toContainText('Maia');
  // The search finds the questions of only one person.
  await searchBox(page).fill('Insulină');
  await expect(cards(page)).toHaveCount(1);
  await expect(card(page, 'Insulină')).toContainText('Ion');
  await card(page, 'Insulină').click();
  await expect(page.locator('conversation-header')).toContainText('medicul potrivit · Ion');
});

test('a question with malformed fields doesn’t hide other questions', async ({ page, platform, signIn }) => {
  const { _id: owner } = userOf(platform, 'patient');
  const { _id: doctorId } = userOf(platform, 'doctor');
  removeQuestions(platform, (question) => question.owner === owner);
  const interval = { startingTime: '10:00', endingTime: '10:30' };
  // The keys become titles and the values hold what is malformed: a meeting with times but no
  // date, a creation date that is text, and call dates in words.
  const odd = {
    'Întâlnire fără oră': { isVideoMeeting: true, videoMeetingDetails: { interval } },
    'Nu se poate desena': { createdAt: 'ieri' },
    'Ora în cuvinte': {
      remoteConsultation: { voiceOrVideo: 'voice', consultationDates: [{ date: 'marți', hour: '10' }] },
      answers: [{ doctorId, remoteConsultation: { finalConsultationDate: { date: 'miercuri la prânz' } } }],
    },
  };
  // One valid question goes in before the malformed ones and one after, so a list that stopped at
  // a malformed question would lose one of them in either order.
  ask(platform, 'Prima', { owner });
  // The cast hides the fields' types from the compiler, which would otherwise reject values that
  // don't fit a question.
  for (const [title, fields] of Object.entries(odd)) ask(platform, title, { owner, ...(fields as object) });
  ask(platform, 'Ultima', { owner });
  await signIn('patient');
  await page.goto('/conversations');
  // 'Nu se poate desena' isn't among the expected titles, so the test doesn't depend on whether it
  // gets a card.
  for (const title of ['Ultima', 'Prima', 'Întâlnire fără oră', 'Ora în cuvinte']) {
    await expect(card(page, title)).toBeVisible();
  }
  await card(page, 'Ora în cuvinte').click();
  // Dates that can't be read as such appear as they were stored, here the day 'marți' followed by
  // the hour '10'.
  await expect(page.locator('question-card')).toContainText('marți 10');
  await expect(page.locator('consultation-details')).toContainText('miercuri la prânz');
});
