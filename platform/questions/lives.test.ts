/*
 * Plays whole conversations through a locally started platform and checks the money at the end.
 * Signed-in clients ask, pay, answer and refund through the same calls as users, while some setup
 * is written straight into the data. Each table row runs one life, then sumsOf compares prices,
 * invoices, emails and fees with the expected amounts. The later tests cover single rules on
 * prices, to-do lists, withdrawals and acceptance. All of them share the platform, admin and
 * passed variables, which beforeEach sets anew.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { DoctorProfile, PriceSettings } from '../../model/records/doctor-profile';
import type { QuestionForm } from '../../model/records/question-form';
import { medicalLetter } from '../../model/rules/medical-letter';
import { dayKey } from '../../model/rules/time-zones';
import { formatCallTime, recordedDay } from '../../model/rules/video-meeting-slots';
import { DAY, HOUR, MINUTE } from '../../model/tables/durations';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { FlagTypes } from '../../model/tables/feature-flags';
import { settings } from '../../model/tables/limits';
import { DefaultPriceSettings } from '../../model/tables/prices';
import { freePort, signedIn } from '../ddp/test-client';
import { runDueEvents } from '../scheduled-events/events';
import { createPlatform, LocalPlatform } from '../platform';
import { blankForm, userEnv } from './blank-form';
import { recordPayment } from './payment';

let platform: LocalPlatform;
let admin: Person;
/** Milliseconds by which the platform's clock is ahead of the real time. */
let passed = 0;
type Person = Awaited<ReturnType<typeof signedIn>>;

beforeEach(async () => {
  passed = 0;
  // The function reads passed at each call, so moving the clock takes effect without a restart.
  const now = () => new Date(Date.now() + passed);
  platform = createPlatform({ port: await freePort(), clientFolder: 'dist/client', now });
  await platform.start();
  // These flags have to be active before a test asks or pays, since the tests rely on payments and
  // scheduled events.
  for (const { label } of [FlagTypes.PAYMENT, FlagTypes.SCHEDULED_EVENTS]) {
    platform.data.flags.insert({ label, active: true });
  }
  admin = await signedIn(platform, { roles: ['admin'] });
});
afterEach(() => platform.stop());

/**
 * Moves the clock forward and then runs the events that have become due. Calls add up: 0.9 and 0.2
 * make 1.1 hours.
 */
function pass(hours: number): void {
  passed += hours * HOUR;
  runDueEvents(platform.backend);
}
/**
 * Each argument is one group of doctors. onCall([a, b]) makes one group of two, while onCall([a],
 * [b]) makes two groups, and the pointer starts at the first.
 */
function onCall(...groups: Person[][]): void {
  const name = settings.DYNAMIC_DOCTORS_GROUPS;
  const ids = groups.map((group) => group.map(({ _id }) => _id));
  platform.data.settings.insert({
    name,
    categories: { Cardiologie: { groups: ids, currentGroupPointer: 0 } },
  });
}
/**
 * The preference must be the same as the category that onCall inserts.
 */
const toFirstAvailable = (patient: Person) => ask(patient, 'dynamic', { preference: 'Cardiologie' });

let people = 0;
/**
 * The counter gives each account its own address, which mailsTo needs to tell readers apart.
 */
const account = () => {
  const address = `om${++people}@example.org`;
  return { emails: [{ address }], marketingCommunicationOptions: ['account' as const, 'dynamic' as const] };
};
const person = { firstName: 'Ana', lastName: 'Pop' };
const newPatient = () => signedIn(platform, { ...account(), roles: ['patient'], patientProfile: person });
/**
 * The given profile is spread last, so a test can override the name, the status or the
 * verification.
 */
const newDoctor = (profile: Partial<DoctorProfile> = {}) =>
  signedIn(platform, {
    ...account(),
    roles: ['doctor'],
    doctorProfile: { ...person, verified: true, status: 'green', ...profile },
  });
/**
 * Differs from the default tariff, which the expected sums show as a price of 60 and a fee of 22.
 * The followupPrice stays at its default.
 */
const ownTariff: PriceSettings = { ...DefaultPriceSettings, basePrice: 90, baseFee: 40, followupFee: 25 };

/**
 * Sends a question as the patient, pays for it if necessary, and returns its id. With a parent, it
 * becomes a follow-up or a clarification.
 */
async function ask(patient: Person, to: string, form: Partial<QuestionForm> = {}, parent?: string) {
  const { mobilpay } = await patient.client.call(
    'createQuestion',
    ...([{ ...blankForm, ...form }, to, parent, 0, platform.rootUrl, null, false, userEnv] as const),
  );
  // The new question is taken to be the last one in the data, so calls to ask must be awaited one
  // after another.
  const { _id } = platform.data.questions.find().at(-1)!;
  // Payment is recorded only if the call returned payment data, so free questions skip this step.
  if (mobilpay) recordPayment(platform.backend, _id);
  return _id;
}
/**
 * Accepts the question before answering it. With asksBack, the doctor asks the patient for
 * details, and the question still lacks a final answer.
 */
