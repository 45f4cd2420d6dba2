/*
 * Runs a local platform through a long story of questions, payments and reminders, and checks
 * which mail each person gets, in which language, order and with which link. The test first wraps
 * the message writers in spies that note every text they produce. `tellEverything` then acts as
 * patient, doctors and administrator while moving a fake clock, and `mailsSent` turns the outbox
 * into short lines to compare with the expected list. The steps share one platform and one clock,
 * so changing a step or a waiting time also changes the mails that come after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { QuestionForm } from '../../model/records/question-form';
import type { User } from '../../model/records/user';
import { DAY, HOUR } from '../../model/tables/durations';
import { FlagTypes } from '../../model/tables/feature-flags';
import { ScheduledEventType } from '../../model/tables/scheduled-events';
import { freePort, signedIn, TestClient } from '../ddp/test-client';
import { finishCardPayment } from '../http/card-payment';
import { createPlatform, LocalPlatform } from '../platform';
import { asker, blankForm, userEnv } from '../questions/blank-form';
import { recordPayment } from '../questions/payment';
import { runDueEvents, runEvent } from '../scheduled-events/events';
import { questionMessages, userMessages } from './messages';

let platform: LocalPlatform;
let now: Date;

beforeEach(async () => {
  // `pass` moves the clock on by weeks, so each test has to start it anew: the days in the
  // expected list are counted from 1 June.
  now = new Date('2026-06-01T09:00Z');
  // The platform gets a function that reads the variable, not a fixed date, so assigning `now`
  // later moves the platform's clock too.
  platform = createPlatform({ port: await freePort(), clientFolder: 'dist/client', now: () => now });
  await platform.start();
  for (const { label } of [FlagTypes.PAYMENT, FlagTypes.SCHEDULED_EVENTS, FlagTypes.NUDGE]) {
    platform.data.flags.insert({ label, active: true });
  }
});
afterEach(async () => {
  // The message tables are module constants that outlive a test. Without this, the second language
  // would find the spies of the first and take them for the original writers.
  vi.restoreAllMocks();
  await platform.stop();
});

type Person = Awaited<ReturnType<typeof signedIn>>;
/**
 * Users can turn off these two topics. With both agreed to, reminders, invitations and surveys
 * reach the outbox.
 */
const consents = { marketingCommunicationOptions: ['account' as const, 'marketing' as const] };
/**
 * `account` is spread last, so it can override the defaults. The address is a bare word such as
 * `ana`, which then serves as the person's name in the expected list.
 */
const person = (address: string, account: Partial<User>) =>
  signedIn(platform, { emails: [{ address }], ...consents, ...account });

/**
 * The duration of 20 minutes shows in the expected list: a phone consultation agreed for 10:00
 * ends at 10:20, while video meetings booked with `slot` last half an hour.
 */
const practice = {
  enabled: true,
  status: true,
  basePrice: 50,
  followupPrice: 30,
  remoteConsultation: {
    phoneCall: { enabled: true, price: 80, duration: 20 },
    videoCall: { enabled: true, price: 90, duration: 20 },
  },
};
const doctor = (address: string, lastName: string) =>
  person(address, {
    roles: ['doctor'],
    doctorProfile: {
      ...{ prefix: 'Dr.', firstName: 'Ana', lastName, category: 'Cardiologie', verified: true },
      ...{ status: 'green', videoMeeting: true, virtualPractice: practice },
    },
  });

/** Returns half an hour of a day in June. `hour` is Romanian time. */
const slot = (day: number, hour: number) => {
  // Months count from zero, so 5 is June, and Romania is three hours ahead of UTC in summer.
  // `slot(3, 10)` starts on 3 June at 07:00 UTC and ends at 07:30, and its `date` is midnight UTC
  // of that day.
  const startingTime = new Date(Date.UTC(2026, 5, day, hour - 3));
  return {
    date: new Date(Date.UTC(2026, 5, day)),
    interval: { startingTime, endingTime: new Date(startingTime.getTime() + HOUR / 2) },
  };
};
/**
 * Gives the parts of a consultation time as text, already in Romanian time: `time(6, '10')` is
 * `06.06.2026`, `10`, `00`.
 */
const time = (day: number, hour: string) => ({
  date: `${String(day).padStart(2, '0')}.06.2026`,
  hour,
  minute: '00',
});

