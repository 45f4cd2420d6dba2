/*
 * Takes orders from the form through the summary to payment, and disturbs them on the way with
 * changed prices, lost responses, reloads, second tabs and closed forms. The entries of `kinds`
 * bring the page to the summary of one sort of order, and the tests go on from there. The platform
 * can be reached from the tests, so they change its records or replace its methods between two
 * clicks. Orders share one title, by which `asked` finds what was really stored. The patient is
 * signed in before each test.
 */
import type { BrowserContext, Locator, Page } from '@playwright/test';
import { PlatformError } from '../model/ddp/messages';
import type { VirtualPracticeDiscountCode } from '../model/records/doctor-profile';
import type { Question } from '../model/records/question';
import { newId } from '../model/rules/new-id';
import { DiscountType, ValueType } from '../model/tables/codes';
import { DAY, HOUR, MINUTE } from '../model/tables/durations';
import { FlagTypes } from '../model/tables/feature-flags';
import { settings } from '../model/tables/limits';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { DefaultPriceSettings } from '../model/tables/prices';
import { doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { finishCardPayment } from '../platform/http/card-payment';
import { recordPayment, refundPayment } from '../platform/questions/payment';
import {
  button,
  callsOf,
  changeDoctor,
  changePatient,
  clickInDialog,
  delayCalls,
  describePatient,
  expect,
  holdBack,
  loseResponse,
  openDialog,
  prepareOffline,
  refuseCalls,
  savedFile,
  screens,
  test,
  userOf,
  waitUntilLoaded,
} from './fixtures';

/** A doctor with the default prices. */
const doctor = doctorId('Cardiologie', 2);
/**
 * Orders are recognised by this title, so a test that changes it in a form or a record has to look
 * the question up beforehand. Its 18 characters are within the limit of 40 that the form allows.
 */
const TITLE = 'Febră de două zile';

/**
 * Questions without answers count as orders, whether the list is absent or empty. The question
 * that `answered` inserts has the same title but an answer, so it is left out while its follow-ups
 * and second opinions are counted.
 */
const asked = ({ data }: LocalPlatform) =>
  data.questions.find(({ title, answers }) => title === TITLE && !answers?.length);

/**
 * `goto` loads the page afresh even if the form is already open. Calling this a second time
 * therefore acts as a reload, and what the form then shows comes from a stored draft.
 */
async function openWizard(page: Page, id = doctor, way = 'Scrie întrebare'): Promise<void> {
  await page.goto(`/doctors/${id}`);
  await button(page, way).click();
}

/**
 * Fills the form but doesn't continue, so a test can still add files or leave a draft. Tests that
 * need two different orders vary the age.
 */
async function write(page: Page, age = 3): Promise<void> {
  await describePatient(page, TITLE, age);
  await openDialog(page).getByLabel('Explică problema în detaliu').fill('Are 39 de grade.');
}

/**
 * Returns once the preview is visible, so that the next step doesn't run while the page is still
 * taking in the file.
 */
async function attachPicture(page: Page): Promise<void> {
  await page.locator('image-extra input[type=file]').setInputFiles('platform/demo/files/eczema.png');
  await expect(page.locator('image-extra').getByRole('img')).toBeVisible();
}

/**
 * Takes the same entries of both lists at each call, so two orders made with it differ in nothing
 * but the report.
 */
async function addMedicalTest(page: Page, report: string): Promise<void> {
  await openDialog(page).getByLabel('Adaugă analize').check();
  await clickInDialog(page, 'Adaugă analiză');
  await openDialog(page).getByLabel('Tipul investigației medicale').selectOption({ index: 1 });
  await openDialog(page).getByLabel('Specificul investigației medicale').selectOption({ index: 1 });
  await page.locator('report-picker input').setInputFiles(`platform/demo/files/${report}`);
  await expect(page.locator('report-picker').getByRole('img')).toBeVisible();
}

/**
 * The name has to match an option of the search, and the button belongs to the doctor chosen
 * there. Some tests use this on a question that has been sent already and expect the existing
 * order to open instead of a dialog.
 */
async function askAnother(page: Page, lastName = 'Pădureanu'): Promise<void> {
  await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill(lastName);
  await page.getByRole('option', { name: lastName }).click();
  await page.getByRole('button', { name: 'Întreabă încă un doctor' }).click();
}

/**
 * Writes a paid and answered question straight into the data, which spares follow-ups and second
 * opinions a first order. Tests that need an unpaid question overwrite `answers` and
 * `transactions` of the returned id. The price of 60 lei is what they then expect to be due.
 */
const answered = (platform: LocalPlatform): string =>
  platform.data.questions.insert({
    _id: newId(),
    baseId: newId(),
    index: 0,
    owner: userOf(platform, 'patient')._id,
    chosenDoctor: doctor,
    acceptedBy: doctor,
    title: TITLE,
    description: 'Are 39 de grade.',
    patientDetails: { nickname: 'Mara', age: 3, gender: 'female', city: 'Iași' },
    type: { name: 'Simplă', price: 60 },
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
    answers: [{ doctorId: doctor, answer: 'Ceai.', createdAt: new Date(), seen: true }],
    createdAt: new Date(),
    updatedAt: new Date(),
  })._id;

/**
 * Each entry ends at the summary, where the price and the payment button are. `satisfies` checks
 * the signatures but keeps the exact keys, so `keyof typeof kinds` lists the kinds and the entries
 * that need no platform can be called with the page alone.
 */
const kinds = {
  async question(page) {
    await openWizard(page);
    await write(page);
    await clickInDialog(page, 'Continuă');
  },
  async 'follow-up'(page, platform) {
    await page.goto(`/conversations/${answered(platform)}`);
    await page.getByRole('button', { name: 'Scrie întrebare suplimentară' }).click();
    await openDialog(page).getByLabel('Explică problema în detaliu').fill('Și acum?');
    await clickInDialog(page, 'Continuă');
  },
  // There is no “Continuă” here: the dialog shows the copied question and the summary together, so
  // its texts can still be edited next to the payment button.
  async 'second opinion'(page, platform) {
    await page.goto(`/conversations/${answered(platform)}`);
    await askAnother(page);
  },
  // The time is chosen before the patient is described, which is why this way has two steps to
  // continue from. Taking the first free hour makes two runs ask for the same slot as long as it
  // stays free.
  async 'video meeting'(page) {
    await openWizard(page, doctorId('Psihologie'), 'Consultație video');
    await page.locator('video-meeting-calendar .times').getByRole('button').first().click();
    await clickInDialog(page, 'Continuă');
    await describePatient(page, TITLE);
    await clickInDialog(page, 'Continuă');
  },
  // Starts from the practice's page and not from the doctor's. The chosen day is near enough for a
  // later test to put it into the past by moving the clock four days.
  async 'consultation request'(page) {
    await page.goto('/dr/ana.padureanu');
    await page.locator('#videoConsultationButton').click();
    await describePatient(page, TITLE);
    await clickInDialog(page, 'Adaugă interval de timp');
    const time = openDialog(page).getByRole('listitem', { name: 'Intervalul 1' });
    await time.getByLabel('dată').selectOption({ index: 3 });
    await time.getByLabel('oră').selectOption('10');
    await time.getByLabel('minut').selectOption('30');
    await clickInDialog(page, 'Continuă');
  },
} satisfies Record<string, (page: Page, platform: LocalPlatform) => Promise<void>>;

const CODE = 'TOAMNA20';
/**
 * Twenty percent turns a price of 60 lei into 48, of 25 into 20 and of 200 into 160. The code
 * exists only in tests that call this.
 */
const addCode = ({ data }: LocalPlatform) =>
  data.codes.insert({
    code: CODE,
    active: true,
    discountType: DiscountType.MARKETING,
    valueType: ValueType.PERCENTAGE,
    value: 20,
  })._id;
/**
 * Doesn't wait for the verdict, because some callers expect a refusal. Follow it with `total` when
 * the reduced price has to be there before the next click.
 */
async function applyCode(page: Page, code = CODE): Promise<void> {
  await openDialog(page).getByLabel('Ai un cod promoțional?').fill(code);
  await clickInDialog(page, 'Aplică');
}

/**
 * Returns the promise of the assertion, so the caller must await it. As “lei” follows the number
 * directly, a total of 480 wouldn't pass for 48.
 */
const total = (page: Page, lei: number) =>
  expect(openDialog(page).locator('price-breakdown')).toContainText(`Preț total ${lei} lei`);

test.beforeEach(({ signIn }) => signIn('patient'));

test.describe('Asking twice', () => {
  // Keeps the order in which the questions are stored, so an expected `[9, 3]` also tells which of
  // two orders came first.
  const agesAsked = (platform: LocalPlatform) =>
    asked(platform).map(({ patientDetails }) => patientDetails?.age);

  // Title, text and doctor are equal in both rounds, so the age alone distinguishes the second
  // order from a repetition of the unpaid first one. The empty title at the start of a round shows
  // that sending has used up the draft.
  test('the same question can be asked for two children of different ages', async ({ page, platform }) => {
    for (const age of [3, 9]) {
      await openWizard(page);
      await expect(openDialog(page).getByLabel('Explică problema pe scurt')).toHaveValue('');
      await write(page, age);
      await clickInDialog(page, 'Continuă');
      await clickInDialog(page, 'Plătește');
      await expect(button(page, 'Refuză plata')).toBeVisible();
    }
    expect(agesAsked(platform)).toEqual([3, 9]);
  });

  test('a question that differs from a sent one only in its report can be sent after a reload', async ({
    page,
    platform,
  }) => {
    await openWizard(page);
    await write(page);
    await addMedicalTest(page, 'ekg.png');
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    await button(page, 'Aprobă plata').click();
    // The same text is written again and the form is reopened twice, once before and once after
    // the report is added. Text and file must both come back from the draft, and the different
    // picture must be enough to make this a second question.
    await openWizard(page);
    await write(page);
    await openWizard(page);
    await addMedicalTest(page, 'eczema.png');
    await openWizard(page);
    await expect(page.getByText('Continui întrebarea începută, cu fișierele ei')).toBeVisible();
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    await expect(button(page, 'Aprobă plata')).toBeVisible();
    expect(asked(platform)).toHaveLength(2);
  });

  test('a follow-up question contains the patient’s current age', async ({ page, platform }) => {
    await kinds['follow-up'](page, platform);
    const { _id } = platform.data.questions.findOne(({ title }) => title === TITLE)!;
    // Moves the first question back by 400 days, more than a year, while the dialog is already
    // open. The age of 3 stored there must therefore be sent as 4.
    platform.data.questions.update(_id, { createdAt: new Date(Date.now() - 400 * DAY) });
    await clickInDialog(page, 'Plătește');
    await expect.poll(() => agesAsked(platform)).toEqual([4]);
  });

  // Gives both tabs the same draft. The first tab has to save before the second opens the form,
  // and the age of 3 in the second confirms that it resumed this draft and didn't start an empty
  // one.
  async function twoTabs(context: BrowserContext, first: Page, signIn: (page: Page) => Promise<void>) {
    await openWizard(first);
    await write(first, 3);
    await openDialog(first).getByLabel('Adaugă imagini').check();
    await attachPicture(first);
    // A page of the same context shares its storage with the first, which is what lets the draft
    // pass between them.
    const second = await context.newPage();
    await signIn(second);
    // Leaving a tab saves its draft.
    await first.evaluate(() => dispatchEvent(new Event('pagehide')));
    await openWizard(second);
    await expect(openDialog(second).getByLabel('Vârstă')).toHaveValue('3');
    return second;
  }

  test('a draft sent from two tabs creates one question', async ({ context, page, platform, signIn }) => {
    const second = await twoTabs(context, page, (tab) => signIn('patient', tab));
    // Both tabs must stand at the summary before either pays, since the clicks below are started
    // without waiting for each other and are meant to overlap.
    for (const tab of [page, second]) await clickInDialog(tab, 'Continuă');
    // Ignore errors: a tab may navigate away before its click.
    for (const tab of [page, second]) clickInDialog(tab, 'Plătește').catch(() => undefined);
    await expect.poll(() => asked(platform).length).toBe(1);
    const { _id } = asked(platform)[0]!;
    // Which tab wins is open. The winner may go to the card page and the other to the question, so
    // either address is accepted for each tab.
    const places = [page, second].map((tab) =>
      tab.waitForURL((url) => url.pathname === '/card-payment' || url.pathname === `/conversations/${_id}`),
    );
    await Promise.all(places);
    // Counted again after both tabs have arrived, because a second order could have been stored
    // after the poll above was satisfied.
    expect(asked(platform)).toHaveLength(1);
  });

  // Doesn't wait for the card page, as one of the calls below is expected to stop at the form.
  const pay = async (tab: Page) => {
    await clickInDialog(tab, 'Continuă');
    await clickInDialog(tab, 'Plătește');
  };

  test('a draft sent from two tabs creates two questions if each tab describes a different child', async ({
    context,
    page,
    platform,
    signIn,
  }) => {
    // Both tabs refer to the one picture of the shared draft. The second tab sends first and takes
    // it along, so the first is told that its file is gone and must attach it again before it can
    // pay. This order of events gives the ages 9 and then 3.
    const second = await twoTabs(context, page, (tab) => signIn('patient', tab));
    await openDialog(second).getByLabel('Vârstă').fill('9');
    await pay(second);
    await expect(button(second, 'Aprobă plata')).toBeVisible();
    await pay(page);
    await expect(page.getByText('Unele fișiere atașate nu au ajuns la noi sau nu mai există.')).toBeVisible();
    await attachPicture(page);
    await pay(page);
    await expect(button(page, 'Aprobă plata')).toBeVisible();
    expect(agesAsked(platform)).toEqual([9, 3]);
  });
});

test.describe('Discounts', () => {
  // With 20 percent off, 60 lei become 48, 25 become 20, 200 become 160 and 120 become 96. The 10
  // credits are subtracted as they are: 60 to 50, 25 to 15 and 200 to 190. A consultation request
  // has no row for credits.
  const cases: [keyof typeof kinds, 'a discount code' | 'credits', number][] = [
    ['question', 'a discount code', 48],
    ['question', 'credits', 50],
    ['follow-up', 'a discount code', 20],
    ['follow-up', 'credits', 15],
    ['second opinion', 'a discount code', 48],
    ['second opinion', 'credits', 50],
    ['video meeting', 'a discount code', 160],
    ['video meeting', 'credits', 190],
    ['consultation request', 'a discount code', 96],
  ];
  for (const [kind, way, lei] of cases) {
    test(`for a ${kind} bought with ${way}, the order summary and the invoice show the same price`, async ({
      page,
      platform,
    }) => {
      // One day ahead, so both extras are still free while the test runs and add nothing to the
      // expected prices.
      const soon = new Date(Date.now() + 86_400_000);
      changePatient(platform, {
        credits: 10,
        // Free extras are selected by default.
        freePriorityFeatureExpiryDate: soon,
        freeCharactersFeatureExpiryDate: soon,
      });
      addCode(platform);
      await kinds[kind](page, platform);
      // The practice has a code of its own, which is typed here in lower case although it is
      // stored in capitals. The other kinds use the code inserted above.
      if (way === 'credits') await clickInDialog(page, 'Aplică creditele');
      else await applyCode(page, kind === 'consultation request' ? 'inima20' : CODE);
      await total(page, lei);
      await expect(openDialog(page).getByText('••••')).toBeFocused();

      // The locator is evaluated at each use, so it checks the card page twice: when the form
      // leads there and when the unpaid question does.
      const price = page.getByText(`${lei} lei pentru „${TITLE}”`);
      await clickInDialog(page, 'Plătește');
      await expect(price).toBeVisible();
      // Refusing first makes the patient pay from the conversation. The reduction must hold there
      // as well, and paying again mustn't create another question.
      await button(page, 'Refuză plata').click();
      await expect(page.getByText(`De plătit: ${lei} lei`)).toBeVisible();
      await page.getByRole('button', { name: 'Plătește cu cardul' }).click();
      await expect(price).toBeVisible();
      await button(page, 'Aprobă plata').click();
      await expect(page.getByText('Plata efectuată cu succes!')).toBeVisible();

      // The rest of the list has to be empty: the refused and the approved payment belong to one
      // question.
      const [question, ...others] = asked(platform);
      expect([question!.type?.price, others.length]).toEqual([lei, 0]);
      // There must be exactly one invoice, with the same reduced amount; the refused attempt
      // leaves none.
      const invoices = platform.data.invoices.find((invoice) => invoice.question === question!._id);
      expect(invoices.map((invoice) => invoice.price)).toEqual([lei]);
    });
  }

  // A typed code isn't yet an applied one. The click checks it first, so the patient sees either
  // the refusal or the new total before anything is ordered.
  test('the first click on “Plătește” checks a typed discount code, and the second click pays', async ({
    page,
    platform,
  }) => {
    addCode(platform);
    await kinds.question(page);
    const field = openDialog(page).getByLabel('Ai un cod promoțional?');
    await field.fill('maria20');
    await clickInDialog(page, 'Plătește');
    await expect(openDialog(page).getByText('Nu poți să-ți folosești propriul cod.')).toBeVisible();
    // The focus stays on the button, so the patient can confirm the full price with the same key.
    await expect(button(openDialog(page), 'Plătește')).toBeFocused();
    await clickInDialog(page, 'Plătește');
    await button(page, 'Refuză plata').click();
    expect(asked(platform).map(({ type }) => type?.price)).toEqual([60]);

    // Removes the order of the first half, so that the empty list expected below proves that the
    // click with a valid code only changed the total.
    platform.data.questions.remove(asked(platform)[0]!._id);
    await kinds.question(page);
    await field.fill(CODE);
    await clickInDialog(page, 'Plătește');
    await total(page, 48);
    expect(asked(platform)).toEqual([]);
    await clickInDialog(page, 'Plătește');
    await expect(page.getByText(`48 lei pentru „${TITLE}”`)).toBeVisible();
  });

  test('a temporary error of the server doesn’t invalidate a discount code', async ({ page, platform }) => {
    addCode(platform);
    const check = platform.methods['canUseCode']!;
    // Makes just the next check fail: the replacement puts the real method back before it throws.
    // Call it right before the click that should meet the error.
    const failOnce = () => {
      platform.methods['canUseCode'] = () => {
        platform.methods['canUseCode'] = check;
        throw new PlatformError(500);
      };
    };
    await kinds.question(page);
    await openDialog(page).getByLabel('Ai un cod promoțional?').fill(CODE);
    failOnce();
    await clickInDialog(page, 'Plătește');
    await expect(openDialog(page).getByText('Codul nu a putut fi verificat.')).toBeVisible();
    await clickInDialog(page, 'Plătește');
    await total(page, 48);
    // The code has been accepted by now, yet it is checked once more when the order is sent. A
    // failure at that point must keep the code in the field and the order unsent, and the next
    // click has to confirm the 48 lei again before another one pays.
    failOnce();
    await clickInDialog(page, 'Plătește');
    await expect(openDialog(page).getByText('Din păcate, a apărut o eroare.')).toBeVisible();
    // The patient could also delete the code, and pay the full price.
    await expect(openDialog(page).getByLabel('Ai un cod promoțional?')).toHaveValue(CODE);
    await clickInDialog(page, 'Plătește');
    await total(page, 48);
    await clickInDialog(page, 'Plătește');
    await expect(page.getByText(`48 lei pentru „${TITLE}”`)).toBeVisible();
  });

  test('the page announces the redirect to the card processor only while an order is being sent', async ({
    page,
    platform,
  }) => {
    // Without a saved card the button is named “Plătește cu cardul”, which is the one that `pay`
    // looks for.
    changePatient(platform, { mobilpay: undefined });
    // Both calls are kept waiting until released by name, so each state between click and response
    // can be looked at for as long as needed.
    const held = await holdBack(page, 'canUseCode', 'createQuestion');
    const announcement = openDialog(page).getByText('Redirectăm către procesatorul de plată');
    const pay = button(openDialog(page), 'Plătește cu cardul');
    await kinds.question(page);
    await openDialog(page).getByLabel('Ai un cod promoțional?').fill('maria20');
    await pay.click();
    // The button is busy during the check of the code as well, so the busy state alone doesn't
    // mean that an order is on its way.
    await expect(pay).toHaveClass(/loading/);
    await expect(announcement).toBeHidden();
    await held.release('canUseCode');
    await expect(openDialog(page).getByText('Nu poți să-ți folosești propriul cod.')).toBeVisible();
    await pay.click();
    await expect(announcement).toBeVisible();
    await held.release('createQuestion');
    await expect(button(page, 'Aprobă plata')).toBeVisible();
  });

  test('a discount code can’t be edited while it is being checked', async ({ page }) => {
    const held = await holdBack(page, 'canUseCode');
    await kinds.question(page);
    const field = openDialog(page).getByLabel('Ai un cod promoțional?');
    await field.fill('maria20');
    await clickInDialog(page, 'Aplică');
    // `fill` would wait until the field is editable. Pressing keys doesn't, so the “0” is really
    // typed during the check and has to be ignored.
    await field.pressSequentially('0');
    await held.release('canUseCode');
    await expect(openDialog(page).getByText('Nu poți să-ți folosești propriul cod.')).toBeVisible();
    await expect(field).toHaveValue('maria20');
    await expect(field).toBeEditable();
  });

  test('the card page opens although the server doesn’t round the reduced price', async ({
    page,
    platform,
  }) => {
    // A value that binary fractions produce for 40.2. It must be shown as 40.2 and still be
    // accepted where the payment compares or passes it on.
    const price = 40.199999999999996;
    addCode(platform);
    platform.methods['getNewPrice'] = () => price;
    const create = platform.methods['createQuestion']!;
    // The real method creates the question first, and then the unrounded price is written over the
    // stored one. Both the summary and the record thus hold the same long number when the card
    // page opens.
    platform.methods['createQuestion'] = async (...args) => {
      const result = await create(...args);
      const [{ _id, type }] = asked(platform) as [Question];
      platform.data.questions.update(_id, { type: { ...type!, price } });
      return result;
    };
    await kinds.question(page);
    await applyCode(page);
    await total(page, 40.2);
    await clickInDialog(page, 'Plătește');
    await button(page, 'Refuză plata').click();
    await expect(page.getByText('De plătit: 40.2 lei')).toBeVisible();
  });
});

test.describe('The summary of an order', () => {
  // A case runs from top to bottom: `before` prepares the records, `kind` opens the summary,
  // `reduce` applies a discount, and `from` must be shown. Then `change` alters the records behind
  // the open summary, and `reason` and `to` must appear at the first click.
  interface Case {
    kind: keyof typeof kinds;
    before?(platform: LocalPlatform): void;
    reduce?(page: Page): Promise<void>;
    /** The price in the summary before the change, in lei. */
    from: number;
    change(platform: LocalPlatform): void;
    reason: string;
    to: number;
  }
  // Relies on `addCode` having run, as it does in the cases that use it through `before`.
  const codeOf = ({ data }: LocalPlatform) => data.codes.findOne(({ code }) => code === CODE)!;
  // Keeps the other default prices, so that only the price of a plain question differs.
  const tariff = (basePrice: number) => ({ priceSettings: { ...DefaultPriceSettings, basePrice } });
  const switchEvents = ({ data }: LocalPlatform, active: boolean) => {
    const { label } = FlagTypes.SCHEDULED_EVENTS;
    data.flags.update(data.flags.findOne((flag) => flag.label === label)!._id, { active });
  };
  // Replaces the whole list of codes but spreads the rest of the practice, which must stay open
  // for the order to go on.
  const changePracticeCodes = (platform: LocalPlatform, discountCodes: VirtualPracticeDiscountCode[]) => {
    const { virtualPractice } = userOf(platform, 'doctor').doctorProfile!;
    changeDoctor(platform, { virtualPractice: { ...virtualPractice, discountCodes } });
  };
  const cases: Record<string, Case> = {
    'an administrator deactivates the discount code': {
      kind: 'question',
      before: addCode,
      reduce: (page) => applyCode(page),
      from: 48,
      change: (platform) => platform.data.codes.update(codeOf(platform)._id, { active: false }),
      reason: 'Codul promoțional nu mai este valabil.',
      to: 60,
    },
    'the discount code is used up': {
      kind: 'second opinion',
      before: addCode,
      reduce: (page) => applyCode(page),
      from: 48,
      // One use per patient is allowed and one by this patient is entered, as if the code had been
      // spent on another order in the meantime.
      change: (platform) =>
        platform.data.codes.update(codeOf(platform)._id, {
          usageLimitPerUser: 1,
          usages: [{ userId: userOf(platform, 'patient')._id }],
        }),
      reason: 'Ai folosit deja codul de discount.',
      to: 60,
    },
    'the credits are spent elsewhere': {
      kind: 'video meeting',
      // The meeting costs 200 lei, so 200 credits make it free. With only 50 left, 150 lei remain,
      // and the order changes from a free one to one that needs a card.
      before: (platform) => changePatient(platform, { credits: 200 }),
      reduce: (page) => clickInDialog(page, 'Aplică creditele'),
      from: 0,
      change: (platform) => changePatient(platform, { credits: 50 }),
      reason: 'Creditele tale s-au schimbat.',
      to: 150,
    },
    'the doctor starts to answer for free': {
      kind: 'follow-up',
      from: 25,
      // The opposite direction: 25 lei fall to 0, and the button for the second click becomes the
      // one for free orders.
      change: (platform) => changeDoctor(platform, { freeAnswer: true }, doctor),
      reason: 'Doctorul răspunde acum gratuit.',
      to: 0,
    },
    'the discount for follow-ups has expired': {
      kind: 'follow-up',
      // With the flag off at first, the follow-up gets its reduced 25 lei however old the
      // conversation is. Later the flag is on and the conversation's last update lies in 1970, so
      // the full 60 lei apply.
      before: (platform) => switchEvents(platform, false),
      from: 25,
      change(platform) {
        switchEvents(platform, true);
        const parent = platform.data.questions.findOne(({ title }) => title === TITLE)!;
        platform.data.questions.update(parent._id, { updatedAt: new Date(0) });
      },
      reason: 'Conversația a expirat, iar prețul redus nu mai este valabil.',
      to: 60,
    },
    'the doctor’s price changes': {
      kind: 'question',
      from: 60,
      change: (platform) => changeDoctor(platform, tariff(80), doctor),
      reason: 'Tariful doctorului s-a schimbat.',
      to: 80,
    },
    'the practice removes its discount code': {
      kind: 'consultation request',
      reduce: (page) => applyCode(page, 'inima20'),
      from: 96,
      change: (platform) => changePracticeCodes(platform, []),
      reason: 'Codul de discount nu mai este valabil.',
      to: 120,
    },
    'the practice deactivates its discount code': {
      kind: 'consultation request',
      reduce: (page) => applyCode(page, 'inima20'),
      from: 96,
      // The code is still listed but inactive, which must read the same to the patient as a code
      // that is gone.
      change: (platform) =>
        changePracticeCodes(platform, [{ code: 'INIMA20', discount: 0.2, active: false }]),
      reason: 'Codul de discount nu mai este valabil.',
      to: 120,
    },
  };
  for (const [name, { kind, before, reduce, from, change, reason, to }] of Object.entries(cases)) {
    test(`the patient sees the new price before paying if ${name}`, async ({ page, platform }) => {
      before?.(platform);
      await kinds[kind](page, platform);
      await reduce?.(page);
      await total(page, from);
      change(platform);
      // A total of 0 has another button than a payment, and this depends on the price before the
      // change. The click after the message uses the new price for the same choice.
      await clickInDialog(page, from ? 'Plătește' : 'Trimite gratuit');
      await expect(openDialog(page).getByText(`Acum ai de plătit ${to} lei`)).toBeVisible();
      await expect(openDialog(page).getByText(reason)).toBeVisible();
      // The payment button has lost the focus, so that a second Enter doesn't pay the new price.
      await expect(openDialog(page).getByRole('alert')).toBeFocused();
      await total(page, to);
      // The first click has only brought the news. Nothing may be stored until the patient has
      // seen the new total and clicks once more.
      expect(asked(platform)).toEqual([]);

      await clickInDialog(page, to ? 'Plătește' : 'Trimite gratuit');
      if (to) await expect(page.getByText(`${to} lei pentru „${TITLE}”`)).toBeVisible();
      // A free order has no card page to wait for, so the stored price is polled in both cases.
      await expect.poll(() => asked(platform).map(({ type }) => type?.price)).toEqual([to]);
    });
  }

  test('a question is sent without priority if the patient’s free priority has expired', async ({
    page,
    platform,
  }) => {
    // Sets the end of the free priority in milliseconds since 1970; 0 lies long in the past.
    const isFreeUntil = (time: number) =>
      changePatient(platform, { freePriorityFeatureExpiryDate: new Date(time) });
    isFreeUntil(Date.now() + 86_400_000);
    await kinds.question(page);
    await total(page, 60);
    isFreeUntil(0);
    await clickInDialog(page, 'Plătește');
    await expect(page.getByText(`60 lei pentru „${TITLE}”`)).toBeVisible();
    // The price stays at 60 lei because the priority is dropped, not charged. The order goes
    // through without another question to the patient.
    expect(asked(platform).map(({ type }) => type?.priority)).toEqual([false]);
  });

  test('an order can’t be paid when its doctor is no longer available', async ({ page, platform }) => {
    const ana = userOf(platform, 'doctor')._id;
    // Each row takes away a different condition: the doctor's status, the verification, or the
    // offer of video meetings. The price is read first to make sure that the order was possible
    // until then.
    for (const [kind, id, lei, change] of [
      ['question', doctor, 60, { status: 'red' }],
      ['second opinion', ana, 60, { verified: false }],
      ['video meeting', doctorId('Psihologie'), 200, { videoMeeting: false }],
    ] as const) {
      await kinds[kind](page, platform);
      await total(page, lei);
      changeDoctor(platform, change, id);
      await clickInDialog(page, 'Plătește');
      await expect(
        openDialog(page).getByRole('heading', { name: 'Doctorul nu mai este disponibil' }),
      ).toBeVisible();
      await expect(openDialog(page).getByRole('button', { name: 'Plătește' })).toHaveCount(0);
      expect(asked(platform)).toEqual([]);
      // Gives the doctor back the status and verification that a row took away. Each row has its
      // own doctor, and the video offer stays off because no later row needs it.
      changeDoctor(platform, { status: 'green', verified: true }, id);
    }
  });

  test('if the price changes just as the patient confirms the order, the conversation that opens shows the new price', async ({
    page,
    platform,
  }) => {
    const create = platform.methods['createQuestion']!;
    // In the first round a free answer becomes one for 60 lei. The second starts from there with
    // nothing to prepare and raises the price from 60 to 80.
    for (const [before, after, lei] of [
      [{ freeAnswer: true }, { freeAnswer: false }, 60],
      [{}, tariff(80), 80],
    ] as const) {
      changeDoctor(platform, before, doctor);
      await kinds.question(page);
      // The change is made inside the call, after the page's own checks have passed and before the
      // question is stored. The summary can't catch it any more, so the conversation opens with
      // the new price instead of the card page.
      platform.methods['createQuestion'] = (...args) => {
        changeDoctor(platform, after, doctor);
        return create(...args);
      };
      // The pattern covers both rounds, as the first starts with a free order and the second with
      // a paid one.
      await clickInDialog(page, /^(Plătește|Trimite gratuit)$/);
      await expect(page.getByText(`De plătit: ${lei} lei`)).toBeVisible();
      platform.methods['createQuestion'] = create;
    }
  });

  test('a consultation time that has passed must be replaced before payment', async ({ page, platform }) => {
    await kinds['consultation request'](page);
    await total(page, 120);
    // Moves only the page's clock, four days ahead, which puts the chosen day into the past. The
    // original `now` is kept in a variable; otherwise the new function would call itself without
    // end.
    await page.evaluate(() => {
      const { now } = Date;
      Date.now = () => now() + 4 * 86_400_000;
    });
    await clickInDialog(page, 'Plătește');
    await expect(openDialog(page).getByRole('listitem', { name: 'Intervalul 1' })).toContainText(
      'Alege o oră care nu a trecut încă.',
    );
    expect(asked(platform)).toEqual([]);
    // A later entry of the list than before, so that the new day is still ahead of the moved
    // clock.
    await openDialog(page).getByLabel('dată').selectOption({ index: 7 });
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    await expect(button(page, 'Aprobă plata')).toBeVisible();
  });

  test('a chosen medical test keeps its report when the test is renamed and its prices change', async ({
    page,
    platform,
  }) => {
    await openWizard(page);
    await write(page);
    await addMedicalTest(page, 'ekg.png');
    const name = { ro: 'EKG', en: 'ECG' };
    const { medicalTests } = platform.data;
    const { _id, interpretation = [] } = medicalTests.findOne((test) => !!test.name?.ro.includes(name.ro))!;
    // The prices get new ids as well, so the form can't find the chosen interpretation by its old
    // id and has to carry the choice over.
    const repriced = interpretation.map((type) => ({ ...type, _id: newId(), price: { ro: 75, en: 15 } }));
    const { medicalTests: offered = [] } = platform.data.users.get(doctor)!.doctorProfile!;
    const entry = offered.find(({ medicalTestTypeId }) => medicalTestTypeId === _id)!;
    const interpretationTypeIds = repriced.map((type) => type._id);
    // The doctor's profile must name the new ids, or the test would count as no longer offered.
    // Only this one test is kept in the profile.
    changeDoctor(platform, { medicalTests: [{ ...entry, interpretationTypeIds }] }, doctor);
    medicalTests.update(_id, { name, interpretation: repriced });
    // The base price of 60 lei plus the new 75 for the interpretation.
    await expect(openDialog(page).getByText('Total - 135 lei')).toBeVisible();
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    await expect(button(page, 'Aprobă plata')).toBeVisible();
    const [test] = asked(platform)[0]!.medicalTests!;
    // The order carries the new name, and the one report attached before the change is still with
    // it.
    expect([test!.medicalTestType, test!.files?.length]).toEqual([name, 1]);
  });

  test('a medical test that the doctor no longer offers can’t be ordered', async ({ page, platform }) => {
    await openWizard(page);
    await write(page);
    await addMedicalTest(page, 'ekg.png');
    await clickInDialog(page, 'Continuă');
    const { medicalTests = [] } = platform.data.users.get(doctor)!.doctorProfile!;
    // Drops the first kind of each test from the offer, which is the one that the form had chosen.
    // The empty default covers tests without such a list.
    const withoutFirst = medicalTests.map(({ medicalTestSubtypeIds = [], ...offered }) => ({
      ...offered,
      medicalTestSubtypeIds: medicalTestSubtypeIds.slice(1),
    }));
    changeDoctor(platform, { medicalTests: withoutFirst }, doctor);
    await clickInDialog(page, 'Plătește');
    const part = openDialog(page).getByLabel('Specificul investigației medicale');
    // The summary sends the patient back to the field that no longer fits, so another kind can be
    // chosen at once. Taking away the whole offer afterwards leaves nothing to choose and needs
    // its own message.
    await expect(part).toBeFocused();
    await part.selectOption({ index: 1 });
    await clickInDialog(page, 'Continuă');
    changeDoctor(platform, { medicalTests: [] }, doctor);
    await clickInDialog(page, 'Plătește');
    await expect(openDialog(page).getByText('Doctorul nu mai face această interpretare.')).toBeVisible();
    expect(asked(platform)).toEqual([]);
    // Switching the part off removes the medical test from the order, and the price returns to the
    // plain 60 lei.
    await openDialog(page).getByLabel('Adaugă analize').click();
    await clickInDialog(page, 'Continuă');
    await total(page, 60);
    await clickInDialog(page, 'Plătește');
    await expect(button(page, 'Aprobă plata')).toBeVisible();
  });

  test('a video that the doctor no longer accepts is left out of the order', async ({ page, platform }) => {
    await openWizard(page, doctorId('Neurologie'));
    await write(page);
    await openDialog(page).getByLabel('Adaugă video').check();
    // Some browsers don't know the type of MOV files.
    const { path } = savedFile('IMG_2211.MOV', 100);
    await page.locator('video-extra input[type=file]').setInputFiles(path);
    await expect(page.locator('video-extra video-player')).toBeAttached();
    await clickInDialog(page, 'Continuă');
    // The question costs 60 lei and the video adds 20. When video files are switched off, the
    // first click reports it and the second orders the question for 60 without the video.
    await total(page, 80);
    const { label } = FlagTypes.VIDEO_FILES;
    platform.data.flags.update(platform.data.flags.findOne((flag) => flag.label === label)!._id, {
      active: false,
    });
    await clickInDialog(page, 'Plătește');
    await expect(openDialog(page).getByText('Doctorul nu mai primește videoclipuri.')).toBeVisible();
    await clickInDialog(page, 'Plătește');
    await expect(page.getByText(`60 lei pentru „${TITLE}”`)).toBeVisible();
    expect(asked(platform)[0]!.video).toBeUndefined();
  });
});

/** Lets the page use the browser's clock. */
const hideServerTime = (page: Page) =>
  page.route('**/*', (route) => (route.request().method() === 'HEAD' ? route.abort() : route.fallback()));

test('a second opinion is created once although the page is reloaded', async ({ page, platform }) => {
  // The browser is five hours ahead, and the requests from which the page could learn the server's
  // time are aborted. Recognising the earlier order must work with such a clock, too.
  await page.clock.setSystemTime(Date.now() + 5 * HOUR);
  await hideServerTime(page);
  let isHeld = false;
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      server.send(text);
      // Acts on the first order alone. The message has already gone to the server when the socket
      // falls silent, so the question gets stored but the page isn't told. The reloaded page opens
      // a new socket, which works normally.
      if (isHeld || JSON.parse(String(text)).method !== 'createQuestion') return;
      isHeld = true;
      // A handler on the server's side ends the automatic forwarding, and an empty one swallows
      // each response.
      server.onMessage(() => undefined);
    });
  });
  await kinds['second opinion'](page, platform);
  await clickInDialog(page, 'Plătește');
  await expect.poll(() => asked(platform).length).toBe(1);
  await page.reload();
  // Asking the same doctor again must lead to the stored question, not to a new dialog.
  await askAnother(page);
  await expect(page).toHaveURL(`/conversations/${asked(platform)[0]!._id}`);
  expect(asked(platform)).toHaveLength(1);
});