async function answer({ client }: Person, questionId: string, asksBack = false) {
  await client.call('acceptQuestion', questionId);
  await client.call('answerQuestion', questionId, 'Ceai.', asksBack, false, []);
}
/**
 * Reads the fee from the records published to this client, so it checks what the person sees and
 * not what is stored.
 */
async function promisedTo({ client }: Person, questionId: string) {
  await client.subscribe('question', questionId);
  return (client.records('questions').get(questionId)!['type'] as { doctorFee: number }).doctorFee;
}
const owedTo = ({ client }: Person) => client.call('getDoctorNotTransferredFees');
/**
 * The newest message comes first, which is why tests read index 0 right after an action.
 */
const mailsTo = (reader: Person) =>
  platform.services.outbox.messages
    .filter(({ channel, to }) => channel === 'email' && to === reader.record().emails![0]!.address)
    .map(({ text }) => text);

/** All amounts are in lei. */
interface Sums {
  /**
   * The price that the patient sees.
   */
  price: number;
  /**
   * The prices on this question's own invoices. A refund adds a negative one.
   */
  invoices: (number | undefined)[];
  /**
   * Every amount followed by "lei" in the patient's emails, including those about other questions.
   */
  mailed: number[];
  /**
   * The fee shown for this question, which stays visible even after a refund.
   */
  fee: number;
  /**
   * What the doctor can still withdraw for all questions together, so it can exceed the fee.
   */
  owed: number;
}

async function sumsOf(questionId: string, patient: Person, doctor: Person): Promise<Sums> {
  const typeFor = async ({ client }: Person) => {
    await client.subscribe('question', questionId);
    return client.records('questions').get(questionId)!['type'] as { price: number; doctorFee: number };
  };
  const fee = await promisedTo(doctor, questionId);
  // The administrator must see the same fee as the doctor.
  expect((await typeFor(admin)).doctorFee).toBe(fee);
  const invoices = platform.data.invoices.find(({ question }) => question === questionId);
  return {
    price: (await typeFor(patient)).price,
    invoices: invoices.map(({ price }) => price),
    mailed: mailsTo(patient).flatMap((text) =>
      [...text.matchAll(/([\d.]+) lei/g)].map(([, sum]) => Number(sum)),
    ),
    fee,
    owed: await owedTo(doctor),
  };
}
const tasks = async () => (await admin.client.call('tasks')).taskQuestions.map(({ _id }) => _id);

/**
 * The returned doctor is the one whose fee and balance are checked, which in a takeover is the
 * second doctor.
 */
type Life = () => Promise<{ question: string; patient: Person; doctor: Person }>;

