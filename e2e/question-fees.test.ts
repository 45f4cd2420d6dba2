/*
 * Plays whole stories of paid questions, from the order to the answer or refund, and checks what
 * the patient pays and what the doctor earns. The stage fixture gives the patient, the
 * administrator and each new doctor their own page on one shared platform. Each entry of lives
 * drives these pages through its story and returns the question with the doctor whose fee counts.
 * The loop at the end then applies the same checks to all stories: invoice, control panel, the
 * doctor's view, the amount owed and the sums in the patient's e-mails.
 */
import type { Page } from '@playwright/test';
import type { DoctorProfile } from '../model/records/doctor-profile';
import type { User } from '../model/records/user';
import { settings } from '../model/tables/limits';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { DefaultPriceSettings } from '../model/tables/prices';
import { doctorId } from '../platform/demo/demo-values';
import type { OutboxMessage } from '../platform/notifications/outbox';
import type { LocalPlatform } from '../platform/platform';
import { runDueEvents } from '../platform/scheduled-events/events';
import { button, describePatient, openDialog, expect, test as base, userOf } from './fixtures';

const TITLE = 'Palpitații după efort';
const ANSWER =
  'Bună ziua! Bătăile pe care le simțiți sunt extrasistole. La o inimă sănătoasă sunt nevinovate. Reduceți cafeaua, dormiți mai mult și refaceți EKG-ul peste o lună.';
/**
 * A doctor with this tariff charges 90 lei and earns 40.25, unlike the default, which the stories
 * below expect to be 60 and 22 lei. The cents show where amounts are rounded.
 */
const ownTariff = { ...DefaultPriceSettings, basePrice: 90, baseFee: 40.25 };

/**
 * A stored user together with the browser page on which that user is signed in.
 */
interface Doctor extends User {
  page: Page;
}
interface Stage {
  platform: LocalPlatform;
  patient: Page;
  admin: Page;
  newDoctor(lastName: string, profile?: Partial<DoctorProfile>): Promise<Doctor>;
}

const test = base.extend<{ stage: Stage }>({
  stage: async ({ browser, page: patient, platform, signIn }, use) => {
    // A page from browser.newPage has a browser context of its own, so several users can be signed
    // in side by side without sharing a session.
    const screensOf = async (who: User) => {
      const page = await browser.newPage({ baseURL: platform.rootUrl });
      await signIn(who, page);
      return page;
    };
    await signIn(userOf(platform, 'patient'), patient);
    // The profile of a demo cardiologist serves as the template for new doctors.
    const { doctorProfile } = platform.data.users.get(doctorId('Cardiologie', 2))!;
    await use({
      platform,
      patient,
      admin: await screensOf(userOf(platform, 'admin')),
      async newDoctor(lastName, profile) {
        // The given profile is spread last and so overrides the template. The fee transfers are
        // emptied so that the template's payments don't count towards what the new doctor is owed.
        const doctor = platform.data.users.insert({
          roles: ['doctor'],
          emails: [{ address: `${lastName}@example.org` }],
          marketingCommunicationOptions: ['account', 'dynamic'],
          doctorProfile: { ...doctorProfile!, feeTransfers: [], lastName, ...profile },
        });
        return { ...doctor, page: await screensOf(doctor) };
      },
    });
  },
});

/** Sends questions for the first available cardiologist to these doctors. */
function onCall({ data }: LocalPlatform, ...doctors: User[]): void {
  const { _id } = data.settings.findOne(({ name }) => name === settings.DYNAMIC_DOCTORS_GROUPS)!;
  // All the doctors form a single group, and the pointer 0 makes it the current one, so they are
  // offered a question at the same time.
  const groups = [doctors.map((doctor) => doctor._id)];
  data.settings.update(_id, { categories: { Cardiologie: { groups, currentGroupPointer: 0 } } });
}

/** Advances the platform's clock by just over an hour, and runs the events that are due. */
function passAnHour({ backend }: LocalPlatform): void {
  // 3,700,000 ms are 61 minutes and 40 seconds. The clock keeps running from there, because the
  // offset is added anew on each call. Only the backend's clock moves, not the one in the browser
  // pages.
  backend.now = () => new Date(Date.now() + 3_700_000);
  runDueEvents(backend);
}

