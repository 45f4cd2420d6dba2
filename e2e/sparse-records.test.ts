/*
 * Opens the app's pages while optional data is missing and expects neither errors nor leftovers
 * such as "undefined" in the texts. The first group of tests strips optional fields from the
 * server's websocket messages and visits the addresses listed for each kind of visitor. The second
 * group stores questions in many sparse states, then looks for them in the lists of a patient, a
 * doctor and an admin. Both use `reader`, which loads an address and returns the errors since the
 * last read together with the suspicious texts from `wantsOn`.
 */
import type { Page } from '@playwright/test';
import type { Question } from '../model/records/question';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { pagesOf } from './addresses';
import { expect, waitUntilLoaded, test } from './fixtures';

/**
 * Names are matched without regard to the record they belong to. A field that is required in one
 * record and optional in another under the same name is therefore removed from both.
 */
const optionalFields = new Set(
  `emails services createdAt updatedAt lastActiveAt userEnv userSource source searchHistory
  marketingCommunicationOptions credits mobilpay viewed location prefix titlePrefix supraCategory profilePicture phone
  about summary social linkedInConsent currentWorkPlace workExperience education papers conferences certifications
  memberships medicalArticles verified hidden freeAnswer priceSettings badges activity feeTransfers documents
  activeContractDocument identityCard contract onboarding unreadNewsCount appRatingReview appVersion
  title description patientDetails files video medicalTests medicalImagistics videoMeetingDetails remoteConsultation
  advertisedResponseTime firstQuestion numberOfGroupsAssigned assignedAt acceptedAt seenByDoctorsArray feedback note
  discountProperties seen nickname`.split(/\s+/),
);

/**
 * Works on parsed JSON, so there are just arrays, plain objects and primitives to handle. `{
 * category: 'A', phone: '1', tags: [{ note: 'x' }] }` becomes `{ category: 'A', tags: [{}] }`:
 * array entries stay, even when nothing is left in them.
 */
const thin = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(thin);
  if (!value || typeof value !== 'object') return value;
  const sure = Object.entries(value).filter(([name]) => !optionalFields.has(name));
  return Object.fromEntries(sure.map(([name, held]) => [name, thin(held)]));
};

const thinOut = (page: Page) =>
  page.routeWebSocket('**/websocket', (socket) => {
    // Only messages from the server are rewritten; those of the page are forwarded unchanged. The
    // route affects sockets opened after it is set, so `thinOut` has to run before the first
    // navigation.
    socket.connectToServer().onMessage((text) => socket.send(JSON.stringify(thin(JSON.parse(String(text))))));
  });

/** Returns traces of missing values in the page's texts, such as `undefined` or empty brackets. */
const wantsOn = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const names = ['title', 'alt', 'aria-label', 'placeholder', 'data-tooltip', 'href', 'src'];
    const elements = [...document.querySelectorAll('main *, main-menu *, dialog *')];
    const texts = [
      document.title,
      document.body.innerText,
      ...elements.flatMap((element) => names.map((name) => element.getAttribute(name) ?? '')),
      ...[...document.querySelectorAll('input, textarea')].map((field) => (field as HTMLInputElement).value),
    ];
    // The outer `.*` returns the whole line, which makes a failure easier to locate. Besides
    // literal traces, it finds separators that lost their neighbour: ", Deva" starts with a comma,
    // and "Cardiologie," ends with one. 01/01/1970 is how a time of zero is displayed.
    const wants =
      /.*(\b(undefined|NaN|null)\b|\[object|Invalid Date|\(\s*\)|01\/01\/1970|^\s*[,v]\s|[,(]$|\sv$).*/gm;
    return texts.flatMap((text) => text.match(wants) ?? []);
  });

function reader(page: Page) {
  const errors: string[] = [];
  page.on('pageerror', ({ message }) => errors.push(message));
  page.on('console', (message) => {
    if (message.text().startsWith('ERROR')) errors.push(message.text());
  });
  return async (address: string): Promise<string[]> => {
    await page.goto(`/${address}`);
    await waitUntilLoaded(page);
    // `splice(0)` empties the shared array, so an error is reported for one address and not again
    // for the next.
    return [...errors.splice(0), ...(await wantsOn(page))];
  };
}

for (const [who, pages] of Object.entries(pagesOf)) {
  test(`${who}s see no errors on pages where optional data is missing`, async ({ page, signIn }) => {
    // The limit grows with the list: ten pages get 20 + 60 = 80 seconds.
    test.setTimeout(20_000 + pages.length * 6000);
    await thinOut(page);
    if (who !== 'visitor') await signIn(who as Exclude<keyof typeof pagesOf, 'visitor'>);
    const read = reader(page);
    for (const address of pages) expect.soft(await read(address), address).toEqual([]);
  });
}

const paid = { transactions: [{ errorCode: MobilpayErrorCode.APPROVED }] };
/**
 * The states build on each other, from paid to assigned, accepted and answered, and each adds only
 * the fields that define it. The keys become the titles of the questions, by which the lists are
 * searched later. There are 16 states, which fill two admin pages of ten; more than 20 would need
 * a third page in `lists`.
 */
