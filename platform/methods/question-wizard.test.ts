import { beforeEach, expect, test } from 'vitest';
import type { CardPaymentForm } from '../../model/contract/question-wizard';
import type { Question } from '../../model/records/question';
import type { QuestionForm, SupportedMedicalTest } from '../../model/records/question-form';
import { newId } from '../../model/rules/new-id';
import { PAYMENT_AWAITED, PRICE_CHANGED } from '../../model/rules/payments';
import { DiscountType, ValueType } from '../../model/tables/codes';
import { HOUR } from '../../model/tables/durations';
import { FlagTypes } from '../../model/tables/feature-flags';
import { settings } from '../../model/tables/limits';
import { signedIn, startPlatform, TestClient } from '../ddp/test-client';
import { finishCardPayment } from '../http/card-payment';
import { asker, blankForm, userEnv } from '../questions/blank-form';

let patient: Awaited<ReturnType<typeof signedIn>>;
let doctorId: string;

const platform = await startPlatform();
for (const { label } of [FlagTypes.PAYMENT, FlagTypes.SCHEDULED_EVENTS]) {
  platform.data.flags.insert({ label, active: true });
}

beforeEach(async () => {
  const name = { firstName: 'Ana', lastName: 'Pop' };
  patient = await signedIn(platform, { roles: ['patient'], patientProfile: { ...name, credits: 100 } });
  const doctorProfile = { ...name, verified: true, status: 'green' as const };
  doctorId = platform.data.users.insert({ roles: ['doctor'], doctorProfile })._id;
});

interface Target {
  client?: TestClient;
  to?: string;
  parent?: string;
}
async function ask(
  form: Partial<QuestionForm>,
  { client = patient.client, to = doctorId, parent }: Target = {},
) {
  const sent = { ...blankForm, ...form };
  const { rootUrl } = platform;
  const answer = await client.call('createQuestion', sent, to, parent, 0, rootUrl, null, true, userEnv);
  return { questionId: latestId(), ...answer };
}
const latestId = () => platform.data.questions.find().at(-1)!._id;
const stored = (id?: string): Question => platform.data.questions.get(id)!;

const upload = (name: string, ending = '') => {
  const file = { type: 'image/png', bytes: Buffer.from(name) };
  platform.services.files.put(`temp/${patient._id}/${name}${ending}`, file);
  return { uuid: name, type: 'image/png' };
};

async function payOnPage(handOff: CardPaymentForm, outcome: string) {
  const page = await (await fetch((await post(handOff))!)).text();
  expect(page).toContain(handOff.data);
  return post(handOff, { outcome });
}
async function post({ action, env_key, data }: CardPaymentForm, more: Record<string, string> = {}) {
  const body = new URLSearchParams({ env_key, data, ...more });
  const { headers } = await fetch(action, { method: 'POST', body, redirect: 'manual' });
  return headers.get('location');
}

test('a question reaches its doctor, with its files, after the patient has paid on the payment page', async () => {
  const files = [upload('a'), upload('b')];
  const result = await ask({ priority: true, attachImage: true, files });
  const { questionId, mobilpay, hasToken } = result;
  expect(hasToken).toBe(false);
  expect(stored(questionId)).toMatchObject({
    owner: patient._id,
    chosenDoctor: doctorId,
    baseId: questionId,
    type: { name: 'Simplă', price: 90 },
    transactions: [{ errorCode: -1 }],
    assignedDoctors: [],
    userEnv: { date: userEnv.date },
  });
  const { status } = await patient.client.fetch(`media/questions/${questionId}/b`);
  expect(status).toBe(200);
  expect(platform.services.files.get(`temp/${patient._id}/b`)).toBeUndefined();

  expect(await payOnPage(mobilpay!, 'refuse')).toMatch(`conversations/${questionId}?orderId=`);
  expect(stored(questionId).transactions![0]!.errorCode).toBe(35);
  const retry = await patient.client.call('restorePayment', questionId!, 90, platform.rootUrl);
  await payOnPage(retry, 'approve');
  expect(stored(questionId)).toMatchObject({
    transactions: [{ errorCode: 0 }, { errorCode: 35 }],
    assignedDoctors: [{ doctorId }],
  });
  // The first payment failed, but the patient's choice to save the card still applies.
  expect(patient.record().patientProfile!.mobilpay?.panMasked).toContain('*');
  await expect(patient.client.call('restorePayment', questionId!, 90, '')).rejects.toBeDefined();
});