/** Triggers every message at least once, mostly through the methods that the screens call. */
async function tellEverything(language: string) {
  const admin = await person('admin', { roles: ['admin'] });
  const [ana, dan] = [await doctor('ana', 'Pop'), await doctor('dan', 'Dinu')];
  const patient = await person('patient', {
    roles: ['patient'],
    patientProfile: { firstName: 'Ion', lastName: 'Rusu' },
    language,
  });
  // Both doctors are free from 9:00 to 17:00 Romanian time on 3 and 4 June. That covers the
  // meeting on the 3rd at 10:00, its move to the 4th at 11:00, and Dan taking it over from Ana.
  const schedule = [3, 4].map((day) => ({ ...slot(day, 9), available: true }));
  for (const { _id } of [ana, dan]) {
    const windows = schedule.map(({ date, available, interval: { startingTime } }) => ({
      ...{ date, available },
      intervals: [{ startingTime, endingTime: new Date(startingTime.getTime() + 8 * HOUR) }],
    }));
    platform.data.videoMeetingsSchedules.insert({ _id, schedule: windows });
  }

  // Creates a question without paying for it, so that the payment stories below can decide when
  // the money comes. It takes the last stored question for the new one, so calls must not run at
  // the same time.
  const create = async (form: object, to: Person, parent?: string) => {
    const whole = {
      ...('voiceOrVideo' in form ? asker : blankForm),
      nickname: 'Ion',
      ...form,
    } as QuestionForm;
    await patient.client.call(
      'createQuestion',
      ...([whole, to._id, parent, 0, platform.rootUrl, null, false, userEnv] as const),
    );
    return platform.data.questions.find().at(-1)!._id;
  };
  const ask = async (form: object, to = ana, parent?: string) => {
    const questionId = await create(form, to, parent);
    recordPayment(platform.backend, questionId);
    return questionId;
  };
  // With `asksBack`, the answer is a request for details: the patient gets `clarificationNeeded`
  // instead of `answered`.
  const answer = async (questionId: string, asksBack = false) => {
    await ana.client.call('acceptQuestion', questionId);
    await ana.client.call('answerQuestion', questionId, 'Ceai.', asksBack, false, []);
  };
  // Events run only when this is called, and they see the clock after the whole jump. Two
  // reminders due at different times therefore need two calls.
  const pass = (hours: number) => {
    now = new Date(now.getTime() + hours * HOUR);
    runDueEvents(platform.backend);
  };

  // Nobody is signed in here and there is no user record yet, so the language comes with the
  // connection. The patient above has it in the record instead.
  const visitor = await TestClient.connect(platform.rootUrl, language);
  const profile = { firstName: 'Mia', lastName: 'Pop', profilePicture: null, fbTrackingData: {} };
  await visitor.call('createPatientUser', 'mia@example.org', 'parolă', profile, true);
  await patient.client.call('forgotPassword', { email: 'patient' });

  const { doctorProfile } = dan.record();
  // Dan was created as verified. He has to lose that first, so that the administrator's call
  // really activates the profile.
  platform.data.users.update(dan._id, { doctorProfile: { ...doctorProfile!, verified: false } });
  await admin.client.call('updateDoctorVerifiedStatus', true, dan._id);

  const meeting = await ask({ title: 'Somn', isVideoMeeting: true, videoMeetingDetails: slot(3, 10) });
  const { owner } = platform.data.questions.get(meeting)!;
  const move = slot(4, 11);
  await admin.client.call('updateVideoMeetingTimeSlotInterval', meeting, move, owner!, ana._id);
  // The clock goes from 1 June 09:00 UTC to 3 June 08:00, exactly 24 hours before the moved call,
  // which starts on 4 June at 08:00 UTC. The next 23 hours leave one hour. Each stop brings one
  // `callSoon` to both sides.
  pass(47);
  pass(23);
  await ana.client.call('rejectQuestion', meeting, 'Nu pot.');
  await admin.client.call('assignDoctorToQuestion', dan._id, meeting);
  await admin.client.call('refundQuestion', meeting);

  const request = { isVirtualPractice: true, phone: '0700 000 000', timezone: 'Europe/Bucharest' };
  const consultation = { ...request, consultationDates: [time(6, '10')] };
  // The awaits inside the array run one after the other, as `create` needs. Both consultations
  // will be offered the same single time, so once the patient picks it for the first, Ana is told
  // with `timesGone` that the second has none left.
  const [first, second] = [
    await ask({ ...consultation, voiceOrVideo: 'voice', title: 'Test' }),
    await ask({ ...consultation, voiceOrVideo: 'video', title: 'Efort' }),
  ];
  for (const questionId of [first, second]) {
    await ana.client.call('acceptQuestion', questionId);
    await ana.client.call('sendConsultationDatesToPatient', questionId, [time(6, '10')]);
  }
  await patient.client.call('sendFinalConsultationDate', first, time(6, '10'));
  // The first consultation was already agreed for 6 June at 10:00, so proposing the 7th cancels
  // that time and the patient gets `timesProposedAnew`.
  await ana.client.call('sendConsultationDatesToPatient', first, [time(7, '12')]);

  // Writes an agreed time that has already passed: the clock stands at 4 June, and the call was
  // due on the 3rd at 10:00. New proposals then lead to `timesProposedAfterAll`, and passing the
  // question to Dan leads to `callMissed` and `callPassedOn`.
  const miss = (remoteConsultation = { finalConsultationDate: time(3, '10') }) =>
    platform.data.questions.update(second, { answers: [{ doctorId: ana._id, remoteConsultation }] });
  miss();
  await ana.client.call('sendConsultationDatesToPatient', second, [time(7, '14')]);
  platform.data.questions.update(second, { failedCalls: [] });
  miss();
  await admin.client.call('assignDoctorToQuestion', dan._id, second);
  // The consultations go before the clock jumps by days, so the mails that follow concern only the
  // written question.
  for (const questionId of [first, second]) platform.data.questions.remove(questionId);

  const question = await ask({ title: 'Tuse' });
  await answer(question, true);
  pass(12 * 24);
  const clarification = await ask({ title: 'Tuse', isFreeClarification: true }, ana, question);
  // The doctor leaves the clarification unanswered: `late` is expected after 73 hours and
  // `stillWaiting` after 97.
  pass(73);
  pass(24);
  await answer(clarification);
  await ana.client.call('editAnswer', clarification, 0, 'Ceai. Și somn.', [], true);
  await patient.client.call('userFeedbackThumbs', true, 0, clarification, false);
  await admin.client.call('toggleThumbApproval', clarification, ana._id, true, 0);
  pass(12 * 24);
  const followUp = await ask({ title: 'Tuse' }, ana, clarification);
  await admin.client.call('markQuestionAsEnded', followUp);

  // `begin` runs before the first await, so the order exists before anything in `meanwhile` is
  // complete. That is how the last case pays for a question that is deleted between the start and
  // the end of the payment.
  const pay = async (questionId: string, meanwhile?: Promise<void>) => {
    const asked = platform.data.questions.get(questionId)!;
    const { data } = platform.services.cardProcessor.begin(asked, platform.rootUrl);
    await meanwhile;
    finishCardPayment(platform.backend, platform.services.cardProcessor.order(data)!);
  };
  const paidTwice = await create({ title: 'Febră' }, ana);
  await pay(paidTwice);
  await pay(paidTwice);
  const paidTooLate = await create({ title: 'Gripă' }, ana);
  // The credits change after the question was created and before it is paid, and the expected
  // outcome is `paidTooLate`.
  platform.data.questions.update(paidTooLate, { credits: 10 });
  await pay(paidTooLate);
  const deleted = await create({ title: 'Gripă' }, ana);
  await pay(deleted, admin.client.call('deleteQuestion', deleted));

  platform.data.questions.find().forEach(({ _id }) => platform.data.questions.remove(_id));
  const run = (type: ScheduledEventType) => {
    const event = { properties: { type, doctorId: ana._id, document: 'permit' }, createdBy: patient._id };
    runEvent(platform.backend, platform.data.scheduledEvents.insert(event));
  };
  for (const type of [
    ScheduledEventType.FIRST_QUESTION_NOTIFICATION,
    ScheduledEventType.PROMOTERS_REFERRAL_NOTIFICATION,
    ScheduledEventType.SURVEY_NOTIFICATION,
    ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION,
  ]) {
    run(type);
  }
  // The same event ran above with no expiry date on record and gave `documentExpiring`. A date one
  // day in the past makes it give `documentExpired`.
  const expired = { documents: { permit: { expiryDate: new Date(now.getTime() - DAY) } } };
  platform.data.users.update(ana._id, { doctorProfile: { ...ana.record().doctorProfile!, ...expired } });
  run(ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION);
}