const questionsTo = (doctorId: string): Record<string, Partial<Question>> => {
  const assigned = { ...paid, assignedDoctors: [{ doctorId }] };
  const accepted = { ...assigned, acceptedBy: doctorId };
  const answered = { ...accepted, answers: [{ doctorId, answer: 'Ceai.' }] };
  return {
    unpaid: {},
    pending: { transactions: [{ errorCode: MobilpayErrorCode.PENDING }] },
    declined: { transactions: [{ errorCode: MobilpayErrorCode.INSUFFICIENT_FUNDS }] },
    paid,
    assigned,
    accepted,
    answered,
    clarified: { ...accepted, answers: [{ doctorId, answer: 'De când?', freeClarificationRequired: true }] },
    clarification: { assignedDoctors: [{ doctorId }], isFreeClarification: true },
    refunded: { transactions: [{ errorCode: MobilpayErrorCode.PAYMENT_REFUNDED }] },
    ended: { ...assigned, noAnswerNeeded: true },
    meeting: { ...accepted, isVideoMeeting: true },
    'odd meeting': { ...accepted, isVideoMeeting: true, videoMeetingDetails: { interval: '10:00' } as never },
    'phone call': { ...accepted, remoteConsultation: { voiceOrVideo: 'voice' } },
    'proposed call': {
      ...accepted,
      remoteConsultation: { consultationDates: [{ date: 'mâine', hour: '10' } as never] },
      answers: [{ doctorId, remoteConsultation: { consultationDates: [{ date: '28/12/2026' } as never] } }],
    },
    attached: {
      ...answered,
      files: [{ uuid: 'gone' }],
      medicalTests: [{}],
      medicalImagistics: [{}],
      patientDetails: {},
      answers: [{ ...answered.answers[0]!, files: [{ uuid: 'gone' }], feedback: { thumbsUpOrDown: 'up' } }],
    },
  };
};

/** The URLs where each role finds the questions. The panel shows ten per page. */
const lists = {
  patient: ['conversations'],
  doctor: ['assignedToMe', 'answeredByMe'].map((filter) => `conversations?filter=${filter}`),
  admin: [1, 2].map((number) => `control-panel/questions?assigned=all&answered=all&type=all&page=${number}`),
};

for (const [role, addresses] of Object.entries(lists)) {
  test(`questions with missing data appear in the ${role}’s lists without errors`, async ({
    page,
    platform: { data },
    signIn,
  }) => {
    test.slow();
    // Removing the demo questions leaves just the sparse ones, so they can't be pushed off the
    // pages that are read.
    data.questions.find().forEach(({ _id }) => data.questions.remove(_id));
    const patient = data.users.insert({
      roles: ['patient'],
      patientProfile: { firstName: 'Ilinca', lastName: 'Stan' },
    });
    const doctor = data.users.insert({
      roles: ['doctor'],
      doctorProfile: {
        ...{ firstName: 'Matei', lastName: 'Albu', location: 'Deva' },
        ...{ titleCategory: 'Medic Primar', category: 'Cardiologie' },
      },
    });
    const owners = { patient, doctor };
    const questions = Object.entries(questionsTo(doctor._id)).map(([title, state], at) => {
      // Each question is its own `baseId` with index 0, so each state forms a separate
      // conversation.
      const _id = `sparse${at}`;
      const thread = { _id, baseId: _id, index: 0, owner: patient._id, chosenDoctor: doctor._id };
      return data.questions.insert({ ...thread, title, ...state });
    });
    await signIn(role in owners ? owners[role as keyof typeof owners] : 'admin');

    // The doctor's lists are expected to hold questions with assigned doctors that still need an
    // answer. This leaves out "unpaid", "pending", "declined", "paid", "refunded" and "ended".
    const isWork = ({ assignedDoctors, noAnswerNeeded }: Question) => assignedDoctors && !noAnswerNeeded;
    const missing = new Set(questions.filter((question) => role !== 'doctor' || isWork(question)));
    const read = reader(page);
    for (const address of addresses) {
      expect.soft(await read(address), address).toEqual([]);
      // Scrolls to the end again and again until the button for loading more is gone, since each
      // batch can bring it back.
      await expect(async () => {
        await page.keyboard.press('End');
        await expect(page.getByRole('button', { name: 'Încarcă mai multe' })).toBeHidden({ timeout: 500 });
      }).toPass();
      await waitUntilLoaded(page);
      const text = await page.locator('#content').innerText();
      // The set is shared by all addresses of the role, so a question has to turn up in just one
      // of the lists.
      missing.forEach((question) => text.includes(question.title!) && missing.delete(question));
    }
    expect([...missing].map(({ title }) => title)).toEqual([]);

    if (role === 'admin') return;
    for (const { _id, title } of questions) {
      expect.soft(await read(`conversations/${_id}`), title).toEqual([]);
    }
  });
}