// After a reload the page has lost its state and must know from storage that an order is under
// way. After a broken connection the same form is still open, but it can't tell whether the order
// arrived.
for (const accident of ['the page is reloaded', 'the connection breaks'])
  test(`an order is created once although ${accident} before the server has stored it`, async ({
    page,
    platform,
  }) => {
    // The list grows as calls are made, so it can be polled here and compared at the end.
    const clicks = callsOf(page, 'createQuestion');
    // The call reaches the server but is stored only when `store` runs. Until then the data can't
    // show that the first order exists.
    const store = delayCalls(platform, 'createQuestion');
    const isReloaded = accident === 'the page is reloaded';
    if (!isReloaded) await loseResponse(page, 'createQuestion');
    await kinds.question(page);
    await clickInDialog(page, 'Plătește');
    // The order must have left the page before the reload, or there would be nothing to repeat.
    await expect.poll(() => clicks).toHaveLength(1);
    if (isReloaded) {
      await page.reload();
      await openWizard(page);
      await clickInDialog(page, 'Continuă');
    } else await expect(page.getByText('nu s-a trimis nimic')).toBeVisible();
    await clickInDialog(page, 'Plătește');
    // Leaves a wrongly repeated order one second to show up while the first is still not stored.
    // Without the pause the count below could be right by luck.
    await page.waitForTimeout(1000);
    store();
    await expect(page).toHaveURL(/\/conversations\/\w+/);
    // One call and one question: the second click has waited for the outcome of the first order
    // instead of sending its own.
    expect(clicks).toHaveLength(1);
    expect(asked(platform)).toHaveLength(1);
    // The doctor can be asked again.
    await openWizard(page);
    await expect(openDialog(page).getByLabel('Explică problema pe scurt')).toHaveValue('');
  });