/**
 * Expects the patient's page to be at the payment step, and returns the id of the question paid
 * for.
 */
async function pay(patient: Page, lei: number): Promise<string> {
  await button(patient, 'Plătește').click();
  // The word boundary keeps an expected 60 from matching within 160.
  await expect(patient.getByText(new RegExp(`\\b${lei} lei pentru „${TITLE}”`))).toBeVisible();
  await button(patient, 'Aprobă plata').click();
  await expect(patient.getByText('Plata efectuată cu succes!')).toBeVisible();
  // Splitting a path such as /conversations/abc gives '', 'conversations' and 'abc', so the id is
  // at index 2.
  return new URL(patient.url()).pathname.split('/')[2]!;
}
/**
 * The parameter whom is either a doctor's id or toFirstAvailable. The payment step then checks
 * that the price is the expected number of lei.
 */
async function ask(patient: Page, whom: string, lei: number): Promise<string> {
  await patient.goto(`/doctors/${whom}`);
  await button(patient, 'Scrie întrebare').click();
  await describePatient(patient, TITLE);
  await openDialog(patient).getByLabel('Explică problema în detaliu').fill('De două luni.');
  await button(patient, 'Continuă').click();
  return pay(patient, lei);
}
const toFirstAvailable = 'dynamic?specialty=Cardiologie';

async function accept({ page }: Doctor, question: string, fee: number): Promise<void> {
  await page.goto(`/conversations/${question}`);
  await expect(page.locator('question-card')).toContainText(`Onorariu ${fee} lei`);
  await button(page, 'Acceptă').click();
  // Waiting for the button to go ensures that the acceptance has taken effect before the story
  // continues, perhaps on another user's page.
  await expect(button(page, 'Acceptă')).toHaveCount(0);
}
async function answer({ page }: Doctor): Promise<void> {
  const final = button(page, /Răspuns final/);
  const field = page.getByRole('textbox', { name: /^(Răspuns|Scrisoare medicală)/ });
  // Some questions offer a choice of replies first, while others show the text field at once.
  // isVisible doesn't wait, so the line before it must wait for whichever of the two appears.
  await expect(final.or(field)).toBeVisible();
  if (await final.isVisible()) await final.click();
  await field.fill(ANSWER);
  await button(page, /^Trimite (răspuns|scrisoare medicală)$/).click();
  await button(page, 'Da, trimite').click();
  await expect(page.locator('answer-card')).toContainText(ANSWER);
}

/**
 * All filters are set to 'all', so the question is found whether or not it has been assigned or
 * answered.
 */
const openInPanel = (admin: Page, question: string) =>
  admin.goto(`/control-panel/questions?assigned=all&answered=all&type=all&search=${question}&page=1`);
/**
 * The dialog for assigning doctors must already be open. The button for removing the doctor
 * appears once the assignment is made, so waiting for it lets callers rely on the result.
 */
async function assign(admin: Page, { doctorProfile }: Doctor): Promise<void> {
  const { lastName } = doctorProfile!;
  await openDialog(admin).getByRole('combobox', { name: 'Alege un doctor' }).fill(lastName!);
  await admin.getByRole('option', { name: new RegExp(lastName!) }).click();
  await expect(button(admin, new RegExp(`^Dezasignează pe .*${lastName}`))).toBeVisible();
}

/**
 * Any page will do, as only its request context is used. Messages keep the order of the outbox, on
 * which callers depend when they look only at the first one.
 */
async function mailsTo({ request }: Page, { emails }: User): Promise<string[]> {
  const messages = (await (await request.get('/outbox')).json()) as OutboxMessage[];
  return messages
    .filter(({ channel, to }) => channel === 'email' && to === emails![0]!.address)
    .map(({ text }) => text);
}
/**
 * Matches the previews of conversations in the doctor's list, which must be open on the doctor's
 * page.
 */
const waiting = ({ page }: Doctor) => page.locator('[conversation-preview]');
async function expectOwed({ page }: Doctor, lei: number): Promise<void> {
  await page.goto('/profile/doctor-fees');
  await expect(page.locator('.fees p')).toHaveText(`${lei} lei`);
}