test('after the payment, the patient returns to the website or app from which the payment was started', async () => {
  const { questionId } = await ask({});
  for (const [origin, client] of [
    ['http://localhost:8000', 'http://localhost:8000'],
    ['app://localhost', 'app://localhost'],
    ['javascript://x', platform.rootUrl.slice(0, -1)],
  ]) {
    const form = await patient.client.call('restorePayment', questionId!, 60, origin!);
    expect(await post(form, { outcome: 'refuse' })).toMatch(`${client}/conversations/${questionId}?orderId=`);
  }
});

test('if a patient pays twice for the same question, the second payment is refunded', async () => {
  const { cardProcessor } = platform.backend;
  const { questionId, mobilpay } = await ask({});
  const another = () => patient.client.call('restorePayment', questionId!, 60, '');
  const second = await another();
  // The first payment page is outdated, and accepts no card any more.
  expect(await post(mobilpay!, { outcome: 'approve' })).toMatch(/conversations\/\w+$/);
  await payOnPage(second, 'leave');
  await expect(another()).rejects.toMatchObject({ error: PAYMENT_AWAITED });

  const order = cardProcessor.order(second.data)!;
  order.sentAt = new Date(0);
  await payOnPage(await another(), 'approve');
  finishCardPayment(platform.backend, order);
  expect(order.state).toBe('refunded');
  expect(patient.record().notifications!.notifications![0]!.description).toContain('de două ori');
  expect(stored(questionId).transactions).toMatchObject([{ errorCode: 0 }]);
});

test("a question with invalid data isn't saved", async () => {
  const { data } = platform;
  const count = data.questions.find().length;
  const [other, files] = [await signedIn(platform, { roles: ['patient'] }), [upload('a')]];
  const foreign = data.questions.insert({ owner: 'x', chosenDoctor: doctorId, noAnswerNeeded: true })._id;
  const attempts: [Partial<Record<keyof QuestionForm, unknown>>, Target?][] = [
    [{ attachImage: true, files: [...files, { uuid: 'never-uploaded' }] }],
    [{ title: 5 }],
    [{ title: '' }],
    [{ description: 'a'.repeat(2000) }],
    [{ files: 'a' }],
    [{ age: -1 }],
    [{ promoCode: 'NONE' }],
    [{ isFreeClarification: true }],
    [{ isVirtualPractice: true }],
    [{ isVirtualPractice: true }, { to: 'auto' }],
    [{ duplicateQuestionId: foreign }],
    [{ isVideoMeeting: true }],
    [{ isVideoMeeting: true, duplicateQuestionId: foreign }],
    [{ description: '  ' }],
    [{ medicalTestsInterpretation: true, medicalTests: [{ medicalTestType: null }] }],
    [{}, { to: 'overview' }],
    [{}, { to: 'dynamic' }],
    [{}, { parent: foreign }],
    [{ attachImage: true, files }, { client: other.client }],
  ];
  for (const [form, target] of attempts) {
    await expect(
      ask(form as Partial<QuestionForm>, target),
      JSON.stringify([form, target]),
    ).rejects.toBeDefined();
  }
  const { _id } = data.flags.findOne(({ label }) => label === FlagTypes.PAYMENT.label)!;
  data.flags.update(_id, { active: false });
  await expect(ask({})).rejects.toMatchObject({ error: 503 });
  data.flags.update(_id, { active: true });

  expect(data.questions.find()).toHaveLength(count + 1);
  expect(platform.services.files.get(`temp/${patient._id}/a`)).toBeDefined();
});

test('interpreting a medical test costs the price in the catalogue, whatever price the client sends', async () => {
  const name = { ro: 'RMN', en: 'MRI' };
  const imaging = { _id: newId(), name: { ro: 'Imagistică', en: '' }, price: { ro: 100, en: 20 }, fee: 19.9 };
  const subtypes = [{ _id: 'knee', name: { ro: 'Genunchi', en: 'Knee' } }, { _id: 'spine' }, { _id: 'hip' }];
  platform.data.medicalTests.insert({ name, subtypes, interpretation: [imaging] });
  const cheap = { name, subtypes, interpretation: { ...imaging, price: { ro: 1, en: 1 } }, fullName: '' };
  const entry = {
    medicalImagisticType: cheap as SupportedMedicalTest,
    medicalImagisticSubtype: subtypes,
    uploadMode: 'upload' as const,
    archive: [{ ...upload('rmn', '-archive'), name: 'rmn.zip' }],
    uploadLink: 'https://example.org',
    uploadLinkInfo: '',
    files: [],
  };
  const form = { medicalImagisticsInterpretation: true, medicalImagistics: [entry] };
  const { questionId } = await ask(form, { to: 'interpret-medical-test' });
  expect(stored(questionId)).toMatchObject({
    type: { price: 360, doctorFee: 81.7 },
    medicalImagistics: [{ medicalImagisticType: name, price: 300, uploadLink: '' }],
  });
  expect(platform.services.files.get(`questions/${questionId}/rmn`)).toBeDefined();
});

