/*
 * Browser tests of clicks made while the page has no connection. The first group is a table: an
 * entry brings a page to the brink of one server call, then names a change to the records that
 * should rule the call out. A loop turns each entry into a test that swaps the server method for a
 * recorder, applies the change and clicks while offline, then expects a notice and no call. The
 * tests after the loop cover the opposite outcome: offline clicks that still reach the server
 * after the reconnect, in the order they were made. They leave the methods in place and read the
 * result from the platform's data.
 */
import type { Page } from '@playwright/test';
import type { MethodName } from '../model/contract/contract';
import type { DoctorDocument } from '../model/records/doctor-profile';
import type { Question } from '../model/records/question';
import type { UserRole } from '../model/records/user';
import { readClock } from '../model/rules/time-zones';
import { DAY } from '../model/tables/durations';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { cardiologist, demoId, doctorId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import { changeFeedback } from '../platform/questions/feedback';
import {
  button,
  changeDoctor,
  clickInDialog,
  prepareOffline,
  expect,
  openDialog,
  screens,
  test,
  userOf,
} from './fixtures';

const consultation = demoId('consultație la distanță');
const thanked = demoId('reflux, întrebare suplimentară');
const anotherDoctor = doctorId('Cardiologie', 2);
/**
 * Takes the Bucharest calendar date the given number of days ahead and overwrites its time, so
 * `inDays(3)` is 18:30 three days from now whatever the hour of the test run.
 */
const inDays = (days: number) => ({
  ...readClock(new Date(Date.now() + days * DAY), 'Europe/Bucharest'),
  hour: '18',
  minute: '30',
});
/**
 * Takes the platform in a second call, so the result can stand directly as a case's `change` or be
 * run at once during a test's setup.
 */
const changeQuestion =
  (name: string, change: Partial<Question>) =>
  ({ data }: LocalPlatform) =>
    void data.questions.update(demoId(name), change);
/**
 * Needs a consultation that already has an answer. It keeps the fields of the first answer but
 * replaces its `remoteConsultation` as a whole, so calling it without a final date also clears one
 * set earlier.
 */
const propose = ({ data }: LocalPlatform, finalConsultationDate?: ReturnType<typeof inDays>) =>
  data.questions.update(consultation, ({ answers }) => ({
    answers: [
      {
        ...answers![0]!,
        remoteConsultation: { consultationDates: [inDays(3), inDays(4)], finalConsultationDate },
      },
    ],
  }));
/**
 * Shared by the cases in which a question gets answered between opening the page and the click.
 */
const answers = [{ doctorId: cardiologist, answer: 'Luați ibuprofen.', createdAt: new Date() }];

/**
 * Supplies `role` and `open` for cases on the question list of the control panel, which spread it
 * and add their own `change`. `confirms` is read only when the returned function runs.
 */
const panelAction = (opens: string, confirms: string, name = 'tuse') => ({
  role: 'admin' as const,
  async open(page: Page) {
    // The three `all` filters keep the question listed whatever its state, and the search by id
    // narrows the list to it, so the button lookup has one row to deal with.
    await page.goto(`/control-panel/questions?assigned=all&answered=all&type=all&search=${demoId(name)}`);
    await button(page, opens).click();
    return () => clickInDialog(page, confirms);
  },
});

/**
 * Merges into the current contract, so successive calls add up: an `open` that sets `fileId` and a
 * `change` that sets `verified` leave both in place. A key passed as `undefined` still overwrites
 * the stored value.
 */
const changeDocument = (platform: LocalPlatform, change: DoctorDocument) => {
  const { documents } = userOf(platform, 'doctor').doctorProfile!;
  changeDoctor(platform, {
    documents: { ...documents, contractV3: { ...documents?.contractV3, ...change } },
  });
};
const settingsAction = (document: DoctorDocument, click: (page: Page) => Promise<void>) => ({
  role: 'admin' as const,
  async open(page: Page, platform: LocalPlatform) {
    // Written before the navigation, so the dialog loads with this state. `document` is spread
    // last and could override `required`.
    changeDocument(platform, { required: true, ...document });
    await page.goto(`/control-panel/users?role=doctor&activated=true&search=${cardiologist}`);
    await button(page, 'Doctor profile settings').click();
    await clickInDialog(page, 'Documente');
    return () => click(page);
  },
});
const contractOf = (page: Page) =>
  openDialog(page).locator('doctor-document').filter({ hasText: 'Contract de colaborare v3' }).first();
const ownContract = (page: Page) =>
  page.locator('own-document').filter({ hasText: 'Contract de colaborare v3' }).first();

/**
 * One row of the table. `open` runs while connected; `change` and the function `open` returns run
 * while disconnected, in that order.
 */
interface Case {
  role: UserRole;
  /** Opens the page, and returns the function that clicks the button. */
  open(page: Page, platform: LocalPlatform): Promise<() => Promise<unknown>>;
  /**
   * Must make the pending call invalid, or the test would find no notice.
   */
  change(platform: LocalPlatform): void;
}
/**
 * Each key is the server method that the final click would call. `satisfies` rejects keys that
 * aren't method names and types the callbacks' parameters, and `Partial` lets methods go without a
 * case.
 */
const cases = {
  editQuestion: {
    role: 'patient',
    async open(page) {
      await page.goto(`/conversations/${demoId('palpitații')}`);
      await button(page, 'Editează').click();
      await page.locator('question-edit').getByLabel('Descriere').fill('Sunt alergică la ibuprofen.');
      return () => button(page, 'Salvează').click();
    },
    change: changeQuestion('palpitații', { answers }),
  },
  answerQuestion: {
    role: 'doctor',
    async open(page) {
      await page.goto(`/conversations/${demoId('tensiune')}`);
      await button(page, /Răspuns final/).click();
      // Ten characters repeated 60 times give an answer of 600 characters.
      await page.getByRole('textbox').first().fill('Beți apă. '.repeat(60));
      await button(page, 'Trimite răspuns').click();
      return () => clickInDialog(page, 'Da, trimite');
    },
    change: changeQuestion('tensiune', { acceptedBy: anotherDoctor }),
  },
  sendConsultationDatesToPatient: {
    role: 'doctor',
    async open(page, platform) {
      propose(platform);
      await page.goto(`/conversations/${consultation}`);
      await button(page, 'Propune alte ore').click();
      await button(page, /Propune intervalele/).click();
      return () => clickInDialog(page, 'Propune intervale');
    },
    // Settles on the first of the two proposed dates, so the doctor's offer of other times comes
    // too late.
    change: (platform) => propose(platform, inDays(3)),
  },
  sendFinalConsultationDate: {
    role: 'patient',
    async open(page, platform) {
      propose(platform);
      await page.goto(`/conversations/${consultation}`);
      await page.locator('video-scheduler').getByRole('button').first().click();
      await button(page, 'Confirmă consultația').click();
      return () => clickInDialog(page, 'Confirmă');
    },
    // Replaces the proposals for days 3 and 4 with one for day 5, so the time the patient picked
    // is no longer on offer.
    change: ({ data }) =>
      data.questions.update(consultation, ({ answers }) => ({
        answers: [{ ...answers![0]!, remoteConsultation: { consultationDates: [inDays(5)] } }],
      })),
  },
  userFeedbackText: {
    role: 'patient',
    async open(page, platform) {
      // The thumbs-up has to be stored before the page loads, as the thank-you field is filled in
      // right after.
      changeFeedback(platform.backend, thanked, 0, { thumbsUpOrDown: 'up' });
      await page.goto(`/conversations/${thanked}`);
      await page.getByPlaceholder('Oferă un mesaj de mulțumire doctorului').fill('Mulțumesc!');
      await button(page, 'Trimite').click();
      return () => button(page, 'Confirmă').click();
    },
    change: ({ backend }) =>
      changeFeedback(backend, thanked, 0, { userFeedbackText: 'Sunt bine.', approved: true }),
  },
  removeCard: {
    role: 'patient',
    async open(page) {
      await page.goto('/profile/wallet');
      await button(page, 'Șterge').click();
      return () => button(page, 'Șterge card').click();
    },
    change(platform) {
      const { _id, patientProfile } = userOf(platform, 'patient');
      // Changes just the masked number, so the patient would be confirming the removal of a card
      // other than the one on record.
      const mobilpay = { ...patientProfile!.mobilpay, panMasked: '5****1111' };
      platform.data.users.update(_id, { patientProfile: { ...patientProfile!, mobilpay } });
    },
  },
  createMessage: {
    role: 'patient',
    async open(page) {
      await page.goto('/help/chat');
      const field = page.getByPlaceholder('Scrie un mesaj');
      await field.fill('Mulțumesc');
      return () => field.press('Enter');
    },
    // Closes every chat, which spares looking up the one that belongs to the patient.
    change: ({ data }) => data.chats.find().forEach(({ _id }) => data.chats.update(_id, { closed: true })),
  },

  markQuestionAsEnded: {
    ...panelAction('Marchează întrebarea ca fiind încheiată', 'Marchează întrebarea'),
    change: changeQuestion('tuse', { answers }),
  },
  refundQuestion: {
    ...panelAction('Marchează întrebarea ca fiind rambursată', 'Restituie'),
    change: changeQuestion('tuse', { transactions: [{ errorCode: MobilpayErrorCode.PAYMENT_REFUNDED }] }),
  },
  deleteQuestion: {
    ...panelAction('Șterge întrebare', 'Șterge', 'plată eșuată'),
    change: changeQuestion('plată eșuată', { transactions: [{ errorCode: MobilpayErrorCode.APPROVED }] }),
  },
  assignDoctorToQuestion: {
    role: 'admin',
    async open(page) {
      // Only the opening click is wanted here. The function it returns is dropped, so the empty
      // dialog label is never looked up.
      await panelAction('Asignează doctori', '').open(page);
      await page.getByRole('combobox', { name: 'Alege un doctor' }).fill('padureanu');
      const option = page.getByRole('option', { name: /Ana Pădureanu/ });
      // The option has to be on screen before the connection drops, because the returned function
      // clicks it offline.
      await expect(option).toBeVisible();
      return () => option.click();
    },
    change: changeQuestion('tuse', { acceptedBy: anotherDoctor }),
  },

  deleteDoctorDocument: {
    role: 'doctor',
    async open(page, platform) {
      changeDoctor(platform, { forceShowContract: true });
      changeDocument(platform, { required: true, fileId: 'one', type: 'application/pdf', verified: false });
      await page.goto('/profile/documents');
      await button(page, 'Șterge document').click();
      return () => clickInDialog(page, 'Șterge');
    },
    change: (platform) => changeDocument(platform, { verified: true }),
  },
  updateDocumentContractType: {
    role: 'doctor',
    async open(page, platform) {
      changeDoctor(platform, { forceShowContract: true });
      // The explicit `undefined` removes a file the demo contract may have, so the page starts
      // without an upload; `change` then adds one.
      changeDocument(platform, { required: true, fileId: undefined });
      await page.goto('/profile/documents');
      return () => ownContract(page).getByLabel('Forma juridică').selectOption('PFA');
    },
    change: (platform) => changeDocument(platform, { fileId: 'one', type: 'application/pdf' }),
  },
  toggleDocumentVerified: {
    ...settingsAction({ fileId: 'one', type: 'application/pdf', verified: false }, (page) =>
      contractOf(page)
        .getByRole('switch', { name: /verificat$/ })
        .press('Space'),
    ),
    change: (platform) => changeDocument(platform, { verified: true }),
  },
  toggleActiveContract: {
    ...settingsAction({}, (page) => button(contractOf(page), /^ACTIV/).click()),
    // Makes another contract the active one while the dialog still shows the earlier state.
    change: (platform) => changeDoctor(platform, { activeContractDocument: 'contract' }),
  },

  commitDoctorTransfer: {
    role: 'admin',
    async open(page) {
      await page.goto(
        `/control-panel/users?role=doctor&activated=true&search=${doctorId('Dermatovenerologie')}`,
      );
      await button(page, /lei NET/).click();
      return () => clickInDialog(page, 'Aprobă');
    },
    change({ data }) {
      data.users.update(doctorId('Dermatovenerologie'), ({ doctorProfile }) => ({
        doctorProfile: {
          ...doctorProfile!,
          feeTransfers: doctorProfile!.feeTransfers!.map((transfer) => ({ ...transfer, committed: true })),
        },
      }));
    },
  },
  executeEvent: {
    role: 'admin',
    async open(page) {
      await page.goto('/control-panel/scheduled-events');
      await button(page, 'Executa eveniment').first().click();
      return () => clickInDialog(page, 'Execută');
    },
    // Marks all events as executed, so it doesn't matter which one the first button belongs to.
    change: ({ data }) =>
      data.scheduledEvents.find().forEach(({ _id }) => data.scheduledEvents.update(_id, { executed: true })),
  },
} satisfies Partial<Record<MethodName, Case>>;

// The type argument widens the entries to `Case`, which gives `role`, `open` and `change` one
// common type across the table.
for (const [method, { role, open, change }] of Object.entries<Case>(cases))
  test(`\`${method}\` isn’t called after a reconnect if the changed records no longer allow it`, async ({
    page,
    platform,
    signIn,
  }) => {
    // On a small screen the viewport check below also proves that the notice shows without
    // scrolling.
    await page.setViewportSize(screens.phone);
    let isCalled = false;
    // Replaces the real method before the page opens, so a call is recorded but leaves the data
    // untouched.
    platform.methods[method] = () => void (isCalled = true);
    const whileOffline = await prepareOffline(page);
    await signIn(role);
    const click = await open(page, platform);
    // The client loads the conditions for its calls after the page.
    await page.waitForLoadState('networkidle');
    await whileOffline(async () => {
      // The records change first, so the click is made on a page that still shows the old ones.
      change(platform);
      await click();
    });
    // Waiting for the notice comes before the check of `isCalled`, which would otherwise pass
    // trivially before the page had reconnected.
    await expect(page.getByText('Datele s-au schimbat între timp.').first()).toBeInViewport();
    expect(isCalled).toBe(false);
  });

test('a click while disconnected is sent after the reconnect although its dialog was closed', async ({
  page,
  platform,
  signIn,
}) => {
  // Without assigned doctors the question appears under the `assigned=false` filter used below.
  changeQuestion('tuse', { assignedDoctors: [] })(platform);
  const whileOffline = await prepareOffline(page);
  await signIn('admin');
  await page.goto('/control-panel/questions?assigned=false&answered=all&type=all');
  const title = platform.data.questions.get(demoId('tuse'))!.title!;
  await button(page.getByRole('row').filter({ hasText: title }), 'Asignează doctori').click();
  await page.getByRole('combobox', { name: 'Alege un doctor' }).fill('padureanu');
  await page.getByRole('option', { name: /Ana Pădureanu/ }).click();
  // Only the dialog still subscribes to the question, which has left the list of unassigned questions.
  const unassign = button(openDialog(page), /^Dezasignează/);
  // Its appearance shows that the assignment has reached the page, so the offline click has
  // something to undo.
  await expect(unassign).toBeVisible();
  await whileOffline(async () => {
    await unassign.click();
    await page.keyboard.press('Escape');
    // The dialog must be gone before the connection returns, or the test wouldn't cover a click
    // that outlives it.
    await expect(openDialog(page)).toHaveCount(0);
  });
  await expect.poll(() => platform.data.questions.get(demoId('tuse'))!.assignedDoctors).toEqual([]);
});

test('a support agent’s last message is sent before the chat ends, although the page was disconnected', async ({
  page,
  platform,
  signIn,
}) => {
  // Looks the chat up again on each call, so the checks at the end see the current record.
  const chat = () => platform.data.chats.get(demoId('chat rambursare'))!;
  const whileOffline = await prepareOffline(page);
  await signIn('admin');
  // An init script runs before the page's own scripts, so the profile is already stored when the
  // chat loads.
  await page.addInitScript(() => localStorage.setItem('chat:profile', 'Irina'));
  await page.goto(`/control-panel/support-chat/${chat()._id}`);
  await page.waitForLoadState('networkidle');
  await whileOffline(async () => {
    const field = page.getByPlaceholder('Scrie un mesaj');
    await field.fill('O zi bună!');
    await field.press('Enter');
    await button(page, 'Marchează încheiat').click();
    await clickInDialog(page, 'Marchează');
  });
  await expect.poll(() => chat().closed).toBe(true);
  // No polling here: once the chat is closed, the message sent before it must already be stored.
  expect(chat().messages!.at(-1)!.text).toBe('O zi bună!');
});

test('a document’s expiry date is saved after its upload if both were entered while disconnected', async ({
  page,
  platform,
  signIn,
}) => {
  const card = () => userOf(platform, 'doctor').doctorProfile!.documents!.identityCard!;
  // Remembered before the upload, as a different id is the sign that the new file was saved.
  const { fileId } = card();
  // Two years ahead keeps the expiry date in the future whenever the test runs.
  const year = new Date().getFullYear() + 2;
  const whileOffline = await prepareOffline(page);
  await signIn('admin');
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${cardiologist}`);
  await button(page, 'Doctor profile settings').click();
  await clickInDialog(page, 'Documente');
  const row = openDialog(page).locator('doctor-document').filter({ hasText: 'Carte de identitate' });
  await whileOffline(async () => {
    await row.locator('input[type=file]').setInputFiles('platform/demo/files/analize.pdf');
    await row.getByLabel('Ziua').fill('31');
    await row.getByLabel('Luna').fill('12');
    await row.getByLabel('Anul').fill(String(year));
    // Leaves the last field once day, month and year are all filled in.
    await row.getByLabel('Anul').press('Tab');
  });
  await expect.poll(() => card().fileId).not.toBe(fileId);
  // Midnight in Bucharest, which is at +02:00 in December, so the stored instant is 22:00 UTC on
  // 30 December.
  await expect.poll(() => card().expiryDate).toEqual(new Date(`${year}-12-31T00:00+02:00`));
});

test('an administrator’s click while disconnected is sent before the impersonation that follows', async ({
  page,
  platform,
  signIn,
}) => {
  const activeContract = () => userOf(platform, 'doctor').doctorProfile!.activeContractDocument;
  // The click below must start from an active contract, since it is expected to clear the field.
  expect(activeContract()).toBe('contractV3');
  const whileOffline = await prepareOffline(page);
  await signIn('admin');
  await page.goto(`/control-panel/users?role=doctor&activated=true&search=${cardiologist}`);
  await button(page, 'Doctor profile settings').click();
  await clickInDialog(page, 'Documente');
  await page.waitForLoadState('networkidle');
  // The contract click comes first and the impersonation last, so the reconnect has to deliver
  // them in that order.
  await whileOffline(async () => {
    await button(contractOf(page), /^ACTIV/).click();
    await page.keyboard.press('Escape');
    await button(page, 'Impersonate user').click();
    await clickInDialog(page, 'Autentifică-te');
  });
  await page.waitForURL('**/profile/overview');
  // Checked once without polling: by the time the impersonated user's page opens, the earlier
  // click must have taken effect.
  expect(activeContract()).toBeUndefined();
});