// Each row holds a name, a life and the sums expected after it. Checks inside a life cover the
// steps along the way, since the sums show only the final state.
test.each<[name: string, life: Life, sums: Sums]>([
  [
    'a doctor who asks the patient for details gets the fee after answering the question',
    async () => {
      const [patient, doctor] = [await newPatient(), await newDoctor({ priceSettings: ownTariff })];
      const question = await ask(patient, doctor._id);
      expect(await promisedTo(doctor, question)).toBe(40);
      await answer(doctor, question, true);
      // Asking for details isn't a final answer, so nothing is owed yet.
      expect(await owedTo(doctor)).toBe(0);
      const { doctorProfile } = doctor.record();
      platform.data.users.update(doctor._id, { doctorProfile: { ...doctorProfile!, status: 'red' } });
      // With the status red, the doctor gets no new questions. The clarification below is still
      // accepted, because it continues an earlier question.
      await expect(ask(patient, doctor._id)).rejects.toMatchObject({ error: 409 });
      await answer(doctor, await ask(patient, doctor._id, { isFreeClarification: true }, question));
      const { activity, badges } = doctor.record().doctorProfile!;
      // The question and its clarification count as one patient helped, although the doctor
      // answered twice.
      expect(activity).toMatchObject({ helped: 1 });
      expect(badges).toMatchObject({
        manyPatients: { noPatients: 1 },
        fastResponses: { meanResponseTime: expect.any(Number) },
      });
      const { numberOfQuestions } = await doctor.client.call('getDoctorNotTransferredData');
      expect(numberOfQuestions).toBe(1);
      return { question, patient, doctor };
    },
    { price: 90, fee: 40, owed: 40, invoices: [90], mailed: [] },
  ],
  [
    'a doctor who takes over a question from a colleague gets the whole fee',
    async () => {
      const [patient, doctor, colleague] = [await newPatient(), await newDoctor(), await newDoctor()];
      const question = await ask(patient, doctor._id);
      await answer(doctor, question, true);
      // The first doctor has only asked for details, so the fee is still to be earned and passes
      // to the colleague in full.
      await admin.client.call('assignDoctorToQuestion', colleague._id, question);
      expect(await promisedTo(colleague, question)).toBe(22);
      // The patient still addresses the first doctor, but the clarification can be answered by the
      // colleague who took over.
      await answer(colleague, await ask(patient, doctor._id, { isFreeClarification: true }, question));
      expect([await owedTo(doctor), await promisedTo(doctor, question)]).toEqual([0, 0]);
      return { question, patient, doctor: colleague };
    },
    { price: 60, fee: 22, owed: 22, invoices: [60], mailed: [] },
  ],
  [
    'if several doctors answer the same question, only the first gets a fee',
    async () => {
      const [patient, doctor, colleague] = [await newPatient(), await newDoctor(), await newDoctor()];
      const question = await ask(patient, doctor._id);
      await answer(doctor, question, true);
      await admin.client.call('assignDoctorToQuestion', colleague._id, question);
      await answer(colleague, question);
      // After a final answer, a free clarification is refused.
      const clarified = ask(patient, doctor._id, { isFreeClarification: true }, question);
      await expect(clarified).rejects.toMatchObject({ error: 400 });
      const third = await newDoctor();
      await admin.client.call('assignDoctorToQuestion', third._id, question);
      // The colleague's final answer has used up the fee, so a third doctor is promised nothing.
      expect(await promisedTo(third, question)).toBe(0);
      await answer(third, question);
      expect([await owedTo(doctor), await owedTo(third)]).toEqual([0, 0]);
      return { question, patient, doctor: colleague };
    },
    { price: 60, fee: 22, owed: 22, invoices: [60], mailed: [] },
  ],
  [
    'a doctor who switches to free answers gets the fee for questions that patients have already paid for',
    async () => {
      const [patient, doctor] = [await newPatient(), await newDoctor()];
      const question = await ask(patient, doctor._id);
      await answer(doctor, question, true);
      const { doctorProfile } = doctor.record();
      // From here on the doctor answers for free, but the earlier question was paid at 60, so its
      // fee of 22 must survive.
      platform.data.users.update(doctor._id, { doctorProfile: { ...doctorProfile!, freeAnswer: true } });
      await answer(doctor, await ask(patient, doctor._id, {}, question));
      return { question, patient, doctor };
    },
    { price: 60, fee: 22, owed: 22, invoices: [60], mailed: [] },
  ],
  [
    'a doctor gets a fee for each follow-up question',
    async () => {
      const [patient, doctor] = [await newPatient(), await newDoctor()];
      const question = await ask(patient, doctor._id);
      await answer(doctor, question);
      // The follow-ups are inserted as copies with pending payments, so that both are unpaid at
      // the same time. Each copy keeps the fee of 22, and three answers make 66.
      const [first, second] = [0, 1].map(() =>
        platform.data.questions.insert({
          ...platform.data.questions.get(question)!,
          ...{ _id: undefined, parentId: question, assignedDoctors: [], acceptedBy: undefined, answers: [] },
          transactions: [{ errorCode: MobilpayErrorCode.PENDING }],
        }),
      );
      // They are paid in reverse order, so the order of payment differs from the order of
      // insertion.
      for (const followUp of [second!, first!]) recordPayment(platform.backend, followUp._id);
      expect(await doctor.client.call('assignedQuestionsCount')).toBe(2);
      for (const followUp of [second!, first!]) {
        // Once the second follow-up is answered, the first is still waiting and becomes the latest
        // for this doctor.
        expect(await doctor.client.call('latestQuestionId', question)).toBe(followUp._id);
        await answer(doctor, followUp._id);
      }
      return { question, patient, doctor };
    },
    { price: 60, fee: 22, owed: 66, invoices: [60], mailed: [] },
  ],
  [
    'for a question sent to no particular doctor, the payout depends on the doctor who answers',
    async () => {
      const patient = await newPatient();
      const [doctor, colleague] = [await newDoctor({ priceSettings: ownTariff }), await newDoctor()];
      onCall([doctor, colleague]);
      const question = await toFirstAvailable(patient);
      // The same question promises each doctor a fee from their own tariff, 40 or 22, while the
      // patient's price stays at 60.
      expect([await promisedTo(doctor, question), await promisedTo(colleague, question)]).toEqual([40, 22]);
      await answer(doctor, question);
      expect(await colleague.client.call('assignedQuestionsCount')).toBe(0);
      // One doctor's answer closes the question for the rest of the group.
      await expect(answer(colleague, question)).rejects.toMatchObject({ error: 409 });
      // A fee that an administrator has set applies to any doctor who answers.
      const next = await toFirstAvailable(patient);
      await admin.client.call('updateQuestionDoctorFee', next, 30);
      // The fee set by hand replaces the doctor's own 40. This question stays unanswered, so it
      // adds nothing to the amount owed.
      expect(await promisedTo(doctor, next)).toBe(30);
      return { question, patient, doctor };
    },
    { price: 60, fee: 40, owed: 40, invoices: [60], mailed: [] },
  ],
  [
    "if a second doctor takes over a question sent to no particular doctor, the payout is the second doctor's usual fee",
    async () => {
      const patient = await newPatient();
      const [doctor, colleague] = [await newDoctor(), await newDoctor({ priceSettings: ownTariff })];
      onCall([doctor]);
      const question = await toFirstAvailable(patient);
      await answer(doctor, question, true);
      await admin.client.call('assignDoctorToQuestion', colleague._id, question);
      // The fee follows the new doctor's tariff, not the 22 of the doctor who accepted first.
      expect(await promisedTo(colleague, question)).toBe(40);
      await answer(colleague, await ask(patient, doctor._id, { isFreeClarification: true }, question));
      // A price change doesn't affect a fee that was already earned.
      const { doctorProfile } = colleague.record();
      // Removing the tariff after the answer would bring the fee back to 22 if it were computed
      // again. The expected 40 shows that it isn't.
      platform.data.users.update(colleague._id, {
        doctorProfile: { ...doctorProfile!, priceSettings: undefined },
      });
      return { question, patient, doctor: colleague };
    },
    { price: 60, fee: 40, owed: 40, invoices: [60], mailed: [] },
  ],
  [
    'a second opinion on medical tests keeps the original prices and fees after the catalogue has changed',
    async () => {
      const [patient, another] = [await newPatient(), await newDoctor()];
      const name = { ro: 'Analize', en: 'Tests' };
      const subtypes = ['knee', 'spine'].map((_id) => ({ _id, name }));
      // The Romanian name also serves as the id, so the replaced catalogue entries below keep
      // their ids and names but have other amounts.
      const kind = (ro: string, lei: number, fee: number) => ({
        ...{ _id: ro, name: { ro, en: '' }, price: { ro: lei, en: 10 }, fee },
      });
      const interpretation = [kind('Raport medical', 50, 20), kind('Imagistică', 100, 40)];
      const test = platform.data.medicalTests.insert({ name, subtypes, interpretation });
      const [report, imaging] = interpretation.map((one) => ({
        ...{ name, subtypes, interpretation: one, fullName: '' },
      }));
      // The expected sums come from this catalogue: the price is 60 + 50 + 2 × 100 = 310, and the
      // fee is 22 + 20 + 2 × 40 = 122. Imaging counts twice because it has two subtypes.
      const question = await ask(patient, 'interpret-medical-test', {
        medicalTestsInterpretation: true,
        medicalTests: [{ medicalTestType: report!, medicalTestSubtype: subtypes[0]!, files: [] }],
        medicalImagisticsInterpretation: true,
        medicalImagistics: [
          {
            ...{ medicalImagisticType: imaging!, medicalImagisticSubtype: subtypes, files: [], archive: [] },
            ...{ uploadMode: 'link', uploadLink: 'https://example.org', uploadLinkInfo: '' },
          },
        ],
      });
      // Both the amounts and the test's name change, so the copy must rely on what the original
      // question stored.
      platform.data.medicalTests.update(test._id, {
        name: { ro: 'Investigații', en: '' },
        interpretation: [kind('Raport medical', 90, 60), kind('Imagistică', 200, 157)],
      });
      const copy = await ask(patient, another._id, { duplicateQuestionId: question });
      await answer(another, copy);
      return { question: copy, patient, doctor: another };
    },
    { price: 310, fee: 122, owed: 122, invoices: [310], mailed: [] },
  ],
  [
    'a second opinion costs more for a long question text than for a short one',
    async () => {
      const practice = { enabled: true, status: true, basePrice: 50 };
      const [patient, another] = [await newPatient(), await newDoctor()];
      const doctor = await newDoctor({ virtualPractice: practice });
      const inPractice = { isVirtualPractice: true, extendedChars: true };
      const question = await ask(patient, doctor._id, inPractice);
      // The original allowed a long text, but its text is short, so the copy costs the plain 60.
      const copy = await ask(patient, another._id, { duplicateQuestionId: question });
      await answer(another, copy);
      // Long texts are included in a practice, but cost extra in a second opinion.
      const long = 'a'.repeat(1200);
      await patient.client.call('editQuestion', question, 'Tuse', long, []);
      const again = await ask(patient, another._id, { duplicateQuestionId: question, description: long });
      // The long text adds 10 to the usual 60.
      expect(platform.data.questions.get(again)!.type).toMatchObject({ price: 70, extendedChars: true });
      return { question: copy, patient, doctor: another };
    },
    { price: 60, fee: 22, owed: 22, invoices: [60], mailed: [] },
  ],
  [
    'extras that were free in the original question cost nothing in a second opinion',
    async () => {
      const [patient, doctor, another] = [await newPatient(), await newDoctor(), await newDoctor()];
      // Sets the end of the free extras relative to the platform's clock. A negative value means
      // that they have already expired.
      const until = (freeFor: number) => {
        const day = new Date(platform.backend.now().getTime() + freeFor);
        const free = { freeCharactersFeatureExpiryDate: day, freePriorityFeatureExpiryDate: day };
        platform.data.users.update(patient._id, { patientProfile: { ...person, ...free } });
      };
      until(1_000_000);
      const question = await ask(patient, doctor._id, { extendedChars: true, priority: true });
      // One copy is made while the extras are free and one after they have expired. Both must cost
      // 60, as the extras were free in the original.
      const copies = [await ask(patient, another._id, { duplicateQuestionId: question })];
      until(-1);
      copies.push(await ask(patient, another._id, { duplicateQuestionId: question }));
      expect(copies.map((id) => platform.data.questions.get(id)!.type!.price)).toEqual([60, 60]);
      await answer(another, copies[0]!);
      return { question: copies[0]!, patient, doctor: another };
    },
    { price: 60, fee: 22, owed: 22, invoices: [60], mailed: [] },
  ],
  [
    'when a patient gets the money back, the doctor loses the fee',
    async () => {
      const [patient, doctor] = [await newPatient(), await newDoctor()];
      const waiting = await ask(patient, doctor._id);
      await admin.client.call('refundQuestion', waiting);
      // A refund takes the question off the doctor's list, and a later attempt to answer is
      // rejected.
      expect(await doctor.client.call('assignedQuestionsCount')).toBe(0);
      await expect(answer(doctor, waiting)).rejects.toMatchObject({ error: 409 });
      expect(mailsTo(doctor)[0]).toContain('nu mai așteaptă un răspuns');
      expect(mailsTo(patient)[0]).toContain('primești înapoi 60 lei');

      // Refunding a question ends its unanswered clarification.
      const clarify = (question: string) => ask(patient, doctor._id, { isFreeClarification: true }, question);
      // Both questions are waiting for details, but only the first gets a clarification. This
      // covers a refund with an open clarification and a refund before one is sent.
      const unclear = [await ask(patient, doctor._id), await ask(patient, doctor._id)] as const;
      for (const question of unclear) await answer(doctor, question, true);
      await clarify(unclear[0]);
      expect(await doctor.client.call('assignedQuestionsCount')).toBe(1);
      for (const question of unclear) await admin.client.call('refundQuestion', question);
      expect(await doctor.client.call('assignedQuestionsCount')).toBe(0);
      // After the refund, the patient can't send the free clarification any more.
      await expect(clarify(unclear[1])).rejects.toMatchObject({ error: 400 });

      const answered = await ask(patient, doctor._id);
      await answer(doctor, answered);
      expect(await owedTo(doctor)).toBe(22);
      // The doctor has already answered, so the refund must not send another email. The balance
      // falls from 22 to 0, and the four refunds in this life explain the four amounts of 60.
      const told = mailsTo(doctor).length;
      await admin.client.call('refundQuestion', answered);
      expect(mailsTo(doctor)).toHaveLength(told);
      return { question: answered, patient, doctor };
    },
    { price: 60, fee: 22, owed: 0, invoices: [60, -60], mailed: [60, 60, 60, 60] },
  ],
  [
    'a conversation can continue after a refunded follow-up',
    async () => {
      const [patient, doctor] = [await newPatient(), await newDoctor()];
      const question = await ask(patient, doctor._id);
      await answer(doctor, question);
      const refunded = await ask(patient, doctor._id, {}, question);
      await admin.client.call('refundQuestion', refunded);
      // A refunded follow-up no longer counts as the latest question, so the conversation falls
      // back to the first one.
      expect(await doctor.client.call('latestQuestionId', question)).toBe(question);

      // The refunded question serves as the parent here. The follow-up still costs 25 with a fee
      // of 12, which together with the first 22 makes 34 owed.
      const followUp = await ask(patient, doctor._id, {}, refunded);
      expect(await doctor.client.call('latestQuestionId', question)).toBe(followUp);
      await answer(doctor, followUp);
      return { question: followUp, patient, doctor };
    },
    { price: 25, fee: 12, owed: 34, invoices: [25], mailed: [25] },
  ],
  [
    'if a doctor is removed from a question that any doctor may answer, the question is offered to another doctor',
    async () => {
      const [patient, doctor, colleague] = [await newPatient(), await newDoctor(), await newDoctor()];
      // The doctors are in separate groups, so the colleague isn't offered the question at first.
      onCall([doctor], [colleague]);
      const question = await toFirstAvailable(patient);
      await doctor.client.call('acceptQuestion', question);
      pass(1.5);
      // The first doctor has accepted, so the question isn't passed on to the next group, even
      // after an hour and a half.
      expect(await colleague.client.call('assignedQuestionsCount')).toBe(0);

      // Removing the doctor also clears the acceptance, which lets the question go to the
      // colleague at once.
      await admin.client.call('unassignDoctorFromQuestion', doctor._id, question);
      expect(platform.data.questions.get(question)!.acceptedBy).toBeUndefined();
      expect([mailsTo(doctor)[0], mailsTo(colleague)[0]]).toEqual([
        expect.stringContaining('nu mai așteaptă un răspuns de la tine'),
        expect.stringContaining('Ai primit o întrebare nouă'),
      ]);
      await answer(colleague, question);
      expect(await owedTo(doctor)).toBe(0);
      return { question, patient, doctor: colleague };
    },
    { price: 60, fee: 22, owed: 22, invoices: [60], mailed: [] },
  ],
  [
    "a question that no doctor accepts in time is added to the administrators' to-do list",
    async () => {
      const [patient, doctor, chosen] = [await newPatient(), await newDoctor(), await newDoctor()];
      onCall([doctor]);
      const question = await toFirstAvailable(patient);
      // The two steps lie on either side of the limit: at 0.9 hours the question isn't on the list
      // yet, at 1.1 hours it is.
      pass(0.9);
      expect(await tasks()).not.toContain(question);
      pass(0.2);
      expect(await tasks()).toContain(question);
      await doctor.client.call('acceptQuestion', question);
      expect(await tasks()).not.toContain(question);
      // An acceptance counts only while the doctor is verified, so the question returns to the
      // list.
      await admin.client.call('updateDoctorVerifiedStatus', false, doctor._id);
      expect(await tasks()).toContain(question);
      await admin.client.call('updateDoctorVerifiedStatus', true, doctor._id);

      const another = await ask(patient, chosen._id);
      await chosen.client.call('acceptQuestion', another);
      // Deleting the doctor's account has the same effect on an accepted question.
      await admin.client.call('deleteUser', chosen._id);
      expect(await tasks()).toContain(another);

      await answer(doctor, question);
      return { question, patient, doctor };
    },
    { price: 60, fee: 22, owed: 22, invoices: [60], mailed: [] },
  ],
  [
    'a doctor who takes over a video meeting from a colleague gets the whole fee',
    async () => {
      const [patient, doctor, colleague] = [await newPatient(), await newDoctor(), await newDoctor()];
      // Nine days ahead, so the meeting is still in the future for all the steps before the clock
      // is moved.
      const date = recordedDay(dayKey(new Date(Date.now() + 9 * DAY)));
      const interval = (hour: number) => {
        const startingTime = new Date(date.getTime() + hour * HOUR);
        return { startingTime, endingTime: new Date(startingTime.getTime() + 30 * MINUTE) };
      };
      // Keeps the part after the last comma, the text by which the emails are checked.
      const inPrint = (hour: number) => formatCallTime(interval(hour)).split(',').at(-1)!.trim();
      for (const { _id } of [doctor, colleague]) {
        // Both doctors have the same two slots, so the meeting can move from 9 to 10 when the
        // colleague takes over.
        const schedule = [{ date, available: true, intervals: [interval(9), interval(10)] }];
        platform.data.videoMeetingsSchedules.insert({ _id, schedule });
      }
      const videoMeetingDetails = { date, interval: interval(9) };
      const question = await ask(patient, doctor._id, { isVideoMeeting: true, videoMeetingDetails });
      expect(await promisedTo(doctor, question)).toBe(100);

      await admin.client.call('assignDoctorToQuestion', colleague._id, question);
      const slot = { date, interval: interval(10) };
      await admin.client.call(
        'updateVideoMeetingTimeSlotInterval',
        question,
        slot,
        patient._id,
        colleague._id,
      );
      const newTime = expect.stringContaining(inPrint(10)) as string;
      // The patient and the new doctor are told the new time, while the first doctor hears that
      // the meeting at the old time is off.
      expect([mailsTo(patient)[0], mailsTo(colleague)[0]]).toEqual([newTime, newTime]);
      expect(mailsTo(doctor)[0]).toContain(`${inPrint(9)}, nu mai are loc`);
      expect(await doctor.client.call('assignedQuestionsCount')).toBe(0);

      expect(await tasks()).not.toContain(question);
      // A planned meeting also needs a verified doctor, otherwise it appears on the to-do list.
      await admin.client.call('updateDoctorVerifiedStatus', false, colleague._id);
      expect(await tasks()).toContain(question);
      await admin.client.call('updateDoctorVerifiedStatus', true, colleague._id);

      // An answer before the meeting earns no fee.
      await answer(colleague, question);
      expect(await owedTo(colleague)).toBe(0);
      // Sets the clock to one minute after the end of the meeting. The value is assigned, not
      // added, and scheduled events aren't run. From then on the fee of 100 is owed.
      passed = slot.interval.endingTime.getTime() - Date.now() + MINUTE;
      expect(await owedTo(doctor)).toBe(0);
      return { question, patient, doctor: colleague };
    },
    { price: 200, fee: 100, owed: 100, invoices: [200], mailed: [] },
  ],
])('%s', async (_name, life, sums) => {
  // The life has to finish first, because sumsOf reads the state that it leaves behind.
  const { question, patient, doctor } = await life();
  expect(await sumsOf(question, patient, doctor)).toEqual(sums);
});