test('a follow-up question keeps the specialty of its conversation', async () => {
  platform.data.settings.insert({
    name: settings.DYNAMIC_QUESTIONS_CATEGORIES,
    categories_response_time: { Dermatovenerologie: '2-4 ore' },
  });
  const parent = platform.data.questions.insert({
    owner: patient._id,
    chosenDoctor: 'dynamic',
    preference: 'Dermatovenerologie',
    noAnswerNeeded: true,
  });
  const lookedAt = { preference: 'Cardiologie' };
  const followUp = await ask(lookedAt, { to: 'dynamic', parent: parent._id });
  expect(stored(followUp.questionId)).toMatchObject({
    preference: 'Dermatovenerologie',
    advertisedResponseTime: { initialDoctor: 3 * HOUR },
  });
  const interpretation = await ask(lookedAt, { to: 'interpret-medical-test' });
  expect(stored(interpretation.questionId)).toMatchObject(lookedAt);
  const toDoctor = await ask(lookedAt);
  expect(stored(toDoctor.questionId).preference).toBeUndefined();
});

test('a question that costs nothing is sent to its doctor at once', async () => {
  const paid = await ask({ userCredits: 100, priority: true });
  expect(paid).toEqual({ questionId: paid.questionId, freeQuestion: true, freeAnswer: false });
  expect(stored(paid.questionId)).toMatchObject({
    credits: 70,
    type: { price: 0 },
    assignedDoctors: [{ doctorId }],
  });
  expect(patient.record().patientProfile!.credits).toBe(30);

  platform.data.questions.update(paid.questionId!, {
    answers: [{ doctorId, freeClarificationRequired: true }],
  });
  const reply = await ask({ isFreeClarification: true }, { parent: paid.questionId });
  expect(reply.freeQuestion).toBe(true);
  expect(stored(reply.questionId)).toMatchObject({
    baseId: paid.questionId,
    index: 1,
    parentId: paid.questionId,
  });
  expect(stored(paid.questionId).childId).toBe(reply.questionId);
  await expect(ask({}, { parent: paid.questionId })).rejects.toBeDefined();
});

test("a patient can't get paid extras, such as priority, without paying for them", async () => {
  const first = await ask({ userCredits: 100 });
  platform.data.questions.update(first.questionId!, {
    answers: [{ doctorId, freeClarificationRequired: true }],
  });
  const extras = { priority: true, extendedChars: true, attachVideo: true, video: upload('tremor') };
  const plain = { type: { priority: false, extendedChars: false }, video: undefined };
  const kinds = [
    [{ duplicateQuestionId: first.questionId! }, {}],
    [{ isFreeClarification: true }, { parent: first.questionId }],
  ] as const;
  for (const [kind, to] of kinds) {
    await expect(ask({ ...kind, ...extras, description: 'a'.repeat(751) }, to)).rejects.toBeDefined();
    const { questionId } = await ask({ ...kind, ...extras }, to);
    expect(stored(questionId)).toMatchObject(plain);
  }
});

test('follow-ups join their conversation in the order in which they are paid', async () => {
  const first = await ask({ userCredits: 100 });
  platform.data.questions.update(first.questionId!, { answers: [{ doctorId }] });
  const followUps = [
    await ask({}, { parent: first.questionId }),
    await ask({}, { parent: first.questionId }),
  ];
  expect(stored(first.questionId).childId).toBeUndefined();
  await payOnPage(followUps[1]!.mobilpay!, 'approve');
  await payOnPage(followUps[0]!.mobilpay!, 'approve');
  const [late, early] = followUps.map(({ questionId }) => stored(questionId));
  expect(stored(first.questionId).childId).toBe(early!._id);
  expect(early).toMatchObject({ index: 1, parentId: first.questionId, childId: late!._id });
  expect(late).toMatchObject({ index: 2, parentId: early!._id });
  const invoices = platform.data.invoices.find(({ base }) => base === first.questionId);
  expect(invoices.map(({ index }) => index)).toEqual([1, 2]);
});