/**
 * The spread copies only the outer level, so `table[name]` is the same object that the platform
 * uses. Spies set through this table therefore take effect there.
 */
const table = { ...questionMessages, ...userMessages };
type Name = keyof typeof table;
const names = Object.keys(table) as Name[];

/**
 * Keeps the mails whose text came from a noted writer and puts them in the order of sending. Each
 * becomes a line such as `ana ro:callAgreed conversations 3 10:00 10:30`: recipient, language and
 * name of the message, first part of the link's path, then the facts found in the text.
 */
function mailsSent(written: ReadonlyMap<string, string>): string[] {
  const { rootUrl, services } = platform;
  return services.outbox.messages
    .filter(({ channel, text }) => channel === 'email' && written.has(text))
    .reverse()
    .map(({ to, text, link, preferences }) => {
      // Links in English e-mails set the language, because they may be opened on another device.
      const language = written.get(text)!.startsWith('en') ? '?lang=en' : '';
      expect(preferences).toBe(`${rootUrl}profile/marketing-communication${language}`);
      const { pathname, search } = new URL(link!);
      expect(search).toBe(language);
      const [, page] = pathname.split('/');
      // Finds days, hours and sums in either language. July is needed too, because by the
      // `expiring` mail the clock has reached 2 July.
      const facts = text.match(/\d+(?= iun| iul| Jun| Jul)|\d\d:\d\d|\d+ lei/g) ?? [];
      return [to.split('@')[0], written.get(text), page, ...facts].join(' ');
    });
}