test('a follow-up costs the full price after the conversation has expired', async () => {
  const [patient, doctor] = [await newPatient(), await newDoctor()];
  const priceOf = (id: string) => platform.data.questions.get(id)!.type!.price;
  const question = await ask(patient, doctor._id);
  await answer(doctor, question);
  // Sixteen days are enough for the conversation to expire, so the next question costs 60 instead
  // of the follow-up price of 25.
  pass(16 * 24);
  const reopened = await ask(patient, doctor._id, {}, question);
  expect(priceOf(reopened)).toBe(60);
  await answer(doctor, reopened);
  await admin.client.call('refundQuestion', reopened);
  // A refunded question doesn't revive the conversation, so a follow-up to it costs the full price
  // again.
  expect(priceOf(await ask(patient, doctor._id, {}, reopened))).toBe(60);
});

test("when another doctor takes over a conversation, follow-ups cost the new doctor's price, not the previous doctor's", async () => {
  const practice = { enabled: true, status: true, basePrice: 50, followupPrice: 30 };
  const doctor = await newDoctor({ virtualPractice: practice });
  const [patient, colleague] = [await newPatient(), await newDoctor({ priceSettings: ownTariff })];
  const question = await ask(patient, doctor._id, { isVirtualPractice: true });
  // The first doctor is removed before the colleague is assigned, so the colleague is alone on the
  // question.
  await admin.client.call('unassignDoctorFromQuestion', doctor._id, question);
  await admin.client.call('assignDoctorToQuestion', colleague._id, question);
  await answer(colleague, question);
  // The form still asks for the practice, but the colleague's followupPrice applies, not the
  // practice's 30.
  const followUp = await ask(patient, colleague._id, { isVirtualPractice: true }, question);
  expect(platform.data.questions.get(followUp)).toMatchObject({
    type: { price: ownTariff.followupPrice },
    assignedDoctors: [{ doctorId: colleague._id }],
  });
});