test('another payment attempt costs the full price if the discount code was used up meanwhile', async () => {
  const code = platform.data.codes.insert({
    ...{ code: 'UNICA', discountType: DiscountType.MARKETING, active: true, usageLimitGlobal: 1 },
    ...{ valueType: ValueType.FLAT, value: 20 },
  });
  const { questionId, mobilpay } = await ask({ promoCode: 'UNICA' });
  await payOnPage(mobilpay!, 'refuse');
  platform.data.codes.update(code._id, { usages: [{ userId: 'x' }] });
  const pay = (lei: number) => patient.client.call('restorePayment', questionId!, lei, platform.rootUrl);
  await expect(pay(40)).rejects.toMatchObject({ error: PRICE_CHANGED });
  expect(stored(questionId).type!.price).toBe(60);
  await payOnPage(await pay(60), 'approve');
});

test('a late card payment is recorded with the amount that was charged, even if the price has changed', async () => {
  const { data, backend } = platform;
  const hasCredits = (credits: number) =>
    data.users.update(patient._id, { patientProfile: { ...patient.record().patientProfile!, credits } });
  const code = data.codes.insert({
    ...{ code: 'SAPTE', discountType: DiscountType.MARKETING, active: true },
    ...{ valueType: ValueType.PERCENTAGE, value: 7 },
  });
  hasCredits(40);
  const asked = [await ask({ promoCode: 'SAPTE' }), await ask({ userCredits: 40 })] as const;

  data.codes.update(code._id, { expiresAt: new Date(0) });
  hasCredits(0);
  const tries = [55.8, 20].map((lei, at) =>
    patient.client.call('restorePayment', asked[at]!.questionId!, lei, ''),
  );
  for (const another of tries) await expect(another).rejects.toMatchObject({ error: PRICE_CHANGED });

  const ends = asked.map(({ questionId, mobilpay }) => {
    expect(stored(questionId).type!.price).toBe(60);
    const order = backend.cardProcessor.order(mobilpay!.data)!;
    finishCardPayment(backend, order);
    const invoices = data.invoices.find(({ question }) => question === questionId);
    return [order.state, stored(questionId).type!.price, ...invoices.map(({ price }) => price)];
  });
  expect(ends).toEqual([
    ['paid', 55.8, 55.8],
    ['refunded', 60],
  ]);
  expect(patient.record().patientProfile!.credits).toBe(0);
});

test('if a discount code is switched off after a first payment attempt, the next attempt costs the full price', async () => {
  const profile = platform.data.users.get(doctorId)!.doctorProfile!;
  const practice = (active: boolean) => ({
    ...{ enabled: true, status: true, basePrice: 50 },
    discountCodes: [{ code: 'CABINET', discount: 0.2, active }],
  });
  const opens = (active: boolean) =>
    platform.data.users.update(doctorId, {
      doctorProfile: { ...profile, virtualPractice: practice(active) },
    });
  opens(true);
  const { questionId } = await ask({ isVirtualPractice: true, promoCode: 'CABINET' });
  expect(stored(questionId).type).toMatchObject({ price: 40, doctorFee: 28 });
  opens(false);
  const pay = (lei: number) => patient.client.call('restorePayment', questionId!, lei, platform.rootUrl);
  await expect(pay(40)).rejects.toMatchObject({ error: PRICE_CHANGED });
  await payOnPage(await pay(50), 'approve');
  expect(stored(questionId).type).toMatchObject({ price: 50, doctorFee: 35 });
});

test("a discount code that the patient can't use is refused", async () => {
  const code = (text: string, discountType: DiscountType, ownerId: string, more = {}) =>
    platform.data.codes.insert({
      ...{ code: text, discountType, ownerId, active: true, usageLimitPerUser: 1 },
      ...{ valueType: ValueType.PERCENTAGE, value: 25, ...more },
    });
  const canUse = (text: string) => patient.client.call('canUseCode', text, '', doctorId, false, 90);
  code('PROPRIU', DiscountType.USER, patient._id);
  code('PRIETEN', DiscountType.DOCTOR, doctorId);
  code('OFERTA', DiscountType.MARKETING, 'admin');
  code('URMARE', DiscountType.MARKETING, 'admin', { targetQuestionType: 'FOLLOW_UP' });
  code('ALTUIA', DiscountType.REWARD, doctorId);

  await expect(canUse('PROPRIU')).rejects.toMatchObject({ error: 'Can not use own code' });
  for (const text of ['URMARE', 'ALTUIA', 'NIMIC']) expect(await canUse(text)).toBe(false);
  expect([await canUse('PRIETEN'), await canUse('OFERTA')]).toEqual([true, true]);
  expect(await patient.client.call('getNewPrice', 'OFERTA', 90)).toBe(67.5);

  const { questionId, mobilpay } = await ask({ promoCode: 'OFERTA', benefitDiscount: true });
  expect(stored(questionId)).toMatchObject({ type: { price: 45 }, discountProperties: { oldPrice: 60 } });
  await payOnPage(mobilpay!, 'approve');
  await expect(canUse('OFERTA')).rejects.toMatchObject({ error: 'Cod folosit' });
  await expect(canUse('PRIETEN')).rejects.toMatchObject({ error: 'Can not use referral code' });
});