/** Amounts in lei. */
interface Sums {
  /**
   * What the patient pays. After a refund, a second invoice shows the same amount with a minus
   * sign.
   */
  price: number;
  /**
   * The doctor's share, which may include cents and is 0 once the question has been refunded.
   */
  fee: number;
  /** The amount that the platform owes the doctor, in whole lei. */
  owed: number;
  isRefunded?: boolean;
}
interface Life extends Sums {
  /**
   * Plays the story and returns what the common checks need. If several doctors take part, it
   * returns the one who is to be paid.
   */
  live(stage: Stage): Promise<{ question: string; doctor: Doctor }>;
}

/**
 * The keys serve as the names of the tests.
 */
const lives: Record<string, Life> = {
  'a doctor who asks for details before answering gets one fee': {
    ...{ price: 90, fee: 40.25, owed: 40 },
    async live({ patient, newDoctor }) {
      const doctor = await newDoctor('Lazăr', { priceSettings: ownTariff });
      const question = await ask(patient, doctor._id, 90);
      await accept(doctor, question, 40.25);
      await button(doctor.page, /Cere clarificări/).click();
      await doctor.page.getByRole('textbox', { name: 'Clarificări' }).fill('Ce arată ceasul?');
      await button(doctor.page, 'Nu').click();
      await button(doctor.page, 'Cere clarificări').click();

      // The patient's page is still at the conversation where the payment ended, and is not
      // reloaded. The button must appear there by itself once the doctor has asked.
      await button(patient, 'Trimite clarificări (gratuit)').click();
      await openDialog(patient).getByRole('textbox', { name: 'Clarificări' }).fill('Un puls de 160.');
      await button(patient, 'Trimite gratuit').click();
      await expect(patient.getByText('Clarificarea a fost transmisă!')).toBeVisible();
      await doctor.page.goto(`/conversations/${question}`);
      await answer(doctor);
      return { question, doctor };
    },
  },
  'a question sent to several doctors shows each doctor their own fee': {
    ...{ price: 60, fee: 40.25, owed: 40 },
    async live({ platform, patient, admin, newDoctor }) {
      const doctor = await newDoctor('Lazăr', { priceSettings: ownTariff });
      const colleague = await newDoctor('Manea');
      onCall(platform, doctor, colleague);
      // The price is 60 lei although the first doctor's own tariff is 90, because the question
      // isn't addressed to a particular doctor. The fee still follows each doctor's tariff: 22 lei
      // for the colleague, and 40.25 for the one who accepts.
      const question = await ask(patient, toFirstAvailable, 60);
      await colleague.page.goto('/conversations');
      await expect(waiting(colleague)).toContainText('Onorariu 22.00 lei');
      await accept(doctor, question, 40.25);
      await openInPanel(admin, question);
      await button(admin, 'Asignează doctori').click();
      await expect(openDialog(admin).getByRole('textbox', { name: /^Onorariu/ })).toHaveValue('40.25');
      await answer(doctor);
      // Once one doctor has answered, the question must vanish from the colleague's list, which
      // has stayed open since before the acceptance.
      await expect(waiting(colleague)).toHaveCount(0);
      return { question, doctor };
    },
  },
  'a doctor who gives a second opinion is paid extra for interpreting medical tests': {
    ...{ price: 110, fee: 42, owed: 42 },
    async live({ platform, patient, newDoctor }) {
      const doctor = await newDoctor('Lazăr');
      const { name, interpretation } = platform.data.medicalTests.findOne(
        (test) => test.name?.ro === 'Analize de sânge',
      )!;
      const [{ name: interpretationType, price }] = interpretation!;
      // The first question is inserted as already paid and answered by another cardiologist, so
      // the story can start with the second opinion. The interpretation of the blood test raises
      // the fee to 42 lei from the 22 of a plain question.
      const { _id } = platform.data.questions.insert({
        owner: userOf(platform, 'patient')._id,
        title: TITLE,
        description: 'De două luni.',
        patientDetails: { age: 44, gender: 'female', city: 'Iași' },
        type: { name: 'Simplă', price: 110 },
        medicalTests: [{ medicalTestType: name, interpretationType, price: price!.ro }],
        transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
        answers: [{ doctorId: doctorId('Cardiologie', 2), answer: ANSWER, createdAt: new Date() }],
        createdAt: new Date(),
        updatedAt: new Date(),
      });
      await patient.goto(`/conversations/${_id}`);
      await patient.getByRole('combobox', { name: 'Caută doctor / specialitate' }).fill('lazăr');
      await patient.getByRole('option', { name: /Lazăr/ }).click();
      await button(patient, 'Întreabă încă un doctor').click();
      const question = await pay(patient, 110);
      // The second opinion is followed under the id that pay has returned, not under that of the
      // inserted question.
      await accept(doctor, question, 42);
      await answer(doctor);
      return { question, doctor };
    },
  },
  'a refund before the answer cancels the doctor’s fee': {
    ...{ price: 60, fee: 0, owed: 0, isRefunded: true },
    async live({ patient, admin, newDoctor }) {
      const doctor = await newDoctor('Lazăr');
      const question = await ask(patient, doctor._id, 60);
      await doctor.page.goto('/conversations');
      await expect(waiting(doctor)).toContainText('Onorariu 22.00 lei');
      await openInPanel(admin, question);
      await button(admin, 'Marchează întrebarea ca fiind rambursată').click();
      await button(admin, 'Restituie').click();
      // The doctor's list is not reloaded, so it must drop the refunded question by itself.
      await expect(waiting(doctor)).toHaveCount(0);
      expect((await mailsTo(admin, doctor))[0]).toContain('nu mai așteaptă un răspuns');
      await expect(button(patient, 'Returnare')).toBeVisible();
      return { question, doctor };
    },
  },
  'only the doctor who answers a reassigned question gets a fee': {
    ...{ price: 60, fee: 22, owed: 22 },
    async live({ patient, admin, newDoctor }) {
      const [former, doctor] = [await newDoctor('Lazăr'), await newDoctor('Manea')];
      const question = await ask(patient, former._id, 60);
      await accept(former, question, 22);
      await openInPanel(admin, question);
      await button(admin, 'Asignează doctori').click();
      await button(admin, /^Dezasignează pe .*Lazăr/).click();
      // The former doctor must be gone before the new one is assigned, so that the question is
      // never with both.
      await expect(button(admin, /^Dezasignează/)).toHaveCount(0);
      await assign(admin, doctor);
      expect((await mailsTo(admin, former))[0]).toContain('nu mai așteaptă un răspuns de la tine');
      expect((await mailsTo(admin, doctor))[0]).toContain('Ai primit o întrebare nouă');
      await accept(doctor, question, 22);
      await answer(doctor);
      // Accepting alone earns nothing: the former doctor is owed 0 lei although the fee was shown
      // at acceptance.
      await expectOwed(former, 0);
      return { question, doctor };
    },
  },
  'an administrator can assign a question that no doctor has accepted within an hour': {
    ...{ price: 60, fee: 22, owed: 22 },
    async live({ platform, patient, admin, newDoctor }) {
      const [silent, doctor] = [await newDoctor('Lazăr'), await newDoctor('Manea')];
      onCall(platform, silent);
      const question = await ask(patient, toFirstAvailable, 60);
      const task = admin.getByRole('row').filter({ hasText: TITLE });
      await admin.goto('/control-panel/tasks?type=unassignedQuestions');
      // A visible first row proves that the table has been drawn. Otherwise the missing task could
      // merely mean that nothing has loaded yet.
      await expect(admin.getByRole('row').first()).toBeVisible();
      await expect(task).toHaveCount(0);

      passAnHour(platform);
      await admin.reload();
      await task.getByRole('link', { name: 'Vezi detalii' }).click();
      await button(admin, 'Asignează doctori').click();
      await assign(admin, doctor);
      await accept(doctor, question, 22);
      await answer(doctor);
      await silent.page.goto('/conversations');
      // The doctor who let the hour pass is no longer offered the question.
      await expect(silent.page.getByRole('heading', { name: 'Se așteaptă întrebări ...' })).toBeVisible();
      return { question, doctor };
    },
  },
  'after an administrator moves a video consultation, the patient and the doctor see its new time': {
    ...{ price: 200, fee: 100, owed: 100 },
    async live({ platform, patient, admin, newDoctor }) {
      const [former, doctor] = [
        await newDoctor('Lazăr', { videoMeeting: true }),
        await newDoctor('Manea', { videoMeeting: true }),
      ];
      const { schedule } = platform.data.videoMeetingsSchedules.findOne(() => true)!;
      // Both doctors get a copy of an existing schedule under their own ids, so that their
      // calendars have hours to offer.
      for (const { _id } of [former, doctor]) platform.data.videoMeetingsSchedules.insert({ _id, schedule });
      await patient.goto(`/doctors/${former._id}`);
      await button(patient, 'Consultație video').click();
      await patient.locator('video-meeting-calendar .times').getByRole('button').first().click();
      await button(patient, 'Continuă').click();
      await describePatient(patient, TITLE);
      await button(patient, 'Continuă').click();
      const question = await pay(patient, 200);

      await openInPanel(admin, question);
      await button(admin, 'Asignează doctori').click();
      await assign(admin, doctor);
      const line = admin.locator('assigned-doctor').filter({ hasText: 'Manea' });
      await line.getByText('Program Doctor').click();
      // The patient booked the first hour on offer, and the administrator now picks the third one
      // in the new doctor's calendar.
      const hour = line.locator('.times').getByRole('button').nth(2);
      // The text is read before the click and serves as the expected time on both question cards
      // and in the e-mails.
      const time = (await hour.textContent())!.trim();
      await hour.click();
      await button(admin, 'Salveaza noul interval orar').click();
      // The patient's page has been open since the payment and must show the new time without a
      // reload.
      await expect(patient.locator('question-card')).toContainText(time);
      await accept(doctor, question, 100);
      await expect(doctor.page.locator('question-card')).toContainText(time);
      for (const reader of [userOf(platform, 'patient'), doctor])
        expect((await mailsTo(admin, reader))[0]).toContain(time);
      expect((await mailsTo(admin, former))[0]).toContain('nu mai are loc');
      await answer(doctor);
      // An answer earns no fee before the meeting has ended.
      await expectOwed(doctor, 0);
      const ago = (minutes: number) => new Date(Date.now() - minutes * 60_000);
      // Moves the meeting into the past, as a half-hour that ended a minute ago. The fee is then
      // due, and the final check expects 100 lei instead of 0.
      platform.data.questions.update(question, ({ videoMeetingDetails }) => ({
        videoMeetingDetails: {
          ...videoMeetingDetails!,
          interval: { startingTime: ago(31), endingTime: ago(1) },
        },
      }));
      await expectOwed(former, 0);
      return { question, doctor };
    },
  },
};