test('a patient whose paid question is closed without an answer is told how to get the money back', async () => {
  const [patient, doctor] = [await newPatient(), await newDoctor()];
  const question = await ask(patient, doctor._id);
  await answer(doctor, question, true);
  const clarification = await ask(patient, doctor._id, { isFreeClarification: true }, question);
  // The clarification was free, so the email must state the 60 lei paid for the question before
  // it.
  await admin.client.call('markQuestionAsEnded', clarification);
  expect(mailsTo(patient)[0]).toContain('încheiată fără răspuns. Ai plătit 60 lei');
});

test("a question that was refunded and deleted no longer waits for a doctor's answer", async () => {
  // This doctor answers for free, so no payment is recorded for the first question.
  const [patient, doctor] = [await newPatient(), await newDoctor({ freeAnswer: true })];
  const free = await ask(patient, doctor._id);
  await admin.client.call('markQuestionAsEnded', free);
  await admin.client.call('deleteQuestion', free);
  // For a free question, the text goes on without an amount. The single email also shows that
  // deleting an ended question sends no second notice.
  expect(mailsTo(patient)).toEqual([expect.stringMatching(/încheiată fără răspuns\. Dacă/)]);

  const another = await newDoctor();
  const question = await ask(patient, another._id);
  await answer(another, question, true);
  await ask(patient, another._id, { isFreeClarification: true }, question);
  // A paid question without a final answer can't be deleted before it is refunded.
  await expect(admin.client.call('deleteQuestion', question)).rejects.toMatchObject({ error: 409 });
  await admin.client.call('refundQuestion', question);
  await admin.client.call('deleteQuestion', question);
  // The clarification was still open, so it has to leave the doctor's list together with its
  // question.
  expect(await another.client.call('assignedQuestionsCount')).toBe(0);
  expect(mailsTo(another)).toEqual([
    expect.stringContaining('nu mai așteaptă un răspuns de la tine'),
    expect.stringContaining('clarificările'),
    expect.stringContaining('întrebare nouă'),
  ]);
});