test("on a doctor's practice page, only this doctor's discount codes work", async () => {
  const profile = platform.data.users.get(doctorId)!.doctorProfile!;
  const discountCodes = [{ code: 'CABINET', discount: 0.2, active: true }];
  const practice = { enabled: true, status: true, basePrice: 50, discountCodes };
  platform.data.users.update(doctorId, { doctorProfile: { ...profile, virtualPractice: practice } });
  const inPractice = { isVirtualPractice: true, priority: true };

  const { questionId, mobilpay } = await ask({ ...inPractice, promoCode: 'CABINET' });
  expect(stored(questionId).type).toMatchObject({ price: 40, isForVirtualPractice: true });
  await payOnPage(mobilpay!, 'approve');
  const [used] = platform.data.users.get(doctorId)!.doctorProfile!.virtualPractice!.discountCodes!;
  expect(used!.usages).toHaveLength(1);

  const free = await ask({ ...inPractice, userCredits: 100 });
  expect(stored(free.questionId).type).toMatchObject({ price: 0, doctorFee: 35 });

  // A code from the platform doesn't work in a practice, where the doctor sets the prices.
  const gift = { discountType: DiscountType.ADMIN, targetUserId: patient._id, targetDoctorId: doctorId };
  platform.data.codes.insert({
    ...{ ...gift, code: 'CADOU', active: true, ownerId: 'admin' },
    ...{ valueType: ValueType.PERCENTAGE, value: 100 },
  });
  await expect(ask({ ...inPractice, promoCode: 'CADOU' })).rejects.toBeDefined();
  expect(stored((await ask({ promoCode: 'CADOU' })).questionId).type!.price).toBe(0);
});

test('a follow-up to a colleague costs what the patient has read, even if the colleague opens a practice meanwhile', async () => {
  const colleague = platform.data.users.get(doctorId)!;
  const virtualPractice = { enabled: true, status: true, basePrice: 200 };
  platform.data.users.update(doctorId, {
    doctorProfile: { ...colleague.doctorProfile!, virtualPractice },
  });
  const answered = {
    owner: patient._id,
    type: { isForVirtualPractice: true },
    answers: [{ doctorId, createdAt: new Date() }],
    updatedAt: new Date(),
  };
  const { questions } = platform.data;
  const first = questions.insert({ ...answered, chosenDoctor: 'another doctor' })._id;
  const clarification = { chosenDoctor: doctorId, isFreeClarification: true, parentId: first };
  for (const parent of [first, questions.insert({ ...answered, ...clarification })._id]) {
    const { questionId } = await ask({ isFollowUp: true }, { parent });
    expect(stored(questionId).type!.price).toBe(25);
  }
});

test("a phone consultation on a doctor's practice page costs the price that the doctor has set", async () => {
  const profile = platform.data.users.get(doctorId)!.doctorProfile!;
  const remoteConsultation = { phoneCall: { enabled: true, price: 80, duration: 15 }, videoCall: {} };
  platform.data.users.update(doctorId, {
    doctorProfile: { ...profile, virtualPractice: { enabled: true, status: true, remoteConsultation } },
  });
  const consultationDates = [{ date: '24.12.2100', hour: '09', minute: '30' }];
  const request = (voiceOrVideo: 'voice' | 'video', isVirtualPractice = true) =>
    patient.client.call(
      'createQuestion',
      {
        ...asker,
        isVirtualPractice,
        voiceOrVideo,
        phone: '0700 000 000',
        consultationDates,
        timezone: 'Europe/Bucharest',
      },
      ...([doctorId, null, null, platform.rootUrl, null, false, userEnv] as const),
    );
  await expect(request('video')).rejects.toBeDefined();
  await request('video', false);
  expect(stored(latestId()).type!.price).toBe(125);

  const { mobilpay } = await request('voice');
  const questionId = latestId();
  await payOnPage(mobilpay!, 'approve');
  expect(stored(questionId)).toMatchObject({
    type: { price: 80, isForVirtualPractice: true },
    remoteConsultation: {
      maxDuration: 15,
      consultationDates,
    },
    assignedDoctors: [{ doctorId }],
  });
});