test('a video meeting is booked once although the page is reloaded before the response', async ({
  page,
  platform,
}) => {
  // More credits than the 200 lei of the meeting, so the order is free and doesn't pass through
  // the card page.
  changePatient(platform, { credits: 500 });
  const create = platform.methods['createQuestion']!;
  // Stores the meeting and then leaves the page without a response for good. After the reload,
  // opening the form has to find the booked meeting by itself.
  platform.methods['createQuestion'] = (...args) => {
    create(...args);
    return new Promise(() => undefined);
  };
  await kinds['video meeting'](page);
  await clickInDialog(page, 'Aplică creditele');
  await clickInDialog(page, 'Trimite gratuit');
  await expect.poll(() => asked(platform).length).toBe(1);
  await page.reload();
  await openWizard(page, doctorId('Psihologie'), 'Consultație video');
  await expect(page).toHaveURL(`/conversations/${asked(platform)[0]!._id}`);
});

// One failure is made up for by a second attempt, so the conversation opens. After two the page
// gives up and shows the list, where the unpaid question can still be found.
for (const [kind, failures, opened, url] of [
  ['question', 1, 'its conversation', /\/conversations\/\w+/],
  ['question', 2, 'the list of conversations', /\/conversations\/?$/],
  ['second opinion', 2, 'the list of conversations', /\/conversations\/?$/],
] as const)
  test(`after an unpaid ${kind}, ${opened} opens if its page fails to open ${failures === 1 ? 'once' : 'twice'}`, async ({
    page,
    platform,
  }) => {
    await kinds[kind](page, platform);
    const { createQuestion: create, latestQuestionId: latest } = platform.methods;
    let failed = 0;
    platform.methods['latestQuestionId'] = (...args) => {
      // Counts each call and fails as long as the count before it is below the limit: with 2, the
      // calls numbered 0 and 1 throw and the next one gets through.
      if (failed++ < failures) throw new PlatformError(500);
      return latest!(...args);
    };
    // After a change of the price, the question's page opens instead of the card page.
    platform.methods['createQuestion'] = async (...args) => {
      const result = await create!(...args);
      const [{ _id, type }] = asked(platform) as [Question];
      // A stored price of 70 differs from the 60 that the patient confirmed, which brings about
      // the route that the test needs.
      platform.data.questions.update(_id, { type: { ...type!, price: 70 } });
      return result;
    };
    await clickInDialog(page, 'Plătește');
    await expect(page).toHaveURL(url);
    await expect(page.getByText('Eroare la plată').first()).toBeVisible();
    await expect(page.getByText('Întrebarea ta a fost deja trimisă.')).toHaveCount(0);
    // Makes sure that the failures took place; otherwise the expected page could have opened
    // without any.
    expect(failed).toBeGreaterThanOrEqual(failures);
  });