test("deleting a question removes its testimonials from the doctor's profile", async () => {
  const [patient, doctor] = [await newPatient(), await newDoctor()];
  const question = await ask(patient, doctor._id);
  await answer(doctor, question);
  // A testimonial needs a positive vote, a text and approval, so all three calls come before the
  // check.
  await patient.client.call('userFeedbackThumbs', true, 0, question, false);
  await patient.client.call('userFeedbackText', 'Mulțumesc!', 'Ana', 0, question);
  await admin.client.call('approveFeedback', question, true, doctor._id, '', 0);
  expect(doctor.record().doctorProfile!.feedbacks).toHaveLength(1);
  await admin.client.call('deleteQuestion', question);
  expect(doctor.record().doctorProfile!.feedbacks).toEqual([]);
});

test("unanswered questions of a deactivated doctor are added to the administrators' to-do list", async () => {
  const [patient, doctor] = [await newPatient(), await newDoctor()];
  const [waiting, answered] = [await ask(patient, doctor._id), await ask(patient, doctor._id)];
  await answer(doctor, answered);
  // There are three kinds of question here: one waiting, one answered and one with proposed
  // consultation dates. Deactivating the doctor should list the first and the last.
  const consultation = await ask(patient, doctor._id);
  // The consultation is written straight into the record, since ask creates an ordinary question.
  platform.data.questions.update(consultation, { remoteConsultation: { voiceOrVideo: 'video' } });
  await doctor.client.call('acceptQuestion', consultation);
  const time = { date: '04.05.2099', hour: '12', minute: '00' };
  await doctor.client.call('sendConsultationDatesToPatient', consultation, [time]);
  expect(await tasks()).toEqual([]);

  await admin.client.call('updateDoctorVerifiedStatus', false, doctor._id);
  expect(await tasks()).toEqual([waiting, consultation]);
  // The patient can't confirm a date with a doctor who is no longer verified.
  await expect(patient.client.call('sendFinalConsultationDate', consultation, time)).rejects.toThrow();
  // After thirteen days, the patient must not have been warned that the proposed dates expire.
  pass(13 * 24);
  expect(mailsTo(patient).join()).not.toContain('expiră');
});

