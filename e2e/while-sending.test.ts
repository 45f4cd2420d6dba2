/*
 * Checks that a form can't be changed or cancelled while its request is under way, and what the
 * user reads when a request is refused. Each entry in the table of forms names a role, a platform
 * method and the steps that send it; one loop turns the entries into tests, which hold the
 * method's calls, sign in, send and examine the returned controls. Two more tests replace a method
 * with one that throws, to follow a refusal after the patient has left the page and inside an open
 * calendar.
 */
import type { Locator, Page } from '@playwright/test';
import { readClock, HOME_ZONE } from '../model/rules/time-zones';
import { PlatformError } from '../model/ddp/messages';
import { ContractType } from '../model/tables/contracts';
import { DAY, HOUR } from '../model/tables/durations';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { demoId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import {
  button,
  changeDoctor,
  clickInDialog,
  delayCalls,
  expect,
  moveCaretToEnd,
  openDialog,
  test,
  userOf,
} from './fixtures';

/** Adds a phone call for which the doctor has proposed two times, and opens the conversation. */
async function openProposal(page: Page, platform: LocalPlatform): Promise<void> {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // The date is two days ahead in the home time zone, and the later spread overrides the clock's
  // hour and minute, which gives 16:00 and 17:00 on the same day.
  const time = (hour: string) => ({
    ...readClock(new Date(Date.now() + 2 * DAY), HOME_ZONE),
    ...{ hour, minute: '00' },
  });
  const { _id } = platform.data.questions.insert({
    owner: userOf(platform, 'patient')._id,
    chosenDoctor: doctorId,
    acceptedBy: doctorId,
    title: 'Palpitații seara',
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
    remoteConsultation: { voiceOrVideo: 'voice', maxDuration: 20 },
    answers: [{ doctorId, remoteConsultation: { consultationDates: [time('16'), time('17')] } }],
  });
  await page.goto(`/conversations/${_id}`);
}

/** Opens the calendar for an unpaid video meeting whose time has passed, and returns its free times. */
async function openCalendar(page: Page, platform: LocalPlatform): Promise<Locator> {
  // Opened at 12:00, the meeting ran from 11:00 to 11:30, so it is wholly in the past.
  const startingTime = new Date(Date.now() - HOUR);
  const interval = { startingTime, endingTime: new Date(startingTime.getTime() + HOUR / 2) };
  const { _id } = platform.data.questions.insert({
    owner: userOf(platform, 'patient')._id,
    chosenDoctor: userOf(platform, 'doctor')._id,
    title: 'Palpitații seara',
    isVideoMeeting: true,
    transactions: [{ errorCode: MobilpayErrorCode.INSUFFICIENT_FUNDS }],
    updatedAt: new Date(),
    videoMeetingDetails: { date: startingTime, interval },
  });
  await page.goto(`/conversations/${_id}`);
  await button(page, 'Editează').click();
  await page.locator('slot-field').getByRole('button').first().click();
  return openDialog(page).locator('.times').getByRole('button');
}

/**
 * Takes the first proposed time, so the page must already show a proposal, as after openProposal.
 * The request leaves with the press in the dialog.
 */
async function confirmTime(page: Page): Promise<void> {
  await page.locator('video-scheduler').getByRole('button').first().click();
  await button(page, 'Confirmă consultația').click();
  await clickInDialog(page, 'Confirmă');
}

/**
 * A form under test. The method must be the one that send calls, because the test holds that
 * method alone; under another name the request could finish before the controls are examined.
 */
interface Form {
  role: 'patient' | 'doctor';
  method: string;
  /** Sends the request, and returns the controls that would change or cancel it. */
  send(page: Page, platform: LocalPlatform): Promise<Locator[]>;
}
const forms: Record<string, Form> = {
  'an addition to an answer': {
    role: 'doctor',
    method: 'editAnswer',
    async send(page) {
      await page.goto(`/conversations/${demoId('extrasistole')}`);
      await button(page, 'Modifică răspuns').click();
      const text = page.locator('answer-edit textarea');
      // Typing starts at the caret, so it goes to the end first and the existing answer is added
      // to, not altered.
      await moveCaretToEnd(text);
      await text.pressSequentially(' 10 mg');
      await button(page, 'Salvează').click();
      await clickInDialog(page, 'Da, notifică');
      return [button(page, 'Anulează')];
    },
  },
  'an answer': {
    role: 'doctor',
    method: 'answerQuestion',
    async send(page) {
      await page.goto(`/conversations/${demoId('tensiune')}`);
      await button(page, /Răspuns final/).click();
      await page.getByRole('textbox').first().fill('Beți apă. '.repeat(60));
      await button(page, 'Trimite răspuns').click();
      await clickInDialog(page, 'Da, trimite');
      return [page.locator('#askForClarificationsButton')];
    },
  },
  'the acceptance of a question': {
    role: 'doctor',
    method: 'acceptQuestion',
    async send(page) {
      await page.goto(`/conversations/${demoId('palpitații')}`);
      await button(page, 'Acceptă').click();
      return [button(page, 'Refuză')];
    },
  },
  'a proposal of other times': {
    role: 'doctor',
    method: 'sendConsultationDatesToPatient',
    async send(page, platform) {
      await openProposal(page, platform);
      await button(page, 'Propune alte ore').click();
      await button(page, 'Propune intervalele de timp pacientului').click();
      await clickInDialog(page, 'Propune intervale');
      return [button(page, 'Renunță'), page.getByLabel('oră').first()];
    },
  },
  'the choice of a proposed time': {
    role: 'patient',
    method: 'sendFinalConsultationDate',
    async send(page, platform) {
      await openProposal(page, platform);
      await confirmTime(page);
      // The first of the two times was confirmed, so the last is the other choice, which must be
      // locked.
      return [page.locator('video-scheduler').getByRole('button').last()];
    },
  },
  'a new time for a video meeting': {
    role: 'patient',
    method: 'updateQuestionVideoMeetingQuestions',
    async send(page, platform) {
      const times = await openCalendar(page, platform);
      await times.first().click();
      await clickInDialog(page, 'Salvează');
      return [times.last()];
    },
  },
  'a new medical test': {
    role: 'doctor',
    method: 'addMedicalTest',
    async send(page) {
      await page.goto('/profile/edit-medical-tests');
      await button(page, 'Adaugă analiză').click();
      await page.getByLabel('Tipul investigației medicale').selectOption('RMN');
      await button(page, 'Selectează tot').first().click();
      await button(page, 'Selectează tot').last().click();
      await button(page, 'Salvează').click();
      return [button(page, 'Anulează')];
    },
  },
  'a withdrawal of fees': {
    role: 'doctor',
    method: 'cashOutDoctorFee',
    async send(page, platform) {
      const contract = { verified: true, contractType: ContractType.SRL };
      changeDoctor(platform, {
        feeTransfers: [],
        documents: { contract },
        activeContractDocument: 'contract',
      });
      await page.goto('/profile/doctor-fees');
      await page.locator('fee-withdrawal input').setInputFiles('platform/demo/files/analize.pdf');
      await button(page, 'Retrage onorariile').click();
      await button(page, 'Confirmați retragerea').click();
      return [button(page, 'analize.pdf'), button(page, 'Șterge')];
    },
  },
  'a doctor’s profile': {
    role: 'doctor',
    method: 'updateDoctorProfile',
    async send(page) {
      await page.goto('/profile/edit-doctor');
      await button(page, 'Editare Profil').click();
      await page.getByLabel('Ani de experiență').fill('21');
      await button(page, 'Vizualizare profil public').click();
      await clickInDialog(page, 'Salvează');
      // The form is opened again after saving, so its field and its save button can be examined
      // while the call is held.
      await button(page, 'Editare Profil').click();
      return [page.getByLabel('Ani de experiență'), button(page, 'Salvează')];
    },
  },
};

for (const [what, { role, method, send }] of Object.entries(forms)) {
  test(`${what} can’t be changed or cancelled while it is being sent`, async ({ page, platform, signIn }) => {
    // Set before anything is sent, and not released, so the call is still pending when the
    // controls are examined.
    delayCalls(platform, method);
    await signIn(role);
    const controls = await send(page, platform);
    // A control counts as locked if it is disabled itself or lies inside an inert element. The
    // count of 1 also fails if the locator finds no control at all.
    for (const control of controls)
      await expect(control.and(page.locator(':disabled, [inert] *'))).toHaveCount(1);
  });
}

test('a patient who has left the page reads that a consultation wasn’t confirmed', async ({
  page,
  platform,
  signIn,
}) => {
  // The refusal is put in place before delayCalls, so that the held call ends in this error once
  // released.
  platform.methods['sendFinalConsultationDate'] = () => {
    throw new PlatformError('Interval already booked');
  };
  const release = delayCalls(platform, 'sendFinalConsultationDate');
  await signIn('patient');
  await openProposal(page, platform);
  await confirmTime(page);
  await page.getByRole('link', { name: 'Conversații' }).first().click();
  // Waits for the departure before the release, so that the error arrives when the conversation is
  // no longer open.
  await expect(page).toHaveURL('/conversations');
  release();
  await expect(page.getByText('Consultația nu a fost confirmată.')).toBeVisible();
  await expect(page).toHaveURL('/conversations');
});

test('if the chosen time has just been taken, the calendar stays on its day', async ({
  page,
  platform,
  signIn,
}) => {
  platform.methods['updateQuestionVideoMeetingQuestions'] = () => {
    throw new PlatformError('Interval already booked');
  };
  await signIn('patient');
  const times = await openCalendar(page, platform);
  // The index counts from 0, so this is the third marked day. A calendar that fell back to its
  // first one after the refusal would be noticed.
  const thirdDay = page.locator('calendar-month button[part~=has-dot]').nth(2);
  await thirdDay.click();
  const day = openDialog(page).locator('.slots h2').first();
  // Word boundaries keep day 3 from matching 13 or 30 in the heading.
  await expect(day).toHaveText(new RegExp(`\\b${await thirdDay.textContent()}\\b`));
  const chosen = await day.textContent();
  // The locator is evaluated anew at each use, so it now finds the times of the third day.
  await times.first().click();
  await clickInDialog(page, 'Salvează');
  await expect(openDialog(page).getByText('Intervalul orar ales nu este disponibil')).toBeVisible();
  await expect(day).toHaveText(chosen!);
  // The refused time can't be sent again as it stands.
  await expect(button(openDialog(page), 'Salvează')).toBeDisabled();
});