test('a patient can ask a paid question again after the list of questions once failed to load', async ({
  page,
  platform,
}) => {
  let isFailing = false;
  await page.routeWebSocket('**/websocket', (socket) => {
    const server = socket.connectToServer();
    socket.onMessage((text) => {
      const { msg, name, id } = JSON.parse(String(text));
      // Refuses just the subscription to the questions and lets other messages through, so the
      // page works but can't know what was sent before.
      if (!isFailing || msg !== 'sub' || name !== 'questions') return server.send(text);
      // The refusal must carry the id of the request, by which the page assigns it to its
      // subscription.
      socket.send(JSON.stringify({ msg: 'nosub', id, error: { error: 500 } }));
    });
  });
  await kinds.question(page);
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  // Set before the form is opened, so that the list fails while the same question is written
  // again. Once the list loads and shows the paid question, this draft must still count as a new
  // one and not as its leftover.
  isFailing = true;
  await openWizard(page);
  await write(page);
  isFailing = false;
  await openWizard(page);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await expect(page.getByText(`60 lei pentru „${TITLE}”`)).toBeVisible();
  expect(asked(platform)).toHaveLength(2);
});

test('a question can be paid while the server is still saving the patient’s consent', async ({
  page,
  platform,
}) => {
  platform.data.users.update(userOf(platform, 'patient')._id, { marketingCommunicationOptions: [] });
  // Never released in this test, so the consent stays unsaved during the whole order. The empty
  // options above make the button for it appear.
  await holdBack(page, 'updateMarketingCommunicationOptions');
  await page.goto(`/doctors/${doctor}`);
  await button(page, 'Activează toate notificările').click();
  await button(page, 'Scrie întrebare').click();
  await write(page);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await expect(button(page, 'Aprobă plata')).toBeVisible();
});