test("an administrator can't change a fee after the doctor has withdrawn the money", async () => {
  const [patient, doctor] = [await newPatient(), await newDoctor()];
  const question = await ask(patient, doctor._id);
  await answer(doctor, question);
  // The answer alone doesn't lock the fee: before a withdrawal it can still be raised from 22 to
  // 30.
  await admin.client.call('updateQuestionDoctorFee', question, 30);
  expect(await owedTo(doctor)).toBe(30);
  // The transfer isn't committed yet, but it already blocks a change of the fee.
  const feeTransfers = [{ amount: 30, date: platform.backend.now(), committed: false }];
  const { doctorProfile } = doctor.record();
  platform.data.users.update(doctor._id, { doctorProfile: { ...doctorProfile!, feeTransfers } });
  await expect(admin.client.call('updateQuestionDoctorFee', question, 40)).rejects.toMatchObject({
    error: 400,
  });
});

test('an administrator can change the fee of a call that an earlier doctor missed, unless that doctor was paid for it', async () => {
  const [patient, doctor, colleague] = [await newPatient(), await newDoctor(), await newDoctor()];
  const question = await ask(patient, doctor._id);
  const hoursAgo = (hours: number) => new Date(platform.backend.now().getTime() - hours * HOUR);
  // The colleague's call ended four hours ago and was recorded as failed two hours ago. In
  // between, the colleague could have withdrawn money for it.
  platform.data.questions.update(question, {
    failedCalls: [{ doctorId: colleague._id, endingTime: hoursAgo(4), failedAt: hoursAgo(2) }],
  });
  const changeAfterWithdrawal = (date: Date) => {
    // Replaces the whole list of transfers, so each attempt is judged by a single withdrawal.
    const doctorProfile = { ...colleague.record().doctorProfile!, feeTransfers: [{ amount: 100, date }] };
    platform.data.users.update(colleague._id, { doctorProfile });
    return admin.client.call('updateQuestionDoctorFee', question, 30);
  };
  // One hour ago, the call was already recorded as failed, so that withdrawal can't include it.
  // Three hours ago it had ended but wasn't yet recorded as failed, so the change is refused.
  await changeAfterWithdrawal(hoursAgo(1));
  await expect(changeAfterWithdrawal(hoursAgo(3))).rejects.toMatchObject({ error: 400 });
});