test.each(['ro', 'en'])('each message is sent in the language of its recipient (%s)', async (language) => {
  const written = new Map<string, string>();
  for (const name of names) {
    for (const code of ['ro', 'en'] as const) {
      // Must be read before the spy is set, or the new implementation would call itself. Messages
      // for doctors have no `en` and are skipped.
      const words = table[name][code] as ((about: object) => readonly [string, string]) | undefined;
      if (!words) continue;
      vi.spyOn(table[name], code).mockImplementation((about: object) => {
        const message = words(about);
        // The outbox shows texts but not message names, so the text is the key. Two messages with
        // the same wording would be taken for one.
        written.set(message[1], `${code}:${name}`);
        return message;
      });
    }
  }
  await tellEverything(language);
  // `own` stands for the language of the run. Lines for doctors say `ro` outright, as they stay
  // Romanian in both runs.
  const own = (lines: string) => lines.replaceAll('own:', `${language}:`).trim().split(/\n\s*/);
  expect(mailsSent(written)).toEqual(
    own(`
      mia own:confirmAddress verify-mail
      mia own:welcome doctors
      patient own:resetPassword reset-password
      dan ro:profileActivated profile
      patient own:callAgreed conversations 3 10:00 10:30
      ana ro:callAgreed conversations 3 10:00 10:30
      patient own:callMoved conversations 4 11:00 11:30
      ana ro:callMoved conversations 4 11:00 11:30
      patient own:callSoon conversations 4 11:00 11:30
      ana ro:callSoon conversations 4 11:00 11:30
      patient own:callSoon conversations 4 11:00 11:30
      ana ro:callSoon conversations 4 11:00 11:30
      ana ro:callOff conversations 4 11:00 11:30
      patient own:callWithoutDoctor conversations 4 11:00 11:30
      patient own:callAgreed conversations 4 11:00 11:30
      dan ro:callAgreed conversations 4 11:00 11:30
      patient own:callOff conversations 4 11:00 11:30
      dan ro:callOff conversations 4 11:00 11:30
      patient own:refunded conversations 200 lei
      ana ro:consultationRequested conversations
      ana ro:consultationRequested conversations
      patient own:timesProposed conversations
      patient own:timesProposed conversations
      patient own:callAgreed conversations 6 10:00 10:20
      ana ro:callAgreed conversations 6 10:00 10:20
      ana ro:timesGone conversations
      patient own:timesProposedAnew conversations 6 10:00 10:20
      patient own:timesProposedAfterAll conversations 3 10:00 10:20
      patient own:callMissed conversations 3 10:00 10:20
      ana ro:callPassedOn conversations 3 10:00 10:20
      dan ro:consultationRequested conversations
      ana ro:asked conversations
      patient own:clarificationNeeded conversations
      patient own:clarificationAwaited conversations
      ana ro:clarified conversations
      ana ro:late conversations
      ana ro:stillWaiting conversations
      patient own:answered conversations
      patient own:answerCompleted conversations
      ana ro:thanked conversations
      patient own:expiring conversations 4 24:00
      ana ro:followUpAsked conversations
      ana ro:answerNotNeeded conversations
      patient own:endedUnanswered help 25 lei
      ana ro:asked conversations
      patient own:paidTwice conversations 60 lei
      patient own:paidTooLate conversations 60 lei
      patient own:paidAfterEnd help 60 lei
      patient own:firstQuestion doctors
      patient own:inviteFriends profile
      patient own:survey help
      ana ro:documentExpiring profile
      ana ro:documentExpired profile`),
  );
  // This looks at the texts written for any channel, so a new message that the story doesn't
  // trigger fails here by name.
  const told = new Set([...written.values()].map((message) => message.split(':')[1]));
  expect(names.filter((name) => !told.has(name))).toEqual([]);
});