test.describe('If the patient closes the form while the order is being sent', () => {
  // Uses the 500 credits given to the patient before each of these tests, so the order ends
  // without a card page.
  const payFree = async (page: Page) => {
    await clickInDialog(page, 'Aplică creditele');
    await clickInDialog(page, 'Trimite gratuit');
  };
  // Waits for the busy button first. Pressing Escape earlier would close a form that hasn't begun
  // to send anything.
  const closeForm = async (page: Page) => {
    await expect(openDialog(page).locator('.loading.button')).toBeVisible();
    await page.keyboard.press('Escape');
    await expect(openDialog(page)).toHaveCount(0);
  };

  test.beforeEach(({ platform }) => changePatient(platform, { credits: 500 }));

  test('its medical tests are sent, too', async ({ page, platform }) => {
    // This check comes before the order itself, so the form is gone by the time the question and
    // its medical test are put together and sent.
    const held = await holdBack(page, 'fetchFlagState');
    await openWizard(page);
    await write(page);
    await addMedicalTest(page, 'ekg.png');
    await clickInDialog(page, 'Continuă');
    await payFree(page);
    await closeForm(page);
    await held.release('fetchFlagState');
    await expect.poll(() => asked(platform).map(({ medicalTests }) => medicalTests?.length)).toEqual([1]);
    await expect(page.getByText('Întrebarea ta a fost deja trimisă.')).toBeVisible();
  });

  test('a free question doesn’t open, even if the response gets lost', async ({ page, platform }) => {
    await loseResponse(page, 'createQuestion');
    await kinds.question(page);
    await payFree(page);
    await page.keyboard.press('Escape');
    await expect(page.getByText('Întrebarea ta a fost deja trimisă.')).toBeVisible();
    // The patient stays on the doctor's page and gets a message there; somebody who closed the
    // form shouldn't be taken elsewhere for an order that needs nothing more.
    await expect(page).toHaveURL(/\/doctors\//);
    expect(asked(platform)).toHaveLength(1);
  });

  // An unpaid order still needs the patient, so the question opens with its price. The card page
  // would be too much for somebody who has just closed the form.
  test('the question’s page opens instead of the card page', async ({ page, platform }) => {
    const held = await holdBack(page, 'createQuestion');
    await kinds.question(page);
    await clickInDialog(page, 'Plătește');
    await closeForm(page);
    await held.release('createQuestion');
    await expect(page.getByText('De plătit: 60 lei')).toBeVisible();
    expect(asked(platform)).toHaveLength(1);
  });

  test('sending it again from a new form creates no second question', async ({ page, platform }) => {
    // Each form checks whether payments are on.
    const checks = callsOf(page, 'fetchFlagState');
    // Holds the first form's order at its check of the payments, so that a second form can be
    // filled from the same draft and sent while no question exists yet.
    const endFirstCheck = delayCalls(platform, 'fetchFlagState');
    await kinds.question(page);
    await payFree(page);
    await closeForm(page);
    await button(page, 'Scrie întrebare').click();
    await clickInDialog(page, 'Continuă');
    await payFree(page);
    const endSecondCheck = delayCalls(platform, 'fetchFlagState');
    // From here the first order can go on. Delaying `createQuestion` next keeps it from being
    // stored, which gives the second form a full second to send a duplicate if it were going to.
    endFirstCheck();
    await expect.poll(() => checks).toHaveLength(2);
    const store = delayCalls(platform, 'createQuestion');
    endSecondCheck();
    await page.waitForTimeout(1000);
    store();
    await expect(page).toHaveURL(/\/conversations\/\w+/);
    expect(asked(platform)).toHaveLength(1);
  });

  test('sending it again with a discount code creates no second question', async ({ page, platform }) => {
    addCode(platform);
    // Each form asks for the price twice, when the code is applied and when the order is sent. Two
    // forms therefore make four calls, and the fourth shows that both are at their last check.
    const [checks, prices] = ['fetchFlagState', 'getNewPrice'].map((name) => callsOf(page, name));
    const held = await holdBack(page, 'fetchFlagState', 'getNewPrice');
    const pay = async () => {
      await applyCode(page);
      await held.release('getNewPrice');
      await clickInDialog(page, 'Plătește');
    };
    await kinds.question(page);
    await pay();
    await closeForm(page);
    await button(page, 'Scrie întrebare').click();
    await clickInDialog(page, 'Continuă');
    await pay();
    // Lets the checks of the two forms go one after the other, waiting each time until the call
    // has been made, as a release before that would find nothing to let through.
    for (const count of [1, 2]) {
      await expect.poll(() => checks).toHaveLength(count);
      await held.release('fetchFlagState');
    }
    // Wait until both forms are checking the code again.
    await expect.poll(() => prices).toHaveLength(4);
    // Frees both last checks together, so the two orders race for being sent. Only one of them may
    // become a question.
    await held.release('getNewPrice');
    await expect(page).toHaveURL(/\/conversations\/\w+/);
    expect(asked(platform)).toHaveLength(1);
  });

  test('a message says that the server has refused it', async ({ page, platform }) => {
    const held = await holdBack(page, 'createQuestion');
    // The page holds back its call, so the form is closed before the refusal arrives. The message
    // has to appear on the page then, with the server's own words in it.
    platform.methods['createQuestion'] = () => {
      throw new PlatformError(403, 'Doctorul nu mai primește întrebări.');
    };
    await kinds.question(page);
    await payFree(page);
    await closeForm(page);
    await held.release('createQuestion');
    await expect(
      page.getByText('Întrebarea nu a fost trimisă. Doctorul nu mai primește întrebări.'),
    ).toBeVisible();
  });
});

test('the card page doesn’t open if the patient has left the unpaid question or edits it', async ({
  page,
  platform,
}) => {
  const id = answered(platform);
  platform.data.questions.update(id, {
    answers: [],
    transactions: [{ errorCode: MobilpayErrorCode.INSUFFICIENT_FUNDS }],
  });
  const held = await holdBack(page, 'restorePayment');
  const restored = callsOf(page, 'restorePayment');
  // `times` counts the calls since the start of the test, not since the last click. The wait makes
  // sure that the response is outstanding before the patient moves on.
  const pay = async (times: number) => {
    await button(page, 'Plătește cu cardul').click();
    await expect.poll(() => restored).toHaveLength(times);
  };
  await page.goto(`/conversations/${id}`);
  await pay(1);
  await page.getByRole('button', { name: 'Editează' }).click();
  await page.locator('question-edit').getByLabel('Descriere').fill('Are 40 de grade.');
  await held.release('restorePayment');
  // Gives the page time to act on the response. If it wrongly opened the card page, the edit form
  // used next would be gone.
  await waitUntilLoaded(page);
  await button(page.locator('question-edit'), 'Anulează').click();
  await pay(2);
  await page.getByRole('link', { name: 'Conversații' }).first().click();
  await expect(page).toHaveURL('/conversations');
  await held.release('restorePayment');
  await waitUntilLoaded(page);
  // Checked twice on purpose: before the release it shows that the patient has left, and after it
  // that the late response didn't take them away from the list.
  await expect(page).toHaveURL('/conversations');
});

test('a second opinion stops at a correction that was saved while the order was being checked', async ({
  page,
  platform,
}) => {
  const held = await holdBack(page, 'fetchFlagState');
  await kinds['second opinion'](page, platform);
  await openDialog(page).getByLabel('Explică problema pe scurt').fill('Febră mare');
  await clickInDialog(page, 'Plătește');
  // The question must be found before the next line renames it, as the title is what identifies
  // it.
  const { _id } = platform.data.questions.findOne(({ title }) => title === TITLE)!;
  // Both sides have changed the title by now: the dialog holds one correction and the record
  // another. The order waits at its check and must stop there until the patient has seen the
  // difference.
  platform.data.questions.update(_id, { title: 'Febră seara' });
  const note = openDialog(page).getByText('Între timp s-a salvat aici altceva: „Febră seara”');
  await expect(note).toBeVisible();
  await held.release('fetchFlagState');
  // The note is visible as soon as the record changes, but it gets the focus only when the order
  // is stopped.
  await expect(note).toBeFocused();
});

test('a second opinion with a pending payment can’t be ordered again', async ({ page, platform }) => {
  await kinds['second opinion'](page, platform);
  await clickInDialog(page, 'Plătește');
  await button(page, 'Lasă plata în așteptare').click();
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  const [{ _id, type }] = asked(platform) as [Question];
  // The order keeps the id of the question it was copied from, which leads back to the place where
  // the patient could ask again.
  await page.goto(`/conversations/${type!.duplicateQuestionId}`);
  await askAnother(page);
  // Compares just the path, since the address may also carry parameters.
  await expect(page).toHaveURL(({ pathname }) => pathname === `/conversations/${_id}`);
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  expect(asked(platform)).toHaveLength(1);
});

test('before paying again, a patient reads that the question was already sent to another doctor', async ({
  page,
  platform,
}) => {
  // Switches the offer of the first available doctor for one specialty on or off. While it is off,
  // an unpaid question that was sent this way can't be paid.
  const offerFirstAvailable = (isOffered: boolean) => {
    const { _id } = platform.data.settings.findOne(
      ({ name }) => name === settings.DYNAMIC_QUESTIONS_CATEGORIES,
    )!;
    platform.data.settings.update(_id, { categories: { Cardiologie: isOffered } });
  };
  const pay = button(page, 'Plătește cu cardul');
  // The text ends up in the address after `/doctors/`, so it opens the form without a particular
  // doctor and passes the specialty as a parameter.
  await openWizard(page, 'dynamic?specialty=Cardiologie');
  await write(page);
  await clickInDialog(page, 'Continuă');
  await clickInDialog(page, 'Plătește');
  await button(page, 'Refuză plata').click();
  await expect(pay).toBeEnabled();
  offerFirstAvailable(false);
  await expect(pay).toBeDisabled();
  await askAnother(page);
  await clickInDialog(page, 'Plătește');
  await expect(page.getByText(`60 lei pentru „${TITLE}”`)).toBeVisible();
  // Has to be read while the card page is open, because its address holds the order. The test
  // needs it later to end the payment that it leaves pending now.
  const order = platform.backend.cardProcessor.order(new URL(page.url()).searchParams.get('data'))!;
  await button(page, 'Lasă plata în așteptare').click();
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();

  const [question, copy] = asked(platform) as [Question, Question];
  await page.goto(`/conversations/${question._id}`);
  await askAnother(page, 'Alunaru');
  await openDialog(page).getByLabel('Explică problema în detaliu').fill('Are 40 de grade.');
  // The copy sent to the second doctor has no result yet, so a third order would risk paying
  // twice. The dialog stays open for another attempt.
  await clickInDialog(page, 'Plătește');
  await expect(page.getByText('Procesatorul de plată nu ne-a răspuns încă.')).toBeVisible();
  await expect(openDialog(page)).toBeVisible();
  // Ends the pending payment behind the open dialog. The next click then finds that the copy was
  // sent, closes the dialog and links to it.
  finishCardPayment(platform.backend, order);
  // An open dialog stays when the first doctor comes online again.
  offerFirstAvailable(true);
  await expect(page.getByText('Doctorul momentan este offline')).toBeHidden();
  await clickInDialog(page, 'Plătește');
  await expect(openDialog(page)).toHaveCount(0);
  await expect(page.getByText('Eroare la plată')).toHaveCount(0);
  await expect(page.getByText('Ultima plată: Tranzacția a fost respinsă')).toBeVisible();
  await expect(page.getByRole('link', { name: 'Întrebarea ta a fost deja trimisă.' })).toHaveAttribute(
    'href',
    `/conversations/${copy._id}`,
  );
  expect(asked(platform)).toHaveLength(2);
  // The first question may still be paid, now that the patient has been told about the copy.
  await pay.click();
  await button(page, 'Aprobă plata').click();
  await expect(page.getByText('Plata efectuată cu succes!')).toBeVisible();
});

// The copy appears at different moments of the payment: during the first check, or during the last
// call before the card page. The third row adds a lost response, and the fourth a copy that names
// no other doctor.
for (const [method, recipient, isLost] of [
  ['fetchFlagState', 'another doctor', false],
  ['restorePayment', 'another doctor', false],
  ['restorePayment', 'another doctor', true],
  ['restorePayment', 'the same doctor', false],
] as const)
  test(`a payment stops if the question is sent to ${recipient} during ${method}${isLost ? ', whose response is lost' : ''}`, async ({
    page,
    platform,
  }) => {
    const id = answered(platform);
    const unpaid = platform.data.questions.update(id, {
      answers: [],
      transactions: [{ errorCode: MobilpayErrorCode.INSUFFICIENT_FUNDS }],
    })!;
    const call = platform.methods[method]!;
    // Runs once, since the real method is put back first. The paid copy is in the data before the
    // page gets its response, so the page has to look again after the call.
    platform.methods[method] = (...args) => {
      platform.methods[method] = call;
      platform.data.questions.insert({
        ...unpaid,
        _id: newId(),
        ...(recipient === 'another doctor' && {
          chosenDoctor: userOf(platform, 'doctor')._id,
          type: { ...unpaid.type, duplicateQuestionId: id },
        }),
        transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
      });
      return call(...args);
    };
    if (isLost) await loseResponse(page, method);
    await page.goto(`/conversations/${id}`);
    const pay = button(page, 'Plătește cu cardul');
    await pay.click();
    await expect(page.getByRole('link', { name: 'Întrebarea ta a fost deja trimisă.' })).toBeVisible();
    await expect(pay).not.toHaveClass(/loading/);
    // The unpaid question and its paid copy, but no third one.
    expect(asked(platform)).toHaveLength(2);
  });

test('a patient who bought a second opinion can buy another answer from the original doctor', async ({
  page,
  platform,
}) => {
  await kinds['second opinion'](page, platform);
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  // Paying opens the second opinion, and the next request starts from that page. It must not be
  // mistaken for the question that the original doctor has answered before.
  await expect(page).toHaveURL(/\/conversations\//);
  await askAnother(page, 'Alunaru');
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  await expect.poll(() => asked(platform)).toHaveLength(2);
});

test('a second opinion that costs only credits can be ordered while payments are off', async ({
  page,
  platform,
}) => {
  const { flags } = platform.data;
  // With payments off, nothing can be charged to a card. The 500 credits cover the 60 lei, so the
  // order needs no payment at all.
  flags.update(flags.findOne(({ label }) => label === FlagTypes.PAYMENT.label)!._id, { active: false });
  changePatient(platform, { credits: 500 });
  await kinds['second opinion'](page, platform);
  await clickInDialog(page, 'Aplică creditele');
  await expect(button(page, 'Aplică creditele')).toHaveCount(0);
  // The pressed button is gone, and the browser would leave the focus on the body. The page has to
  // put it somewhere useful instead.
  await expect(page.locator('body')).not.toBeFocused();
  // A second Enter must not cancel the order.
  await page.keyboard.press('Enter');
  await clickInDialog(page, 'Trimite gratuit');
  await expect.poll(() => asked(platform)).toHaveLength(1);
});

test('an unanswered second opinion can’t be ordered again until it is refunded', async ({
  page,
  platform,
}) => {
  await kinds['second opinion'](page, platform);
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  await expect(page).toHaveURL(/\/conversations\//);
  const [opinion] = asked(platform) as [Question];
  await page.goto(`/conversations/${opinion.type!.duplicateQuestionId}`);
  // The search leaves out the doctor who has the question, so the name finds nobody.
  await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill('Pădureanu');
  await expect(page.getByRole('listbox')).toHaveText('Nu s-a găsit niciun doctor');

  const { questions } = platform.data;
  // A request for details isn't an answer that ends the order. The patient's free reply is added
  // as the next question of the conversation, and the doctor must stay out of the search until the
  // matter is settled.
  const reply = { index: 1, parentId: opinion._id, isFreeClarification: true };
  const { _id: childId } = questions.insert({ ...questions.get(opinion._id)!, ...reply, _id: newId() });
  const answers = [{ doctorId: opinion.chosenDoctor!, answer: 'De când?', freeClarificationRequired: true }];
  questions.update(opinion._id, { answers, childId });
  await page.reload();
  await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill('Pădureanu');
  await expect(page.getByRole('listbox')).toHaveText('Nu s-a găsit niciun doctor');
  questions.remove(childId);

  const transactions = [{ errorCode: MobilpayErrorCode.PAYMENT_REFUNDED }];
  // Takes back the answer and the link to the removed reply, so that the refund is the only thing
  // that differs from the first part.
  questions.update(opinion._id, { answers: [], childId: undefined, transactions });
  await askAnother(page);
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  // The refunded order and the new one are both stored without an answer.
  await expect.poll(() => asked(platform)).toHaveLength(2);
});

test('a second opinion isn’t paid if an answer has arrived since its dialog opened', async ({
  page,
  platform,
}) => {
  await kinds['second opinion'](page, platform);
  const title = openDialog(page).getByLabel('Explică problema pe scurt');
  await title.fill('Febră mare');
  const { _id, answers } = platform.data.questions.findOne((question) => question.title === TITLE)!;
  // Repeated 50 times, the sentence gives some 950 characters. The page is long enough then that
  // bringing the new answer into view takes real scrolling.
  const late = { ...answers![0]!, answer: 'Mergeți la spital. '.repeat(50) };
  platform.data.questions.update(_id, { answers: [...answers!, late] });
  await clickInDialog(page, 'Plătește');
  await expect(page.getByText('Ai primit răspunsul între timp')).toBeVisible();
  await expect(openDialog(page)).toHaveCount(0);
  await expect(page.getByText(late.answer)).toBeInViewport();
  await button(page, 'Întreabă încă un doctor').click();
  // The title typed into the closed dialog has been kept and is there when the patient still wants
  // the second opinion.
  await expect(title).toHaveValue('Febră mare');
  await clickInDialog(page, 'Plătește');
  await expect(button(page, 'Aprobă plata')).toBeVisible();
});

test('a conversation links to a follow-up that was sent from another window', async ({
  context,
  page,
  platform,
}) => {
  await kinds['follow-up'](page, platform);
  const { _id } = platform.data.questions.findOne(({ title }) => title === TITLE)!;
  const other = await context.newPage();
  // Puts the list into the history before the conversation. A single step back from the follow-up
  // must reach it, so the link has to take the conversation's place in the history instead of
  // adding to it.
  await other.goto('/conversations');
  await other.goto(`/conversations/${_id}`);
  await expect(other.getByText('Ceai.')).toBeVisible();
  await clickInDialog(page, 'Plătește');
  await button(page, 'Aprobă plata').click();
  await other.getByRole('link', { name: 'Deschide continuarea' }).click();
  await expect(other.getByText('Și acum?')).toBeVisible();
  await other.goBack();
  await expect(other).toHaveURL('/conversations');
});

test('a patient sees that a question paid with credits was refunded', async ({ page, platform }) => {
  const id = answered(platform);
  // The price is 0 because credits covered all of it. The refund must be shown although no money
  // has moved.
  const type = { name: 'Simplă', price: 0 };
  refundPayment(platform.backend, platform.data.questions.update(id, { answers: [], credits: 60, type })!);
  await page.goto(`/conversations/${id}`);
  await expect(page.getByText('Plată returnată')).toBeVisible();
});

test('texts that are too long show errors at their fields', async ({ page, platform }) => {
  const id = answered(platform);
  // The title has 18 characters, so three of them make 54, above the limit of 40. The description
  // comes to 1050 characters. Both were stored directly, past the limits of the form.
  platform.data.questions.update(id, { title: TITLE.repeat(3), description: 'Febră. '.repeat(150) });
  await page.goto(`/conversations/${id}`);
  await askAnother(page);
  await clickInDialog(page, 'Plătește');
  await expect(openDialog(page).getByText('Câmpul poate avea maxim 40 de caractere')).toBeVisible();
  await expect(openDialog(page).getByText('Textul este prea lung.')).toBeVisible();
});

for (const kind of ['question', 'video meeting'] as const)
  test(`an unpaid ${kind} links to the same ${kind} that was written again and paid`, async ({
    page,
    platform,
  }) => {
    // Hides the outer `write` within this test and does more: it goes as far as the card page and
    // leaves the order unpaid.
    const write = async () => {
      await kinds[kind](page);
      await clickInDialog(page, 'Plătește');
      await expect(button(page, 'Aprobă plata')).toBeVisible();
    };
    await write();
    await write();
    await button(page, 'Aprobă plata').click();
    await expect(page.getByText('Plata efectuată cu succes!')).toBeVisible();
    // Questions are listed in the order in which they were stored, so the first is the one left at
    // the card page.
    const [unpaid, paid] = asked(platform) as [Question, Question];
    await page.goto(`/conversations/${unpaid._id}`);
    await expect(page.getByRole('alert')).toHaveText('Întrebarea ta a fost deja trimisă.');
    await expect(page.getByRole('alert').getByRole('link')).toHaveAttribute(
      'href',
      `/conversations/${paid._id}`,
    );
    // The unpaid question has one thing to say, that it was sent by other means. Messages about a
    // failure or another time would contradict that.
    await expect(page.getByText(/nu a fost trimisă|alt interval orar/)).toHaveCount(0);
  });

test('a payment without a result after 15 minutes is reported as unknown', async ({ page, platform }) => {
  // Takes control of the page's timers, which `fastForward` needs later. The server's time is
  // hidden so that the page goes by this clock.
  await page.clock.install();
  await hideServerTime(page);
  await kinds.question(page);
  await clickInDialog(page, 'Plătește');
  await expect(button(page, 'Lasă plata în așteptare')).toBeVisible();
  const order = platform.backend.cardProcessor.order(new URL(page.url()).searchParams.get('data'))!;
  await button(page, 'Lasă plata în așteptare').click();
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  // Makes the payment old on the processor's side as well; moving the page's clock doesn't reach
  // it.
  order.sentAt = new Date(0);
  await page.getByRole('link', { name: 'Conversații' }).first().click();
  await expect(page).toHaveURL('/conversations');
  // One minute beyond the limit. The page of the question is left before the jump and opened again
  // after it, so it must recognise the old payment when it returns.
  await page.clock.fastForward(16 * MINUTE);
  await page.goBack();
  await expect(page.getByRole('alert')).toHaveText(
    'Nu știm încă cum s-a încheiat plata. Verifică la bancă înainte să plătești din nou.',
  );
  // The pattern ends right after the id, so the parameter of the payment must be gone from the
  // address.
  await expect(page).toHaveURL(/\/conversations\/\w+$/);
  await expect(page.getByText('Întrebarea nu a fost trimisă')).toHaveCount(0);
  await button(page, 'Plătește cu cardul').click();
  await expect(button(page, 'Aprobă plata')).toBeVisible();
  await page.goBack();
  await expect(page.getByText('Nu știm încă cum s-a încheiat plata.')).toBeVisible();
});

test('the forms for questions and consultations link to the patient’s latest question while it is unpaid', async ({
  page,
  platform,
}) => {
  const { questions } = platform.data;
  const { _id: chosenDoctor } = userOf(platform, 'doctor');
  // Clears the demo's questions to this doctor, since the latest one decides and any of them could
  // be it.
  questions.find((other) => other.chosenDoctor === chosenDoctor).forEach(({ _id }) => questions.remove(_id));
  // `daysAgo` sets the age that the notice depends on. The question with 31 days is too old for it
  // and the one with 29 days isn't.
  const ask = (daysAgo: number, errorCode: number) =>
    questions.insert({
      owner: userOf(platform, 'patient')._id,
      chosenDoctor,
      title: TITLE,
      type: { name: 'Simplă', price: 60 },
      transactions: [{ errorCode }],
      createdAt: new Date(Date.now() - daysAgo * DAY),
      updatedAt: new Date(),
    })._id;
  const notice = openDialog(page).getByText('Ai deja o întrebare care așteaptă plata');
  const open = async (form: string) => {
    await page.goto('/dr/ana.padureanu');
    await page.locator(form).click();
    await expect(openDialog(page).getByLabel('Localitate')).toBeVisible();
  };
  ask(31, MobilpayErrorCode.INSUFFICIENT_FUNDS);
  await open('.bottom-bar button');
  await expect(notice).toHaveCount(0);
  const unpaid = ask(29, MobilpayErrorCode.INSUFFICIENT_FUNDS);
  for (const form of ['.bottom-bar button', '#videoConsultationButton']) {
    await open(form);
    await expect(notice).toBeVisible();
  }
  await clickInDialog(page, TITLE);
  await expect(page).toHaveURL(`/conversations/${unpaid}`);
  const consultationDates = [{ date: '02.12.2026', hour: '10', minute: '00' }];
  // With dates for a consultation, the question no longer matches the plain form, so the notice
  // disappears until the dates are removed again.
  questions.update(unpaid, { remoteConsultation: { consultationDates } });
  await open('.bottom-bar button');
  await expect(notice).toHaveCount(0);
  questions.update(unpaid, { remoteConsultation: undefined });
  // One day newer than the unpaid question and paid, so the latest question has nothing open and
  // the older one isn't mentioned.
  ask(28, MobilpayErrorCode.APPROVED);
  await open('.bottom-bar button');
  await expect(notice).toHaveCount(0);
});

test('a time slot that is free again can be paid without choosing it again', async ({ page, platform }) => {
  await kinds['video meeting'](page);
  const create = platform.methods['createQuestion']!;
  // Refuses the slot once, as if somebody had held it for a moment. The method restores itself
  // before it throws, so the next order goes through.
  platform.methods['createQuestion'] = () => {
    platform.methods['createQuestion'] = create;
    throw new PlatformError('Interval already booked');
  };
  await clickInDialog(page, 'Plătește');
  await expect(openDialog(page).getByText('Intervalul orar ales nu este disponibil')).toBeVisible();
  await clickInDialog(page, 'Înapoi');
  // The first “Continuă” leaves the calendar without a click on an hour, which works only if the
  // form has kept the chosen slot.
  for (const name of ['Continuă', 'Continuă', 'Plătește']) await clickInDialog(page, name);
  await expect(button(page, 'Aprobă plata')).toBeVisible();
});

test('a consultation can be paid once the practice is open again', async ({ page, platform }) => {
  await kinds['consultation request'](page);
  // Kept from before the change, so that the practice can be opened again with the same settings.
  const { virtualPractice } = userOf(platform, 'doctor').doctorProfile!;
  changeDoctor(platform, { virtualPractice: { ...virtualPractice!, status: false } });
  await clickInDialog(page, 'Plătește');
  await expect(
    openDialog(page).getByRole('heading', { name: 'Doctorul nu mai este disponibil' }),
  ).toBeVisible();
  changeDoctor(platform, { virtualPractice });
  // Going back and forth makes the form check the doctor again; the texts and the time are still
  // filled in.
  for (const name of ['Înapoi', 'Continuă', 'Plătește']) await clickInDialog(page, name);
  await expect(button(page, 'Aprobă plata')).toBeVisible();
});

test('a payment shows an error if the time slot was booked meanwhile', async ({ page, platform }) => {
  await kinds['video meeting'](page);
  await clickInDialog(page, 'Plătește');
  await button(page, 'Lasă plata în așteptare').click();
  await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
  const [{ _id, chosenDoctor, videoMeetingDetails }] = asked(platform) as [Question];
  const transactions = [{ errorCode: MobilpayErrorCode.APPROVED }];
  // Another paid question now holds the same slot with the same doctor. It has to exist before the
  // payment is recorded, as that is when the slot is checked.
  platform.data.questions.insert({
    chosenDoctor,
    assignedDoctors: [{ doctorId: chosenDoctor! }],
    videoMeetingDetails,
    transactions,
  });
  recordPayment(platform.backend, _id);
  await expect(page.getByText('Intervalul orar a fost ocupat înainte să se încheie plata.')).toBeVisible();
  await expect(page.getByText('Dacă banii au fost luați de pe card, se întorc.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Plătește cu cardul' })).toBeDisabled();
});

test.describe('When a record changes while the page is disconnected', () => {
  const unpaid = { answers: [], transactions: [{ errorCode: MobilpayErrorCode.INSUFFICIENT_FUNDS }] };

  for (const [what, change] of Object.entries({
    'a question that was closed': ({ data }, id) => data.questions.update(id, { noAnswerNeeded: true }),
    'a question to a doctor who has gone offline': (platform) =>
      changeDoctor(platform, { status: 'red' }, doctor),
  } satisfies Record<string, (platform: LocalPlatform, id: string) => unknown>))
    test(`${what} can’t be paid`, async ({ page, platform }) => {
      // Returns a function that runs its argument while the page is cut off. Changes made inside
      // can't reach the page, so a click there is made on outdated data.
      const whileOffline = await prepareOffline(page);
      const [checks, payments] = ['fetchFlagState', 'restorePayment'].map((name) => callsOf(page, name));
      const id = answered(platform);
      platform.data.questions.update(id, unpaid);
      await page.goto(`/conversations/${id}`);
      const pay = button(page, 'Plătește cu cardul');
      // A busy button would mean that the page is still loading, and the click below is meant for
      // the finished page.
      await expect(pay).not.toHaveClass(/loading/);
      await whileOffline(async () => {
        change(platform, id);
        await pay.click();
      });
      // The click isn't lost: once connected again, the page starts the payment with its first
      // check.
      await expect.poll(() => checks).toHaveLength(1);
      // The button may be gone or disabled, depending on the case. The combined locator finds it
      // only if it could still be pressed or is still working, so no match covers both.
      await expect(pay.and(page.locator(':enabled, .loading'))).toHaveCount(0);
      // Waits for the network to be quiet, since a late call would otherwise be missed by the
      // empty list below.
      await page.waitForLoadState('networkidle');
      expect(payments).toEqual([]);
    });

  test('an order isn’t paid with another saved card than the one shown', async ({ page, platform }) => {
    const whileOffline = await prepareOffline(page);
    const orders = callsOf(page, 'createQuestion');
    await kinds.question(page);
    await expect(openDialog(page).getByText('•••• 4242')).toBeVisible();
    await whileOffline(async () => {
      const { mobilpay } = userOf(platform, 'patient').patientProfile!;
      // Only the card's number changes; the other details are kept, so the card stays usable for
      // the second click.
      changePatient(platform, { mobilpay: { ...mobilpay, panMasked: '5****1111' } });
      await clickInDialog(page, 'Plătește');
    });
    await expect(page.getByText('Datele s-au schimbat între timp.')).toBeVisible();
    await expect(openDialog(page).getByText('•••• 1111')).toBeVisible();
    // The first click must not have ordered anything, because the patient had agreed to the card
    // that was shown then. With the new number in view, the next click does.
    expect(orders).toEqual([]);
    await clickInDialog(page, 'Plătește');
    await expect(button(page, 'Aprobă plata')).toBeVisible();
  });

  test('a second reply to the same request for details isn’t sent', async ({ page, platform }) => {
    const { questions } = platform.data;
    const whileOffline = await prepareOffline(page);
    const replies = callsOf(page, 'createQuestion');
    const id = answered(platform);
    const answers = [{ doctorId: doctor, answer: 'De când?', freeClarificationRequired: true }];
    questions.update(id, { answers });
    await page.goto(`/conversations/${id}`);
    await page.getByRole('button', { name: /Trimite clarificări/ }).click();
    await openDialog(page).getByLabel('Clarificări').fill('De două zile.');
    await whileOffline(async () => {
      // The reply from elsewhere is linked as the next question of the conversation, so the place
      // that the typed reply would take is filled.
      const reply = { ...questions.get(id)!, _id: newId(), parentId: id, index: 1, answers: [] };
      questions.update(id, { childId: questions.insert(reply)._id });
      await clickInDialog(page, 'Trimite gratuit');
    });
    await expect(page.getByText('Conversația a continuat între timp cu o altă întrebare.')).toBeVisible();
    expect(replies).toEqual([]);
  });

  test('the time of a consultation isn’t changed once it is paid', async ({ page, platform }) => {
    const { questions } = platform.data;
    const whileOffline = await prepareOffline(page);
    const changes = callsOf(page, 'updateQuestionVideoMeetingQuestions');
    const startingTime = new Date(Date.now() + DAY);
    const booked = {
      chosenDoctor: doctorId('Psihologie'),
      assignedDoctors: [{ doctorId: doctorId('Psihologie') }],
      isVideoMeeting: true,
      videoMeetingDetails: {
        date: startingTime,
        interval: { startingTime, endingTime: new Date(startingTime.getTime() + HOUR / 2) },
      },
    };
    const transactions = [{ errorCode: MobilpayErrorCode.APPROVED }];
    // A paid question for the same time and doctor, which makes the slot unavailable to the unpaid
    // question below.
    const { _id: other } = questions.insert({ ...booked, transactions });
    const id = answered(platform);
    questions.update(id, { ...booked, ...unpaid });
    await page.goto(`/conversations/${id}`);
    await button(page, 'Editează').click();
    await page.locator('slot-field').getByRole('button').first().click();
    await page.locator('video-meeting-calendar .times').getByRole('button').first().click();
    // While the page is cut off, the slot becomes free and the question gets paid. The new time
    // chosen on the page mustn't replace the one that was paid for.
    await whileOffline(async () => {
      questions.remove(other);
      questions.update(id, { transactions });
      await clickInDialog(page, 'Salvează');
    });
    await expect(openDialog(page)).toHaveCount(0);
    expect(changes).toEqual([]);
  });
});

test('a video consultation can’t be paid after its time has begun', async ({ page, platform }) => {
  // Moves the page's clock by 60 days, beyond the hours that the calendar offers. It lasts until
  // the next load of the page, which brings back the real `Date.now`.
  const passTime = () =>
    page.evaluate(() => {
      const { now } = Date;
      Date.now = () => now() + 60 * 86_400_000;
    });
  await kinds['video meeting'](page);
  await passTime();
  await clickInDialog(page, 'Plătește');
  await expect(openDialog(page).getByText('Intervalul orar ales nu este disponibil')).toBeVisible();
  expect(asked(platform)).toEqual([]);

  // Starts over with the right clock, so that the second half can reach an unpaid question before
  // its time passes.
  await page.reload();
  await kinds['video meeting'](page);
  await clickInDialog(page, 'Plătește');
  await button(page, 'Refuză plata').click();
  const pay = button(page, 'Plătește cu cardul');
  await expect(pay).toBeEnabled();
  // The page stays open here, so the button has to react to the passing of time without a reload.
  await passTime();
  await expect(pay).toBeDisabled();
  await expect(page.getByText('Vă rugăm să alegeți un alt interval orar')).toBeVisible();
});

test('a patient can’t pay again until the refusal of the last payment is reported', async ({
  page,
  platform,
}) => {
  const id = answered(platform);
  const transactions = [{ errorCode: MobilpayErrorCode.INSUFFICIENT_FUNDS }];
  platform.data.questions.update(id, { answers: [], transactions });
  let urlAtClick = '';
  const restore = platform.methods['restorePayment']!;
  // Notes the page's address at the moment when the payment is started and then does what the real
  // method does. An address without parameters at that point means that the last result had been
  // reported first.
  platform.methods['restorePayment'] = (...args) => {
    urlAtClick = page.url();
    return restore(...args);
  };
  await page.goto(`/conversations/${id}?orderId=SECOND`);
  await button(page, 'Plătește cu cardul').click();
  await expect(button(page, 'Aprobă plata')).toBeVisible();
  // The page removes the order from its URL when it reports the result.
  expect(new URL(urlAtClick).search).toBe('');

  platform.data.questions.update(id, { transactions });
  // The page is left soon after it opens, so the refusal may not have been read. It must be told
  // on the next visit, even though the address no longer names the order.
  await page.goto(`/conversations/${id}?orderId=THIRD`);
  await expect(button(page, 'Plătește cu cardul')).toBeVisible();
  // Open the page without the order in its URL, as the list of conversations does.
  await page.goto(`/conversations/${id}`);
  await expect(page.getByText('Plata nu a fost efectuată')).toBeVisible();
});

test.describe('A question with a picture', () => {
  // Ends with the click, because the tests that use it expect different things to happen next.
  async function payWithPicture(page: Page): Promise<void> {
    await openWizard(page);
    await write(page);
    await openDialog(page).getByLabel('Adaugă imagini').check();
    await attachPicture(page);
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
  }

  test('isn’t sent if the check of the picture fails, but keeps the picture for the next attempt', async ({
    page,
    platform,
  }) => {
    const find = platform.methods['fileExistsBucket']!;
    platform.methods['fileExistsBucket'] = () => Promise.reject(new PlatformError(500));
    await payWithPicture(page);
    await expect(openDialog(page).getByText('a apărut o eroare')).toBeVisible();
    expect(asked(platform)).toEqual([]);
    // Puts the real check back. The picture is still attached, so the second click needs no new
    // file.
    platform.methods['fileExistsBucket'] = find;
    await clickInDialog(page, 'Plătește');
    await expect(button(page, 'Aprobă plata')).toBeVisible();
    expect(asked(platform).map(({ files }) => files?.length)).toEqual([1]);
  });

  test('reopens without the picture if its check fails', async ({ page }) => {
    // Unlike the replaced method above, the refusal also covers the check that the reopened form
    // makes, so the form can't confirm the file and lets it go.
    await refuseCalls(page, 'fileExistsBucket');
    await payWithPicture(page);
    await expect(openDialog(page).getByText('a apărut o eroare')).toBeVisible();
    await openWizard(page);
    await expect(page.getByText('Unele fișiere atașate nu au ajuns la noi sau nu mai există.')).toBeVisible();
    await expect(page.locator('image-extra').getByRole('img')).toHaveCount(0);
  });

  test('keeps the picture if the connection breaks before the payment', async ({ page, platform }) => {
    const whileOffline = await prepareOffline(page);
    const find = platform.methods['fileExistsBucket']!;
    // Resolves half a second after the check has begun, while the check itself never ends. The
    // connection thus breaks with exactly this call open.
    const checkStarted = new Promise<void>((resolve) => {
      platform.methods['fileExistsBucket'] = () => {
        // Wait until the other checks before the payment have ended.
        setTimeout(resolve, 500);
        return new Promise(() => undefined);
      };
    });
    await payWithPicture(page);
    await checkStarted;
    // Has to happen before the next attempt, or that one would hang as well.
    platform.methods['fileExistsBucket'] = find;
    await whileOffline(() => expect(page.getByText('nu s-a trimis nimic')).toBeVisible());
    await clickInDialog(page, 'Plătește');
    await expect(button(page, 'Aprobă plata')).toBeVisible();
    expect(asked(platform).map(({ files }) => files?.length)).toEqual([1]);
  });
});

test('a new discount code hides the error of the last payment', async ({ page, platform }) => {
  await refuseCalls(page, 'createQuestion');
  await kinds.question(page);
  await clickInDialog(page, 'Plătește');
  const error = openDialog(page).getByText('a apărut o eroare');
  await expect(error).toBeVisible();
  // Added after the failure, so the first click runs without any code. The new total of 48 lei
  // shows that the summary has moved on, and the old error no longer belongs to it.
  addCode(platform);
  await applyCode(page);
  await total(page, 48);
  await expect(error).toHaveCount(0);
});

test('a follow-up question keeps its reduced price after a refused payment', async ({ page, platform }) => {
  // Differs from the default of 25 lei, so the text on the page must come from this doctor's own
  // prices.
  changeDoctor(platform, { priceSettings: { ...DefaultPriceSettings, followupPrice: 35 } }, doctor);
  await kinds['follow-up'](page, platform);
  await total(page, 35);
  await clickInDialog(page, 'Plătește');
  await button(page, 'Refuză plata').click();
  await expect(page.getByText('De plătit: 35 lei')).toBeVisible();
  // The follow-up has the same title, so the presence of an answer is what picks the first
  // question.
  const parent = platform.data.questions.findOne(
    ({ title, answers }) => title === TITLE && !!answers?.length,
  )!;
  await page.goto(`/conversations/${parent._id}`);
  await page.getByRole('button', { name: 'Scrie întrebare suplimentară' }).click();
  await expect(openDialog(page).getByText('Ai deja o întrebare care așteaptă plata')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.locator('follow-up')).toContainText('la prețul redus de 35 lei');
  await expect(page.locator('follow-up')).toContainText('Beneficiază de preț redus - 35 lei');
});

test.describe('On a phone', () => {
  test.use({ viewport: screens.phone });

  // Runs inside the browser and can't use anything defined outside it. It looks at two points on
  // the middle line, 2 pixels inside the top and bottom edges. A point outside the window hits
  // nothing, and a point under a fixed bar hits the bar, so both count as out of sight.
  const isInSight = (element: Element): boolean => {
    const { top, bottom, left, width } = element.getBoundingClientRect();
    const isOnTop = (y: number) => {
      const hit = document.elementFromPoint(left + width / 2, y);
      return !!hit && (element.contains(hit) || hit.contains(element));
    };
    return isOnTop(top + 2) && isOnTop(bottom - 2);
  };
  // Polls because scrolling and layout may still be settling when the element appears.
  const expectInSight = (target: Locator) => expect.poll(() => target.evaluate(isInSight)).toBe(true);

  for (const kind of Object.keys(kinds) as (keyof typeof kinds)[]) {
    test(`the summary of a ${kind} shows price and errors without scrolling`, async ({ page, platform }) => {
      changePatient(platform, { credits: 10 });
      // Each order fails with this, which brings the error into the summary next to the price.
      await refuseCalls(page, 'createQuestion');
      await kinds[kind](page, platform);
      // The request for a consultation offers no credits, so the checks that concern them are left
      // out.
      const takesCredits = kind !== 'consultation request';
      const text = (words: string | RegExp) => openDialog(page).getByText(words);
      await expectInSight(openDialog(page).getByRole('button', { name: 'Plătește' }));
      await expectInSight(text('Preț total'));
      await expectInSight(text('••••'));
      if (takesCredits) await expectInSight(text('Credite disponibile: 10.00 lei'));

      // An unknown code leaves the total alone, so the next click goes on to the order and its
      // error.
      await applyCode(page, 'NUEXISTA');
      await expectInSight(text('Codul introdus nu este valid!'));
      await clickInDialog(page, 'Plătește');
      await expectInSight(text('a apărut o eroare'));
      if (takesCredits) {
        await openDialog(page).evaluate((box) => box.scrollTo(0, 0));
        // A normal click would first scroll the button into view. Sending the event directly keeps
        // the dialog at its top, where the new total must be visible by itself.
        await button(openDialog(page), 'Aplică creditele').dispatchEvent('click');
        await expect(text('Credite disponibile')).toHaveCount(0);
        const notes = text('(a fost aplicată o reducere de 10lei)');
        // The note about the 10 lei appears once in the other kinds and not at all in a second
        // opinion.
        await expect(notes).toHaveCount(kind === 'second opinion' ? 0 : 1);
        await expect(page.locator('.toasts .message')).toBeVisible();
        await expectInSight(openDialog(page).locator('price-breakdown .total'));
        await expectInSight(openDialog(page).getByRole('button', { name: 'Plătește' }));
      }
    });
  }

  test('an unpaid question’s price and error stay visible when scrolling', async ({ page, platform }) => {
    const id = answered(platform);
    platform.data.questions.update(id, {
      answers: [],
      description: 'Are 39 de grade. '.repeat(200),
      transactions: [{ errorCode: MobilpayErrorCode.TRANSACTION_DECLINED }],
    });
    await page.goto(`/conversations/${id}`);
    // The factors stand for the top and the very bottom of the page, which the long description
    // makes much taller than the screen.
    for (const edge of [0, 1]) {
      await page.evaluate((part) => scrollTo(0, part * document.body.scrollHeight), edge);
      await expectInSight(page.getByText('Eroare la plată: Tranzacția a fost respinsă'));
      await expectInSight(page.getByText('De plătit: 60 lei'));
      await expectInSight(page.getByRole('button', { name: 'Plătește cu cardul' }));
    }
  });

  test('in low windows, a conversation opens at the patient’s next step', async ({ page, platform }) => {
    const id = answered(platform);
    const [answer] = platform.data.questions.get(id)!.answers!;
    await page.setViewportSize({ width: 683, height: 325 });
    // The answer asks for details, so reading it is the patient's next step, and the page must
    // open there and not at the top.
    platform.data.questions.update(id, { answers: [{ ...answer!, freeClarificationRequired: true }] });
    await page.goto(`/conversations/${id}`);
    await expectInSight(page.getByText('Ceai.'));

    await page.setViewportSize({ width: 640, height: 360 });
    const transactions = [{ errorCode: MobilpayErrorCode.TRANSACTION_DECLINED }];
    platform.data.questions.update(id, { answers: [], transactions });
    await page.goto(`/conversations/${id}`);
    await expectInSight(page.getByRole('button', { name: 'Plătește cu cardul' }));

    await page.setViewportSize({ width: 640, height: 280 });
    // A second paid question now names this one as its source, which makes the link to it more
    // important than the button for paying.
    const type = { name: 'Simplă', price: 60, duplicateQuestionId: id };
    platform.data.questions.update(answered(platform), { type });
    await page.goto(`/conversations/${id}`);
    await expectInSight(page.getByRole('link', { name: 'Întrebarea ta a fost deja trimisă.' }));

    // The meeting began an hour ago and ends now, so its time can't be paid any more and editing
    // comes next.
    const [date, startingTime] = [new Date(), new Date(Date.now() - HOUR)];
    const videoMeetingDetails = { date, interval: { startingTime, endingTime: date } };
    platform.data.questions.update(id, { isVideoMeeting: true, videoMeetingDetails });
    await page.goto(`/conversations/${id}`);
    await expectInSight(page.getByRole('button', { name: 'Editează' }));
  });

  test('in a low window, continuing without a chosen hour scrolls to the free hours', async ({ page }) => {
    await page.setViewportSize({ width: 640, height: 360 });
    await openWizard(page, doctorId('Psihologie'), 'Consultație video');
    const hour = page.locator('video-meeting-calendar .times').getByRole('button').first();
    await expect(hour).toBeVisible();
    // Continues without a choice. The error alone wouldn't help in a window of 360 pixels, so the
    // hours have to be scrolled into view.
    await clickInDialog(page, 'Continuă');
    await expect(page.getByText('Niciun interval ales!')).toBeVisible();
    await expectInSight(hour);
  });

  test('an unpaid question to an offline doctor can be sent to another one', async ({ page, platform }) => {
    const id = answered(platform);
    const { TRANSACTION_DECLINED, PENDING } = MobilpayErrorCode;
    // Stores the given result and loads the page afresh. The long description keeps the buttons
    // from being in sight by chance.
    const open = async (errorCode: number, query = '') => {
      const transactions = [{ errorCode }];
      const description = 'Are 39 de grade. '.repeat(100);
      platform.data.questions.update(id, { answers: [], description, transactions });
      await page.goto(`/conversations/${id}${query}`);
    };
    await open(PENDING, '?orderId=first');
    await expectInSight(page.getByText('Așteptăm rezultatul plății'));

    changeDoctor(platform, { status: 'red' }, doctor);
    await expect(page.getByText('Așteptăm rezultatul plății')).toBeVisible();
    // While the result is pending, no button whose name ends in “doctor” may be offered, since the
    // first payment could still succeed. After the refusal the search for another doctor opens.
    await expect(page.getByRole('button', { name: /doctor$/ })).toHaveCount(0);
    await open(TRANSACTION_DECLINED);
    await expectInSight(page.getByText('Eroare la plată:'));
    await expect(page.getByRole('button', { name: 'Plătește cu cardul' })).toBeDisabled();
    await page.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill('pădureanu');
    await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
    await expect(page.getByRole('button', { name: 'Întreabă încă un doctor' })).toBeEnabled();
  });

  test('a focused field isn’t covered by the dialog’s title or buttons', async ({ page, platform }) => {
    await kinds['second opinion'](page, platform);
    await expectInSight(openDialog(page).getByRole('button', { name: 'Plătește' }));
    const field = openDialog(page).getByLabel('Explică problema pe scurt');
    // The two heights lie near the upper and lower edge, where the dialog's title and buttons are.
    for (const y of [20, 780]) {
      // Scrolls by the difference between where the field is and where it should be: at 500 with a
      // target of 20, the dialog moves by 480. The blur makes the focus a new one, as focusing a
      // focused field does nothing.
      await field.evaluate((element, place) => {
        element.blur();
        element.closest('dialog')!.scrollTop += element.getBoundingClientRect().top - place;
        element.focus();
      }, y);
      await expectInSight(field);
    }
    const scrollTop = () => openDialog(page).evaluate((dialog) => dialog.scrollTop);
    await openDialog(page).evaluate((dialog) => dialog.scrollTo(0, 0));
    await openDialog(page).getByLabel('Ai un cod promoțional?').pressSequentially(CODE);
    // Typing into a field that is already visible must leave the dialog where it is.
    expect(await scrollTop()).toBe(0);
  });
});

test('a follow-up question that can’t be sent stays visible while the doctor is offline, and returns to the form afterwards', async ({
  page,
  platform,
}) => {
  await kinds['follow-up'](page, platform);
  // The doctor goes offline behind the open dialog, so the order is refused with the text still in
  // it. Closing the dialog mustn't lose that text.
  changeDoctor(platform, { status: 'red' }, doctor);
  await clickInDialog(page, 'Plătește');
  await expect(openDialog(page).getByText('textul te așteaptă aici')).toBeVisible();
  await page.keyboard.press('Escape');
  const unsent = page.locator('unsent-text');
  await expect(unsent).toContainText('Și acum?');
  // After the reload the text can only come from storage.
  await page.reload();
  await expect(unsent).toContainText('Și acum?');
  changeDoctor(platform, { status: 'green' }, doctor);
  // With the doctor back, the text moves from the page into the form and isn't shown in both
  // places.
  await expect(unsent).toHaveCount(0);
  await page.getByRole('button', { name: 'Scrie întrebare suplimentară' }).click();
  await expect(openDialog(page).getByLabel('Explică problema în detaliu')).toHaveValue('Și acum?');
});

test('a draft of a follow-up question isn’t lost if the patient sends a different one from another device', async ({
  page,
  platform,
}) => {
  await kinds['follow-up'](page, platform);
  const parent = platform.data.questions.findOne(({ title }) => title === TITLE)!;
  // Copies the answers as well, so the other follow-up counts as answered and its page offers the
  // next question. The link in the parent must be set too, as it tells the open dialog that the
  // conversation has gone on.
  const next = { ...parent, _id: newId(), index: 1, parentId: parent._id };
  platform.data.questions.insert(next);
  platform.data.questions.update(parent._id, { childId: next._id });
  await clickInDialog(page, 'Plătește');
  await expect(page.getByText('După răspuns, textul te așteaptă')).toBeVisible();
  // The draft was written at the first question but has to turn up here, where the conversation
  // now ends.
  await page.goto(`/conversations/${next._id}`);
  await page.getByRole('button', { name: 'Scrie întrebare suplimentară' }).click();
  await expect(openDialog(page).getByLabel('Explică problema în detaliu')).toHaveValue('Și acum?');
});