test('an administrator can add an extra payment for a doctor who had to ask the patient for details', async () => {
  const [patient, doctor] = [await newPatient(), await newDoctor()];
  const question = await ask(patient, doctor._id);
  await answer(doctor, question, true);
  const clarification = await ask(patient, doctor._id, { isFreeClarification: true }, question);
  await answer(doctor, clarification);
  expect(await owedTo(doctor)).toBe(22);
  // The fee on the clarification is added to the one already earned: 22 + 10 = 32.
  await admin.client.call('updateQuestionDoctorFee', clarification, 10);
  expect([await promisedTo(doctor, clarification), await owedTo(doctor)]).toEqual([10, 32]);
  const feeTransfers = [{ amount: 32, date: platform.backend.now(), committed: false }];
  const { doctorProfile } = doctor.record();
  platform.data.users.update(doctor._id, { doctorProfile: { ...doctorProfile!, feeTransfers } });
  // Once the 32 lei are withdrawn, the extra payment is locked like a usual fee.
  const late = admin.client.call('updateQuestionDoctorFee', clarification, 15);
  await expect(late).rejects.toMatchObject({ error: 400 });
});

test('only the doctor who accepted a question last can answer it', async () => {
  // The last names differ so that the refusal can be checked for the name of the doctor who
  // accepted last.
  const [patient, doctor, colleague] = [
    await newPatient(),
    await newDoctor({ lastName: 'Radu' }),
    await newDoctor({ lastName: 'Stan' }),
  ];
  onCall([doctor, colleague]);
  const question = await toFirstAvailable(patient);
  const accept = ({ client }: Person) => client.call('acceptQuestion', question);
  await accept(doctor);
  // The second acceptance replaces the first without an error, as nobody has answered yet.
  await accept(colleague);
  const late = doctor.client.call('answerQuestion', question, 'Ceai.', false, false, []);
  await expect(late).rejects.toMatchObject({ reason: 'Ana Stan a acceptat deja întrebarea.' });
  // An answer that is just the unchanged medicalLetter text is refused, even from the doctor who
  // may answer.
  const letter = colleague.client.call('answerQuestion', question, medicalLetter, false, false, []);
  await expect(letter).rejects.toMatchObject({ error: 400 });
  await answer(colleague, question);
  // After an answer, the question can't be accepted any more, and the reason given is the answer
  // instead of an acceptance.
  await expect(accept(doctor)).rejects.toMatchObject({ reason: 'Un alt doctor a răspuns între timp.' });
});