// Whatever a story does, it must end with a question that satisfies the checks below.
for (const [name, { price, fee, owed, isRefunded, live }] of Object.entries(lives)) {
  test(name, async ({ platform, stage }) => {
    const { patient, admin } = stage;
    const { question, doctor } = await live(stage);

    await patient.goto(`/conversations/${question}`);
    await button(patient, isRefunded ? 'Returnare' : 'Factură').click();
    // A refund adds a second invoice: a price of 60 gives the totals '60 RON' and '-60 RON'. Since
    // the texts are compared as a list, a surplus or missing invoice fails too.
    const totals = isRefunded ? [price, -price] : [price];
    await expect(openDialog(patient).locator('.total dd')).toHaveText(totals.map((lei) => `${lei} RON`));

    await openInPanel(admin, question);
    // The control panel writes amounts with two decimals, such as 60.00 and 40.25.
    for (const label of [`Preț întrebare: ${price.toFixed(2)} lei`, `Onorariu doctor: ${fee.toFixed(2)} lei`])
      await expect(admin.getByRole('img', { name: label })).toBeVisible();

    await doctor.page.goto(`/conversations/${question}`);
    await expect(doctor.page.getByText(`Onorariu ${fee} lei`)).toBeVisible();
    // The amount owed is in whole lei, so a fee of 40.25 appears here as 40.
    await expectOwed(doctor, owed);

    const mails = await mailsTo(admin, userOf(platform, 'patient'));
    // Collects every amount in lei from the patient's e-mails. Only a refund may name one, exactly
    // once, and in the other stories the list must be empty.
    const sums = mails.flatMap((text) => text.match(/[\d.]+ lei/g) ?? []);
    expect(sums).toEqual(isRefunded ? [`${price} lei`] : []);
  });
}
