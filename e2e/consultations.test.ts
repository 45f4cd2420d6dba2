/*
 * Drives remote consultations in real browser pages, from booking and paying, through agreeing or
 * moving a time and editing a doctor's hours, to joining and leaving a video call. The platform
 * runs in the same process as the tests, so a test can write records to `platform.data` or swap a
 * function in `platform.methods`, and then expect an open page to react without a reload. Pages in
 * separate browser contexts play the patient, the doctor or the admin, and the question's shared
 * title or its id connects what they see with the stored record. Browser stubs, permissions and
 * routes have to be set before the page action that depends on them. Where a value is read
 * straight from the platform, the test first waits for a sign on the page, or polls, because
 * saving happens asynchronously.
 */
import type { Browser, Page, Route } from '@playwright/test';
import type { Question } from '../model/records/question';
import { formatTime, HOME_ZONE, momentOf, readClock } from '../model/rules/time-zones';
import { DAY, HOUR, MINUTE } from '../model/tables/durations';
import { PlatformError } from '../model/ddp/messages';
import { FlagTypes } from '../model/tables/feature-flags';
import { MobilpayErrorCode } from '../model/tables/payment-results';
import { demoId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import {
  button,
  callsOf,
  changeDoctor,
  changePatient,
  delayCalls,
  describePatient,
  openDialog,
  expect,
  clickInDialog,
  holdBack,
  impersonate,
  nextFrame,
  prepareOffline,
  screens,
  test,
  userOf,
} from './fixtures';
import { tabTo } from './input-methods';

/**
 * Links a question created through the form to its record: the form is filled with this title,
 * `asked` searches for it, and the list of conversations is filtered by it. Tests that insert a
 * question directly use it too.
 */
const TITLE = 'Palpitații seara';
const NEW_YORK = 'America/New_York';
/**
 * Just the start of the sentence, because `getByText` with a string matches a part of the text.
 * The tests for phone calls and for video calls share it.
 */
const missedCallAdvice = 'Dacă consultația nu a avut loc, te rugăm să contactezi';
/**
 * Gives an array of the matches at the moment of the call, so a test can check how many questions
 * exist as well as read the first. It doesn't wait: call it after the page has shown that the
 * question is stored, or inside `expect.poll`.
 */
const asked = ({ data }: LocalPlatform) => data.questions.find(({ title }) => title === TITLE);

/** Opens a page for a patient in New York, whose device's clock is two hours slow. */
async function newYorker(browser: Browser, { rootUrl }: LocalPlatform): Promise<Page> {
  // A context of its own keeps the patient's session apart from that of the `page` fixture, so
  // both can be signed in at once. The language stays Romanian, because the tests find buttons by
  // their Romanian names; only the time zone is foreign.
  const context = await browser.newContext({
    baseURL: rootUrl,
    locale: 'ro-RO',
    timezoneId: NEW_YORK,
    permissions: ['camera', 'microphone'],
  });
  // An init script runs in each new document before the page's own scripts, so the app can't read
  // the unshifted `Date.now` first. The shift is 7,200,000 ms, or two hours: at 12:00 the page
  // reads 10:00.
  await context.addInitScript(() => {
    // Keeps the original function, because the replacement calls it. Calling `Date.now()` inside
    // the replacement would recurse without end.
    const { now } = Date;
    Date.now = () => now() - 7_200_000;
  });
  return context.newPage();
}

test('a patient abroad books and joins a video call', async ({ browser, page: doctor, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  changePatient(platform, { myDoctors: [] });
  // Starts from an empty schedule, so that the hours ticked below are the doctor's whole offer and
  // the patient's calendar can be compared with an exact list of slots.
  platform.data.videoMeetingsSchedules.update(doctorId, { schedule: [] });

  await signIn('doctor', doctor);
  await doctor.goto('/profile/video-meetings-schedule');
  // `nth` counts from zero, so this is the fourth item of the accordion. The locator is evaluated
  // anew at each use, and therefore still works after the item is closed and opened again.
  const nextWeek = doctor.locator('sm-accordion-item').nth(3);
  await nextWeek.getByRole('heading').click();
  await nextWeek.getByRole('checkbox').first().check();
  // Deleting the interval also removes the button that was just clicked. Focus has to move to the
  // heading, or a keyboard user would lose their place.
  await nextWeek.getByRole('button', { name: 'Șterge intervalul' }).click();
  await expect(nextWeek.getByRole('heading')).toBeFocused();
  await nextWeek.getByRole('checkbox').first().check();
  await nextWeek.getByLabel('De la').selectOption('10:00');
  // An end at 09:00 lies before the start at 10:00, so the interval is invalid. The error must
  // show beside the fields, and also in the summary once the item is closed, because the fields
  // are then out of sight.
  await nextWeek.getByLabel('Până la').selectOption('09:00');
  await expect(nextWeek.getByRole('alert')).toContainText('Alege un interval de timp final mai mare');
  await nextWeek.getByRole('heading').click();
  await expect(nextWeek.locator('summary')).toContainText('oprește salvarea');
  // Leaving with an invalid interval opens a dialog instead of dropping the change. “Corectează”
  // returns to the page, where the item is still closed and has to be opened again to reach the
  // fields.
  await doctor.getByRole('link', { name: 'Înapoi' }).click();
  await clickInDialog(doctor, 'Corectează');
  await nextWeek.getByRole('heading').click();
  // From 10:00 to 10:30 there is room for one slot, which is why the patient's calendar must show
  // exactly one button.
  await nextWeek.getByLabel('Până la').selectOption('10:30');
  // Leaving the page right after a change still saves the change.
  await doctor.getByRole('link', { name: 'Înapoi' }).click();
  await expect(doctor.getByText('Programul a fost salvat.')).toBeVisible();

  // The doctor uses the context of the `page` fixture, so the permissions granted to the patient's
  // own context don't reach it.
  await doctor.context().grantPermissions(['camera', 'microphone']);
  const patient = await newYorker(browser, platform);
  await signIn('patient', patient);
  await patient.goto(`/doctors/${doctorId}`);
  await patient.getByRole('button', { name: 'Consultație video', exact: true }).click();
  const slots = patient.locator('video-meeting-calendar .times').getByRole('button');
  // The stored schedule can also hold entries that aren't available, so the first available day is
  // the one ticked above.
  const [day] = platform.data.videoMeetingsSchedules
    .get(doctorId)!
    .schedule!.filter(({ available }) => available);
  // The expected hour is computed from the stored moment instead of being written out, because the
  // gap between the two zones varies. 10:00 in Romania is 03:00 in New York while the gap is seven
  // hours, but 04:00 in the weeks when only one of the two countries has changed its clocks.
  const hourAbroad = formatTime(day!.intervals[0]!.startingTime, NEW_YORK);
  await expect(slots).toHaveText([hourAbroad]);
  await slots.click();
  await clickInDialog(patient, 'Continuă');
  await describePatient(patient, TITLE);
  await clickInDialog(patient, 'Continuă');
  // The note is for people outside the home zone. It has to appear for the patient and be absent
  // for the doctor, whose own time is already the Romanian one.
  const homeTime = 'la tine (ora României: 10:00)';
  await expect(openDialog(patient)).toContainText(`${hourAbroad} ${homeTime}`);
  await clickInDialog(patient, 'Plătește');
  await button(patient, 'Aprobă plata').click();
  // Reaching the conversation is the sign that the question is stored. `asked` doesn't wait, so
  // reading the record earlier could find nothing.
  await patient.waitForURL(/\/conversations\//);

  // The cast affects types alone. If no question were stored, destructuring `undefined` would
  // throw here and end the test.
  const [{ _id, videoMeetingDetails }] = asked(platform) as [ReturnType<typeof asked>[number]];
  // Checks the same meeting from both sides, on the conversation and in the list: the patient sees
  // the New York hour with the Romanian note, and the doctor sees 10:00 without it.
  for (const [page, hour] of [
    [patient, hourAbroad],
    [doctor, '10:00'],
  ] as const) {
    await page.goto(`/conversations/${_id}`);
    await expect(page.locator('question-bubble .meeting')).toContainText(`${hour} - `);
    await expect(page.getByText(homeTime)).toHaveCount(page === patient ? 1 : 0);
    await page.goto('/conversations');
    await expect(page.getByRole('listitem').filter({ hasText: TITLE })).toContainText(hour);
    await expect(page.getByText(homeTime)).toHaveCount(page === patient ? 1 : 0);
  }

  // Moves the booked meeting to the present instead of waiting for next week: it began one minute
  // ago (60,000 ms) and ends in thirty (1,800,000 ms). The spread keeps the other details, among
  // them the room name that the URL check below relies on.
  const now = Date.now();
  const interval = { startingTime: new Date(now - 60_000), endingTime: new Date(now + 1_800_000) };
  platform.data.questions.update(_id, { videoMeetingDetails: { ...videoMeetingDetails!, interval } });
  // Frame locators look up the frame at each use, so they can be made before the call pages are
  // open and stay valid after later navigations. Index 0 is the patient's call and index 1 the
  // doctor's.
  const calls = [patient, doctor].map((page) => page.frameLocator('iframe'));
  // Fails the first load of the video library on the patient's page alone. With `times: 1` the
  // route then stops matching, so “Încearcă din nou” can load it, while the doctor's page shows
  // the ordinary path.
  await patient.route('**/video-call/client.js', (route) => route.abort(), { times: 1 });
  for (const [index, page] of [patient, doctor].entries()) {
    await page.goto(`/conversations/${_id}`);
    await page.getByRole('button', { name: 'Alătură-te Consultației Video' }).click();
    await expect(page).toHaveURL(new RegExp(`/video-meeting/${videoMeetingDetails!.dailyCoRoomName}`));
    // The page offers its own “Leave” button until the person has entered the call, and hides it
    // afterwards. Its visibility therefore tells on which side of that step the page is.
    await expect(page.getByRole('button', { name: 'Leave' })).toBeVisible();
    if (page === patient) await page.getByRole('button', { name: 'Încearcă din nou' }).click();
    await calls[index]!.getByRole('button', { name: 'Intră în apel' }).click();
    await expect(page.getByRole('button', { name: 'Leave' })).toBeHidden();
  }

  // "Back" opens a dialog, which stays open when the doctor leaves the call.
  await doctor.evaluate(() => history.back());
  await expect(openDialog(doctor)).toBeVisible();
  // Sends the event straight to the element. An ordinary Playwright click first waits until the
  // element can receive the pointer, and the open dialog may cover it.
  await calls[1]!.locator('#leave').dispatchEvent('click');
  await expect(doctor).toHaveURL(`/conversations/${_id}`);

  // Tries the ways out of a running call in turn: a link in the app, one step back, and two steps
  // back. After each “Anulează” the frame must still say that the patient is in the call, which
  // shows that the call wasn't reloaded behind the dialog.
  const elsewhere = patient.getByRole('link', { name: 'Doctori', exact: true });
  await elsewhere.click();
  await expect(openDialog(patient)).toContainText('Ești sigur că vrei să părăsești consultația video?');
  await clickInDialog(patient, 'Anulează');
  await expect(calls[0]!.getByText('Ești în apel.')).toBeVisible();
  await patient.evaluate(() => history.back());
  await clickInDialog(patient, 'Anulează');
  await expect(patient).toHaveURL(/\/video-meeting\//);
  await expect(calls[0]!.getByText('Ești în apel.')).toBeVisible();
  // The first "back" opens the page's own dialog, and the second opens the browser's.
  await patient.evaluate(() => history.back());
  await expect(openDialog(patient)).toBeVisible();
  // Starts waiting before the step that opens the browser's dialog, so the event can't be missed.
  // While something listens for dialogs, Playwright doesn't dismiss them by itself, so the test
  // has to, or the page would stay blocked.
  const isAsked = patient.waitForEvent('dialog');
  await patient.evaluate(() => history.back());
  await (await isAsked).dismiss();
  // Dismissing the browser's dialog leaves the page's own dialog open, so that one needs its own
  // answer.
  await clickInDialog(patient, 'Anulează');
  await expect(patient).toHaveURL(/\/video-meeting\//);
  await expect(calls[0]!.getByText('Ești în apel.')).toBeVisible();
  // This time the patient confirms. The link's original target must open, and no dialog may be
  // left over on the new page.
  await elsewhere.click();
  await clickInDialog(patient, 'Părăsește consultația');
  await expect(patient).toHaveURL(/\/doctors\/overview/);
  await expect(openDialog(patient)).toHaveCount(0);

  // Returning through the history opens the call page afresh, so the patient has to enter the call
  // again before it can be interrupted.
  await patient.evaluate(() => history.back());
  await calls[0]!.getByRole('button', { name: 'Intră în apel' }).click();
  await expect(patient.getByRole('button', { name: 'Leave' })).toBeHidden();
  // Runs inside the call's frame, so `location` and `parent` are the frame's own and the message
  // reaches the page from there. The `emb` parameter of the frame's address is sent back as
  // `callClientId`, which ties the error to this particular call.
  await calls[0]!.locator('body').evaluate(() => {
    const callClientId = new URLSearchParams(location.search).get('emb');
    const error = { type: 'ejected', msg: 'Removed from the call' };
    parent.postMessage({ what: 'iframe-call-message', callClientId, action: 'error', error }, '*');
  });
  // After the error the page shows “Leave” and the retry button again. Retrying has to lead to a
  // new call that waits to be entered, not back into the old one.
  await expect(patient.getByRole('button', { name: 'Leave' })).toBeVisible();
  await patient.getByRole('button', { name: 'Încearcă din nou' }).click();
  await expect(calls[0]!.getByRole('button', { name: 'Intră în apel' })).toBeVisible();
});

/**
 * Loads the doctor's page anew, so it can be called from any page. It returns once the dialog has
 * its title, which lets the caller fill in the form at once.
 */
async function openRequest(page: Page): Promise<void> {
  await page.goto('/dr/ana.padureanu');
  await page.locator('#videoConsultationButton').click();
  await expect(openDialog(page)).toHaveAccessibleName('Cerere de consultație');
}
/**
 * Needs the request dialog to be open, and stops before “Continuă”, so that a caller can still
 * check the price or change the type of call. The day is chosen by its position in the list and
 * not by a date, so the test doesn't go out of date; the time is 10:30 on the patient's own clock.
 */
async function fillRequest(page: Page): Promise<void> {
  await describePatient(page, TITLE);
  await clickInDialog(page, 'Adaugă interval de timp');
  const time = openDialog(page).getByRole('listitem', { name: 'Intervalul 1' });
  await time.getByLabel('dată').selectOption({ index: 3 });
  await time.getByLabel('oră').selectOption('10');
  await time.getByLabel('minut').selectOption('30');
}

test('a patient in New York and a doctor in Romania each see the consultation in their own local time', async ({
  browser,
  page: doctor,
  platform,
  signIn,
}) => {
  const patient = await newYorker(browser, platform);
  await signIn('patient', patient);
  await openRequest(patient);
  await fillRequest(patient);
  await clickInDialog(patient, 'Continuă');
  await clickInDialog(patient, 'Plătește');
  await button(patient, 'Aprobă plata').click();
  await patient.waitForURL(/\/conversations\//);

  // The 10:30 that the patient chose in New York is stored as Romanian time.
  const [{ _id, remoteConsultation }] = asked(platform) as [Question];
  const [proposed] = remoteConsultation!.consultationDates!;
  // Goes through the exact moment instead of adding hours: the stored date and hour are read as
  // Romanian time, and the result is read again in New York. With a gap of seven hours, 10:30
  // there is stored as 17:30.
  expect(readClock(momentOf(proposed!, HOME_ZONE), NEW_YORK)).toMatchObject({ hour: '10', minute: '30' });
  await signIn('doctor', doctor);
  await doctor.goto(`/conversations/${_id}`);
  await button(doctor, 'Acceptă').click();
  const time = doctor.locator('proposed-times').getByRole('listitem');
  // A pattern, because the hour needs to be just a part of the selected option's value. The
  // doctor's form must start from the patient's proposal, already in Romanian time.
  await expect(time.getByLabel('oră')).toHaveValue(new RegExp(proposed!.hour));
  // The doctor answers with 19:00 instead of the proposed hour. The day stays the same, so
  // `agreed` below can reuse the proposal's date and replace just the hour and minute.
  await time.getByLabel('minut').selectOption('00');
  await time.getByLabel('oră').selectOption('19');
  await doctor.getByRole('button', { name: 'Propune intervalele de timp pacientului' }).click();
  await clickInDialog(doctor, 'Propune intervale');
  await patient.locator('video-scheduler').getByRole('button', { name: '19:00, ora României' }).click();
  await patient.getByRole('button', { name: 'Confirmă consultația' }).click();
  const agreed = momentOf({ ...proposed!, hour: '19', minute: '00' }, HOME_ZONE);
  // The patient must see the agreed moment on their own clock, for example 12:00 for 19:00 in
  // Romania when the gap is seven hours.
  const ownTime = `la tine: ${formatTime(agreed, NEW_YORK)}`;
  await expect(openDialog(patient)).toContainText(ownTime);
  await clickInDialog(patient, 'Confirmă');
  await expect(patient.locator('consultation-details')).toContainText(ownTime);
  await expect(patient.locator('patient-feedback')).toHaveCount(0);
  // The doctor's page hasn't been reloaded since the proposal was sent, so this also checks that
  // the patient's confirmation arrives there by itself.
  await expect(doctor.locator('consultation-details')).toContainText('19:00');
  await expect(doctor.locator('consultation-details')).not.toContainText('la tine');
});

test('a doctor can reschedule a consultation', async ({ browser, page: doctor, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // Takes the calendar date in Romania at a distance of whole days from now and combines it with a
  // fixed full hour. Negative numbers give past days: `inDays(-1, '10')` is yesterday at 10:00.
  const inDays = (days: number, hour: string) => {
    const { date } = readClock(new Date(Date.now() + days * 86_400_000), 'Europe/Bucharest');
    return { date, hour, minute: '00' };
  };
  // Builds the part of a question that says a time is agreed: the doctor proposed one time, and
  // the same time is the final one. It goes both into the first insert and into later updates,
  // which is how the test moves the agreed call from the future to the past.
  const agreedOn = (time: ReturnType<typeof inDays>) => ({
    answers: [
      {
        doctorId,
        createdAt: new Date(),
        updatedAt: new Date(),
        remoteConsultation: { consultationDates: [time], finalConsultationDate: time },
      },
    ],
  });
  const { _id } = platform.data.questions.insert({
    owner: userOf(platform, 'patient')._id,
    chosenDoctor: doctorId,
    acceptedBy: doctorId,
    title: TITLE,
    baseId: 'apel',
    index: 0,
    type: { name: 'Cerere consultație telefonică', price: 90, doctorFee: 63 },
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
    updatedAt: new Date(),
    remoteConsultation: { voiceOrVideo: 'voice', phone: '0722 123 456', maxDuration: 20 },
    ...agreedOn(inDays(2, '10')),
  });
  // `browser.newPage` opens the page in a new context, so the patient's session doesn't replace
  // the doctor's.
  const patient = await browser.newPage({ baseURL: platform.rootUrl });
  await signIn('patient', patient);
  await patient.goto(`/conversations/${_id}`);
  await signIn('doctor', doctor);
  await doctor.goto(`/conversations/${_id}`);

  const row = doctor.locator('proposed-times').getByRole('listitem');
  // Adds one row to the doctor's form and fills it in, without sending. The form must already be
  // open. The day is a position in the list of options; the default of 4 differs from the 3 used
  // below for the day of the agreed call.
  const propose = async (hour: string, day = 4) => {
    await doctor.getByRole('button', { name: 'Adaugă interval de timp' }).click();
    // Wait for the new row: the last row may still be the previous one.
    await expect(row.last().getByLabel('dată')).toHaveValue(/null/);
    await row.last().getByLabel('dată').selectOption({ index: day });
    await row.last().getByLabel('oră').selectOption(hour);
    await row.last().getByLabel('minut').selectOption('00');
  };
  await doctor.getByRole('button', { name: 'Propune alte ore' }).click();
  await propose('11');
  // The reload shows that the unsent row is kept outside the page's memory. “Renunță” then has to
  // discard it for good, so opening the form again starts with no rows.
  await doctor.reload();
  await expect(row.getByLabel('oră')).toHaveValue(/11/);
  await doctor.getByRole('button', { name: 'Renunță' }).click();
  await expect(row).toHaveCount(0);
  await doctor.getByRole('button', { name: 'Propune alte ore' }).click();
  await expect(row).toHaveCount(0);
  await propose('11');
  // The form stays open when the question changes.
  platform.data.questions.update(_id, { updatedAt: new Date() });
  // Enters the same day and hour a second time on purpose. The dialog below must list one time,
  // not two.
  await propose('11');
  await doctor.getByRole('button', { name: 'Propune intervalele de timp pacientului' }).click();
  await expect(openDialog(doctor)).toContainText(`${inDays(2, '10').date} 10:00 nu va mai avea loc`);
  await expect(openDialog(doctor).getByRole('listitem')).toHaveCount(1);
  // “Modific” goes back to the form without sending anything: the next row joins those already
  // there, and the patient still sees the agreed consultation.
  await clickInDialog(doctor, 'Modific');
  // Position 3 is the day of the agreed call, so this proposes the agreed time itself, as the last
  // item in the dialog confirms. The warning that the agreed call won't take place has to stay
  // even then.
  await propose('10', 3);
  await doctor.getByRole('button', { name: 'Propune intervalele de timp pacientului' }).click();
  await expect(openDialog(doctor).getByRole('listitem').last()).toHaveText(`${inDays(2, '10').date} 10:00`);
  await expect(openDialog(doctor)).toContainText('nu va mai avea loc');
  await clickInDialog(doctor, 'Modific');
  await expect(patient.locator('consultation-details')).toBeVisible();

  // Moves the agreed call to yesterday while both pages are open. The doctor's button must change
  // its wording without a reload.
  platform.data.questions.update(_id, agreedOn(inDays(-1, '10')));
  await expect(
    doctor.getByRole('button', { name: 'Consultația nu a avut loc? Propune alte ore' }),
  ).toBeVisible();
  await doctor.getByRole('button', { name: 'Consultația nu a avut loc? Propune alte ore' }).click();
  await propose('12');
  await doctor.getByRole('button', { name: 'Propune intervalele de timp pacientului' }).click();
  // After the agreed time has passed, the dialog can't know whether the call was held, so the text
  // depends on it: the doctor is told not to send new times if it was.
  await expect(openDialog(doctor)).toContainText(
    `Dacă apelul din ${inDays(-1, '10').date} 10:00 a avut loc, nu trimite`,
  );
  await clickInDialog(doctor, 'Modific');
  // The advice is meant for the patient alone. It goes away once the patient answers “Da”.
  await expect(patient.getByText(missedCallAdvice)).toBeVisible();
  await expect(doctor.getByText(missedCallAdvice)).toHaveCount(0);
  await button(patient, 'Da').click();
  await expect(patient.getByText(missedCallAdvice)).toHaveCount(0);
  // The assignment is dated now, and so after yesterday's agreed call. Both sides are then told
  // that the consultation didn't take place, and the general advice to the patient must not appear
  // beside that message.
  const assignedDoctors = [{ doctorId, assignedAt: new Date() }];
  platform.data.questions.update(_id, { ...agreedOn(inDays(-1, '10')), assignedDoctors });
  await expect(patient.getByText('Consultația nu a avut loc. Căutăm altă oră și te anunțăm.')).toBeVisible();
  // `exact` is needed to tell the doctor's short message from the patient's, which begins with the
  // same sentence.
  await expect(doctor.getByText('Consultația nu a avut loc.', { exact: true })).toBeVisible();
  await expect(patient.getByText(missedCallAdvice)).toHaveCount(0);
  await doctor.getByRole('button', { name: 'Propune alte ore' }).click();
  await propose('12');
  await doctor.getByRole('button', { name: 'Propune intervalele de timp pacientului' }).click();
  // Unlike “Modific”, this button sends the times. The patient can then choose 12:00, and both
  // pages must show the new agreement.
  await clickInDialog(doctor, 'Propune intervale');
  await patient.locator('video-scheduler').getByRole('button', { name: '12:00' }).click();
  await patient.getByRole('button', { name: 'Confirmă consultația' }).click();
  await clickInDialog(patient, 'Confirmă');
  await expect(patient.locator('consultation-details')).toContainText('12:00');
  await expect(doctor.locator('consultation-details')).toContainText('12:00');
});

test('a colleague who takes over an agreed phone call sees its time', async ({
  browser,
  page: admin,
  platform,
  signIn,
}) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  // Any other verified doctor will do as the one who first agreed the call, as long as it isn't
  // the doctor who signs in later as the colleague.
  const former = platform.data.users.findOne(
    ({ _id, doctorProfile }) => _id !== doctorId && doctorProfile?.verified,
  )!;
  // `readClock` supplies the date in the home zone, and the second spread replaces the current
  // hour and minute. `at(2, '17')` is therefore 17:00 on the day after tomorrow.
  const at = (days: number, hour: string) => ({
    ...readClock(new Date(Date.now() + days * DAY), HOME_ZONE),
    ...{ hour, minute: '00' },
  });
  const agreed = at(2, '17');
  // Stores three different times: the patient asked for 10:00 in three days, and the former doctor
  // offered 12:00 in four days and 17:00 in two, of which the last was agreed. The test below
  // checks which of them reach the colleague's form.
  const { _id } = platform.data.questions.insert({
    owner: userOf(platform, 'patient')._id,
    title: TITLE,
    acceptedBy: former._id,
    assignedDoctors: [{ doctorId: former._id, assignedAt: new Date() }],
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
    remoteConsultation: { voiceOrVideo: 'voice', maxDuration: 25, consultationDates: [at(3, '10')] },
    answers: [
      {
        doctorId: former._id,
        createdAt: new Date(),
        remoteConsultation: { consultationDates: [at(4, '12'), agreed], finalConsultationDate: agreed },
      },
    ],
  });
  await signIn('admin', admin);
  // Searches by id with the filters set to “all”, so that a filter on the list can't hide the
  // question.
  await admin.goto(`/control-panel/questions?assigned=all&answered=all&type=all&search=${_id}`);
  await button(admin, 'Asignează doctori').click();
  await expect(openDialog(admin)).toContainText('el trebuie să propună din nou ora consultației');
  // The text is typed without the diacritic that the option's name contains, so this also checks
  // that the search ignores it.
  await openDialog(admin).getByRole('combobox', { name: 'Alege un doctor' }).fill('padureanu');
  await admin.getByRole('option', { name: /Ana Pădureanu/ }).click();
  // The change happens in the platform's data and not on this page, so it has to be polled. A
  // length of two means that the former doctor stays in the list beside the new one.
  await expect.poll(() => platform.data.questions.get(_id)!.assignedDoctors).toHaveLength(2);

  const colleague = await browser.newPage({ baseURL: platform.rootUrl });
  await signIn('doctor', colleague);
  await colleague.goto(`/conversations/${_id}`);
  // Before accepting, the colleague already sees the agreed time and that it was agreed with
  // another doctor.
  await expect(colleague.locator('consultation')).toHaveText(
    `Ora stabilită de pacient cu acest doctor: ${agreed.date} 17:00`,
  );
  await button(colleague, 'Acceptă').click();
  // The 25 minutes come from the question's `maxDuration`.
  await expect(colleague.locator('consultation-dates-checklist')).toContainText('sunt de 25 minute');
  const hours = colleague.locator('proposed-times').getByLabel('oră');
  // Two of the three stored times are filled in, beginning with the agreed 17:00. Both are marked
  // as times the patient proposed, since the patient is the one who picked them.
  await expect(hours).toHaveCount(2);
  await expect(hours.first()).toHaveValue(/17/);
  await expect(colleague.getByTitle('Interval de timp propus de către pacient')).toHaveCount(2);
  await button(colleague, 'Propune intervalele de timp pacientului').click();
  // The agreement was with the other doctor, so the colleague is told that the patient must choose
  // again. The warning about cancelling one's own agreed call doesn't belong here.
  await expect(openDialog(colleague)).toContainText('Pacientul va trebui să aleagă din nou.');
  await expect(openDialog(colleague)).not.toContainText('nu va mai avea loc');
});

test('a doctor can’t propose booked or past consultation times', async ({ page, platform, signIn }) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  const inDays = (days: number) => ({
    ...readClock(new Date(Date.now() + days * 86_400_000), 'Europe/Bucharest'),
    ...{ hour: '10', minute: '00' },
  });
  // Kept in a variable because two questions are made from it. `as const` keeps `'video'` as a
  // literal type; in a separate object it would widen to `string`.
  const request = {
    owner: userOf(platform, 'patient')._id,
    acceptedBy: doctorId,
    assignedDoctors: [{ doctorId }],
    title: TITLE,
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
    remoteConsultation: { voiceOrVideo: 'voice' as const, consultationDates: [inDays(2), inDays(5)] },
  };
  const { _id } = platform.data.questions.insert(request);
  await signIn('doctor');
  await page.goto(`/conversations/${_id}`);
  const hours = page.locator('proposed-times').getByRole('listitem');
  const propose = page.getByRole('button', { name: 'Propune intervalele de timp pacientului' });
  // Opens the confirmation while both times are still free. The clash is created with the dialog
  // open, so it can be noticed only when the times are sent.
  await propose.click();
  const remoteConsultation = { finalConsultationDate: inDays(5) };
  // A second question now has an agreed time equal to the second proposed one, in five days at
  // 10:00. Sending must be refused, and moving that row to 12:00 removes the clash.
  platform.data.questions.insert({ ...request, answers: [{ doctorId, remoteConsultation }] });
  await clickInDialog(page, 'Propune intervale');
  await expect(page.getByText('Doctorul are deja o consultație la această oră.')).toBeVisible();
  await hours.nth(1).getByLabel('oră').selectOption('12');

  await propose.click();
  // Moves the page's clock three days ahead, again while the dialog is open. The first time, two
  // days away, is now past, while the second, five days away, is still to come, so the error must
  // appear on the first row alone.
  await page.evaluate(() => {
    const { now } = Date;
    Date.now = () => now() + 3 * 86_400_000;
  });
  await clickInDialog(page, 'Propune intervale');
  await expect(hours.nth(0)).toContainText('Alege o oră care nu a trecut încă.');
  await hours.nth(0).getByRole('button', { name: 'Șterge' }).click();
  await propose.click();
  await clickInDialog(page, 'Propune intervale');
  await expect(page.getByText('Date de programare propuse de tine')).toBeVisible();
});

test('a doctor’s schedule keeps the changes made on two devices', async ({ context, platform, signIn }) => {
  const { _id } = userOf(platform, 'doctor');
  platform.data.videoMeetingsSchedules.update(_id, { schedule: [] });
  // Both pages belong to one context and load the empty schedule before any change. Each later
  // change on one of them therefore meets a page that holds an older state.
  const devices = await Promise.all([context.newPage(), context.newPage()]);
  const [first, second] = devices.map((page) => page.locator('sm-accordion-item').nth(3));
  for (const page of devices) {
    await signIn('doctor', page);
    await page.goto('/profile/video-meetings-schedule');
    await page.locator('sm-accordion-item').nth(3).getByRole('heading').click();
  }
  // Turns the stored days into weekday numbers that match the positions of the checkboxes, with
  // Monday as 0. `getUTCDay` gives 1 for Monday and 0 for Sunday, so (1 + 6) % 7 is 0 and (0 + 6)
  // % 7 is 6.
  const offered = () =>
    platform.data.videoMeetingsSchedules
      .get(_id)!
      .schedule.filter(({ available }) => available)
      .map(({ date }) => (date.getUTCDay() + 6) % 7);
  await first!.getByRole('checkbox').nth(0).check();
  await expect.poll(offered).toEqual([0]);
  // The second device loaded the schedule before Monday was ticked. If it stored its own view as a
  // whole, the result would be [1]; the two changes have to be merged into [0, 1].
  await second!.getByRole('checkbox').nth(1).check();
  await expect.poll(offered).toEqual([0, 1]);
  await expect(second!.getByRole('checkbox').nth(0)).toBeChecked();
  // Now the second device removes a day that the first one added. When the first device saves
  // Wednesday next, Monday must not return.
  await second!.getByRole('checkbox').nth(0).uncheck();
  await expect.poll(offered).toEqual([1]);
  await first!.getByRole('checkbox').nth(2).check();
  await expect.poll(offered).toEqual([1, 2]);

  // Hours deleted on the first device don't come back from the second device.
  await first!.getByRole('button', { name: 'Șterge intervalul' }).first().click();
  await expect.poll(offered).toEqual([2]);
  // Stands for the doctor coming back to the second device: the event makes that page notice the
  // deletion without a reload.
  await devices[1]!.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(second!.getByRole('checkbox').nth(1)).not.toBeChecked();
  await second!.getByRole('button', { name: 'Adaugă un interval' }).nth(1).click();
  // One button belongs to the interval that remained and one to the interval just added. A third
  // would mean that the deleted interval had come back.
  await expect(second!.getByRole('button', { name: 'Șterge intervalul' })).toHaveCount(2);
});

test('a doctor who leaves the schedule right after a change saves it once', async ({
  page,
  platform,
  signIn,
}) => {
  const saves = callsOf(page, 'saveVideoMeetingsSchedule');
  await signIn('doctor');
  // Load the next page now, so that the doctor leaves the schedule before the automatic save.
  await page.goto('/profile/overview');
  // Follows a link inside the app instead of loading an address, so the page to return to is
  // already loaded.
  await page.locator('main a[href="/profile/video-meetings-schedule"]').click();
  const week = page.locator('sm-accordion-item').nth(3);
  await week.getByRole('heading').click();
  // Set up once the week is open, so the page has its schedule. Later calls of this method wait
  // for `release()`, which leaves them pending while the doctor goes away and the delay of the
  // automatic save runs out.
  const release = delayCalls(platform, 'getDoctorVideoMeetingsSchedule');
  await week
    .getByRole('checkbox')
    .first()
    .evaluate((checkbox: HTMLElement) => {
      // Both clicks happen in one synchronous script in the page. Two Playwright clicks would
      // leave time between them, in which the automatic save could start.
      checkbox.click();
      document.querySelector<HTMLElement>('.way-back')!.click();
    });
  await expect(page).toHaveURL('/profile/overview');
  // Longer than the delay of the automatic save.
  await page.waitForTimeout(1500);
  release();
  await expect(page.getByText('Programul a fost salvat.')).toBeVisible();
  // Leaving the page and the automatic save both have a reason to save the same change. One call
  // shows that they don't each send it.
  expect(saves).toHaveLength(1);
});

test('the schedule keeps unsaved changes after a disconnect or a server error', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id } = userOf(platform, 'doctor');
  platform.data.videoMeetingsSchedules.update(_id, { schedule: [] });
  const countStored = () =>
    platform.data.videoMeetingsSchedules.get(_id)!.schedule.filter(({ available }) => available).length;
  // Starts recording before the page is opened, so that the count at the end covers the whole
  // visit.
  const saves = callsOf(page, 'saveVideoMeetingsSchedule');
  const whileOffline = await prepareOffline(page);
  await signIn('doctor');
  await page.goto('/profile/video-meetings-schedule');
  const week = page.locator('sm-accordion-item').nth(3);
  await week.getByRole('heading').click();
  const days = week.getByRole('checkbox');
  // Holds back the loading of the schedule, so the first day's change is still on its way when the
  // connection drops.
  const release = delayCalls(platform, 'getDoctorVideoMeetingsSchedule');
  await days.nth(0).check();
  // Longer than the delay of the automatic save.
  await page.waitForTimeout(1500);
  // The second day is ticked while offline. Trying to leave has to open a dialog, because the
  // changes aren't stored yet, and staying must keep them.
  await whileOffline(async () => {
    await days.nth(1).check();
    await page.waitForTimeout(1500);
    await page.locator('.way-back').click();
    await clickInDialog(page, 'Rămâi pe pagină');
  });
  release();
  await expect(page.getByText('Programul a fost salvat.')).toBeVisible();
  // Both days, the one ticked before the disconnect and the one ticked during it, must arrive in a
  // single save.
  expect(countStored()).toBe(2);
  expect(saves).toHaveLength(1);

  // Keeps the real method, so that it can be put back after the simulated failure.
  const save = platform.methods['saveVideoMeetingsSchedule']!;
  // From here each attempt to save fails with an error 500 while the connection itself works. The
  // page must offer a retry, warn on leaving and keep the third day ticked.
  platform.methods['saveVideoMeetingsSchedule'] = () => {
    throw new PlatformError(500);
  };
  await days.nth(2).check();
  const retry = button(page, 'Încearcă din nou');
  await expect(retry).toBeVisible();
  await page.locator('.way-back').click();
  await clickInDialog(page, 'Rămâi pe pagină');
  await expect(days.nth(2)).toBeChecked();
  platform.methods['saveVideoMeetingsSchedule'] = save;
  // Uses the keyboard, because the button disappears after a successful retry. The last line of
  // the test checks that focus has moved to something visible in the main part and isn't lost with
  // the button.
  await retry.press('Enter');
  await expect(retry).toBeHidden();
  expect(countStored()).toBe(3);
  await expect(page.locator('main :focus')).toBeInViewport();
});

test('an impersonation ends only after the doctor’s schedule is saved', async ({
  page,
  platform,
  signIn,
}) => {
  const doctor = userOf(platform, 'doctor');
  platform.data.videoMeetingsSchedules.update(doctor._id, { schedule: [] });
  await signIn('admin');
  await page.goto('/profile/overview');
  await impersonate(page, platform, doctor);
  await page.goto('/profile/video-meetings-schedule');
  // Ticks a day and ends the impersonation in one script, before the automatic save can begin.
  // Clicks made through the DOM also don't require the elements to be visible.
  await page
    .getByRole('checkbox')
    .last()
    .evaluate((checkbox: HTMLElement) => {
      checkbox.click();
      document.querySelector<HTMLElement>('header button:has(.user.secret.icon)')!.click();
    });
  await expect(page.getByText('Impersonarea a fost oprită cu succes')).toBeVisible();
  // Reads the data once, without polling. Since the message says that the impersonation has ended,
  // the change must already be stored under the doctor's account at that moment.
  const { schedule } = platform.data.videoMeetingsSchedules.get(doctor._id)!;
  expect(schedule.filter(({ available }) => available)).toHaveLength(1);
});

test('only doctors abroad see a notice that the schedule uses the device’s time', async ({
  browser,
  page,
  platform,
  signIn,
}) => {
  // Pairs each page with the expected number of notices: one for the browser in New York, none for
  // the default page.
  for (const [doctor, count] of [
    [await newYorker(browser, platform), 1],
    [page, 0],
  ] as const) {
    await signIn('doctor', doctor);
    await doctor.goto('/profile/video-meetings-schedule');
    // Waits until the schedule is drawn. Otherwise the check for zero notices would pass at once
    // on a page that is still empty.
    await expect(doctor.locator('schedule-day').first()).toBeAttached();
    await expect(doctor.getByText(/acum este \d\d:\d\d la tine \(ora României/)).toHaveCount(count);
  }
});

test.describe('A consultation request', () => {
  // Runs this group on a phone-sized touch screen.
  test.use({ viewport: screens.phone, hasTouch: true });

  // Matches the whole text, so that a total of 96 lei can't be confused with another amount or
  // with a longer sentence.
  const total = (page: Page, lei: number) =>
    expect(openDialog(page).getByText(`Total - ${lei} lei`, { exact: true })).toBeVisible();

  // Returns the promise of `signIn`, so Playwright waits for it before each test of the group.
  test.beforeEach(({ signIn }) => signIn('patient'));

  test('the price of a consultation depends on its type and discount code', async ({ page, platform }) => {
    await openRequest(page);
    await describePatient(page, TITLE);
    await clickInDialog(page, 'Continuă');
    // No time has been proposed yet, so “Continuă” must stay on the form and move focus to the
    // message that explains why.
    await expect(
      openDialog(page).getByText('Trebuie să propui doctorului cel puțin un interval'),
    ).toBeFocused();
    await fillRequest(page);
    await total(page, 120);
    await clickInDialog(page, 'Continuă');
    await openDialog(page).getByLabel('Ai un cod promoțional?').fill('inima20');
    await clickInDialog(page, 'Aplică');
    // The code takes off a fifth: 120 lei become 96. For a phone call, which costs 90 lei without
    // the code, the same discount gives 72 below.
    await expect(openDialog(page).locator('price-breakdown')).toContainText('96 lei');

    // Going back from the payment step must keep the code, and changing the type of call must
    // apply it to the new price instead of dropping it.
    await page.goBack();
    await total(page, 96);
    await clickInDialog(page, 'Telefonică');
    await total(page, 72);
    await openDialog(page).getByLabel('numărul tău de telefon').fill('0722 123 456');
    await clickInDialog(page, 'Continuă');
    await expect(openDialog(page).getByText('telefonică', { exact: true })).toBeVisible();
    await clickInDialog(page, 'Plătește');
    await button(page, 'Aprobă plata').click();
    await page.waitForURL(/\/conversations\//);

    const [question] = asked(platform);
    // The record must hold the discounted price and the type chosen last, not the 120 lei and the
    // video call that the patient began with.
    expect(question).toMatchObject({
      type: { price: 72 },
      remoteConsultation: { voiceOrVideo: 'voice', phone: '0722 123 456' },
    });
    expect(question!.remoteConsultation!.consultationDates).toHaveLength(1);
    await openRequest(page);
    // Once a request is sent, its draft is gone and the form opens empty. Compare the test below
    // in which an unsent draft survives.
    await expect(openDialog(page).getByLabel('Localitate')).toHaveValue('');
    // Another request with the same words isn't taken for the first one, even after a reload.
    await fillRequest(page);
    await page.reload();
    await openRequest(page);
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    await expect(button(page, 'Aprobă plata')).toBeVisible();
    // The second question counts although its payment isn't approved yet: it is stored by the time
    // the payment page opens.
    expect(asked(platform)).toHaveLength(2);
  });

  test('a request for a video call can be changed to a phone call', async ({ page, platform }) => {
    const { doctorProfile } = userOf(platform, 'doctor');
    await openRequest(page);
    await fillRequest(page);
    await clickInDialog(page, 'Continuă');
    await expect(openDialog(page).getByRole('button', { name: 'Plătește' })).toBeVisible();
    // Copies the nested objects instead of changing them in place, so the stored doctor changes
    // through `changeDoctor` alone.
    const virtualPractice = { ...doctorProfile!.virtualPractice! };
    virtualPractice.remoteConsultation = {
      ...virtualPractice.remoteConsultation,
      videoCall: { enabled: false },
    };
    // The doctor turns off video calls while the patient is already at the payment step. The
    // dialog must return to the form, where the patient can choose a phone call, and show its
    // price of 90 lei.
    changeDoctor(platform, { virtualPractice });

    await clickInDialog(page, 'Telefonică');
    await openDialog(page).getByLabel('numărul tău de telefon').fill('0722 123 456');
    await total(page, 90);
    await expect(page).toHaveURL(/write-question/);
    await clickInDialog(page, 'Continuă');
    await expect(openDialog(page).getByText('telefonică', { exact: true })).toBeVisible();
  });

  test('the request form keeps the patient’s entries after going back and reloading', async ({ page }) => {
    await openRequest(page);
    await fillRequest(page);
    await clickInDialog(page, 'Telefonică');
    // The dialog has its own step in the history: going back closes it and leaves the doctor's
    // page open.
    await page.goBack();
    await expect(openDialog(page)).toHaveCount(0);
    await expect(page).toHaveURL('/dr/ana.padureanu');

    // The reload clears the page's memory, so the town, the type of call and the hour can reappear
    // only if they were stored in the browser or on the platform.
    await page.reload();
    await openRequest(page);
    await expect(openDialog(page).getByLabel('Localitate')).toHaveValue('Cluj-Napoca');
    await expect(openDialog(page).getByRole('button', { name: 'Telefonică' })).toHaveAttribute(
      'aria-pressed',
      'true',
    );
    await expect(openDialog(page).getByLabel('oră')).toHaveValue(/10/);
    await clickInDialog(page, 'Închide');
    await expect(page).toHaveURL('/dr/ana.padureanu');
  });

  test('“Continuă” doesn’t interrupt the opening of a request that was already sent', async ({
    page,
    platform,
  }) => {
    // Prepared before the page is used, and let go near the end of the test. In between, the page
    // has to cope without the news about the latest question.
    const connection = await holdBack(page, 'latestQuestionId');
    const create = platform.methods['createQuestion']!;
    let store: (() => void) | undefined;
    // Replaces the method with one that waits. The question isn't created when the call arrives,
    // but when the test runs `store`, so the test decides at which moment the record appears.
    platform.methods['createQuestion'] = (...args) =>
      new Promise((resolve) => {
        store = () => resolve(create(...args));
      });
    await openRequest(page);
    await fillRequest(page);
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    // `store` is set as soon as the platform receives the call. Reloading after that point gives a
    // page that has sent the request but lost the answer.
    await expect.poll(() => store).toBeTruthy();
    await page.reload();
    await openRequest(page);
    // The question doesn't exist yet, so the reloaded form still shows the draft.
    await expect(openDialog(page).getByLabel('Localitate')).toHaveValue('Cluj-Napoca');
    store!();
    // The question exists now, but the page hasn't been told which one it is. Until then
    // “Continuă” shows that it is loading, and after the release the page opens the stored
    // conversation by itself.
    await expect(openDialog(page).getByRole('button', { name: 'Continuă' })).toHaveClass(/loading/);
    await connection.release('latestQuestionId');
    await expect(page).toHaveURL(`/conversations/${asked(platform)[0]!._id}`);
  });

  test('going back from the card payment shows the unpaid question', async ({ page, platform }) => {
    // Respond with status 204, so that the browser stays on the page.
    await page.route('**/card-payment', (route) => route.fulfill({ status: 204 }));
    await openRequest(page);
    await fillRequest(page);
    await clickInDialog(page, 'Continuă');
    await clickInDialog(page, 'Plătește');
    await expect.poll(() => asked(platform).length).toBe(1);
    await expect(page).toHaveURL(`/conversations/${asked(platform)[0]!._id}`);
    // Imitates the browser restoring the page from its back/forward cache, where `persisted` is
    // true and scripts don't start again. The page must notice the return and show that the
    // payment wasn't made.
    await page.evaluate(() => dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })));
    await expect(page.getByText('Eroare la plată: Plată neefectuată')).toBeVisible();
    // Returning must lead to the question that already exists and not create a second one.
    expect(asked(platform)).toHaveLength(1);
  });

  test('the form shows an error while payments are turned off', async ({ page, platform }) => {
    await openRequest(page);
    await fillRequest(page);
    await clickInDialog(page, 'Continuă');
    // The form was opened while payments were on, and just the platform's answer changes now. The
    // error therefore has to come when the patient presses “Plătește”, before any question is
    // stored.
    platform.methods['fetchFlagState'] = () => false;
    await clickInDialog(page, 'Plătește');
    await expect(openDialog(page).getByText('Problemă tehnică neprevăzută')).toBeVisible();
    expect(asked(platform)).toEqual([]);
    await clickInDialog(page, 'Anulează');
    await expect(openDialog(page)).toHaveCount(0);

    // Now the flag itself is off in the data, so the form must show the error as soon as it opens,
    // without waiting for the payment step.
    platform.data.flags.update(
      platform.data.flags.findOne(({ label }) => label === FlagTypes.PAYMENT.label)!._id,
      { active: false },
    );
    await openRequest(page);
    await expect(openDialog(page).getByText('Problemă tehnică neprevăzută')).toBeVisible();
  });
});

/**
 * Stores a paid video meeting that can be joined at once: it began a minute ago and ends in thirty
 * minutes. `change` is spread last, so it replaces the defaults, and a key set to `undefined`
 * clears one. Returns the stored question, whose `_id` the callers need for the address.
 */
function beginMeeting(platform: LocalPlatform, change?: Partial<Question>): Question {
  const now = Date.now();
  return platform.data.questions.insert({
    owner: userOf(platform, 'patient')._id,
    title: TITLE,
    isVideoMeeting: true,
    chosenDoctor: userOf(platform, 'doctor')._id,
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED }],
    updatedAt: new Date(),
    videoMeetingDetails: {
      date: new Date(),
      interval: { startingTime: new Date(now - 60_000), endingTime: new Date(now + 1_800_000) },
      url: 'https://example.org/room',
      dailyCoRoomName: 'room',
    },
    ...change,
  });
}

test('a patient can join a video call without a camera', async ({ page, platform, signIn }) => {
  // The reused browser context may still have permissions from another test.
  await page.context().clearPermissions();
  // Replaces the browser's access to devices before the app starts. A request that includes video
  // fails as if another program were using the camera, while one for sound alone gets an empty
  // stream. Inside the function `asked` is the request, not the helper above.
  await page.addInitScript(() => {
    navigator.mediaDevices.getUserMedia = async (asked) => {
      if (asked?.video) throw new DOMException('', 'NotReadableError');
      return new MediaStream();
    };
  });
  await signIn('patient');
  await page.goto(`/conversations/${beginMeeting(platform)._id}`);
  await expect(page.getByRole('alert')).toContainText('sunt folosite de alt program');
  // The stub still refuses video, so trying again changes nothing, and the choice of the
  // microphone alone must remain available.
  await page.getByRole('button', { name: 'Încearcă din nou' }).click();
  await page.getByRole('button', { name: 'Intră doar cu microfonul' }).click();
  await expect(page.getByRole('status')).toContainText(['Alătură-te Consultației Video']);
  await page.getByRole('button', { name: 'Alătură-te Consultației Video' }).click();
  await expect(page.frameLocator('iframe').getByRole('button', { name: 'Intră în apel' })).toBeVisible();
});

test('a patient can join a video call without a microphone', async ({ page, platform, signIn }) => {
  await page.context().clearPermissions();
  await page.addInitScript(() => {
    let isBusy = true;
    navigator.mediaDevices.getUserMedia = async (asked) => {
      // The order of the two checks matters: a request that includes sound reports the missing
      // microphone first. The busy camera comes to light only after the patient chooses to join
      // with the camera alone.
      if (asked?.audio) throw new DOMException('', 'NotFoundError');
      if (isBusy) throw new DOMException('', 'NotReadableError');
      return new MediaStream();
    };
    // The flag lives inside the page, where the test can't set it directly, so an event sent from
    // the test frees the camera.
    addEventListener('free-camera', () => (isBusy = false));
  });
  await signIn('patient');
  await page.goto(`/conversations/${beginMeeting(platform)._id}`);
  const notice = page.getByRole('alert');
  await expect(notice).toContainText('Nu am găsit niciun microfon');
  await page.getByRole('button', { name: 'Intră doar cu camera' }).click();
  await expect(notice).toContainText('sunt folosite de alt program');
  await page.evaluate(() => dispatchEvent(new Event('free-camera')));
  await page.getByRole('button', { name: 'Încearcă din nou' }).click();
  // The choice has to be made a second time, because a retry starts from the full request and
  // meets the missing microphone again.
  await page.getByRole('button', { name: 'Intră doar cu camera' }).click();
  await page.getByRole('button', { name: 'Alătură-te Consultației Video' }).click();
  await expect(page.frameLocator('iframe').getByRole('button', { name: 'Intră în apel' })).toBeVisible();
});

test('a video call continues if the patient refuses the camera after joining with only the microphone', async ({
  page,
  signIn,
}) => {
  await page.context().clearPermissions();
  await page.addInitScript(() => {
    // A promise that stays open until the event arrives, like a permission prompt that the patient
    // hasn't answered. The test thereby refuses the camera after the call has already been opened
    // with the microphone.
    const refusal = new Promise<never>((_resolve, reject) =>
      addEventListener('refuse-camera', () => reject(new DOMException('', 'NotAllowedError'))),
    );
    // Sound alone is granted at once, while a request with video gets the open promise.
    navigator.mediaDevices.getUserMedia = async (asked) => (asked?.video ? refusal : new MediaStream());
    navigator.mediaDevices.enumerateDevices = async () => [{ kind: 'audioinput' } as MediaDeviceInfo];
  });
  await signIn('patient');
  await page.goto('/video-meeting/camera?question=1');
  await page.getByRole('button', { name: 'Intră doar cu microfonul' }).click();
  const join = page.frameLocator('iframe').getByRole('button', { name: 'Intră în apel' });
  await expect(join).toBeVisible();
  await page.evaluate(() => dispatchEvent(new Event('refuse-camera')));
  // Gives the page a chance to draw an alert. Without it, the check for no alerts could pass
  // before the late refusal had any effect.
  await nextFrame(page);
  await expect(page.getByRole('alert')).toHaveCount(0);
  await join.click();
});

test('a patient whose device has a wrong clock can join a video call, and sees the exact time', async ({
  page,
  platform,
  signIn,
}) => {
  await page.context().grantPermissions(['camera', 'microphone']);
  const { _id, videoMeetingDetails } = beginMeeting(platform);
  let isFirst = true;
  // Fails the first HEAD request to the root address and lets later ones, and other methods,
  // through. The join button must stay disabled after that failure and become usable within the
  // ten seconds that the page's clock is moved on.
  await page.route(platform.rootUrl, (route) => {
    if (route.request().method() !== 'HEAD' || !isFirst) return route.fallback();
    isFirst = false;
    return route.abort();
  });
  // Sets the page's clock one hour slow and puts its timers under the test's control, so `runFor`
  // can fire ten seconds of timers without waiting for them. The test's own `Date.now` keeps the
  // real time.
  await page.clock.install({ time: Date.now() - HOUR });
  await signIn('patient');
  await page.goto(`/conversations/${_id}`);
  const join = page.getByRole('button', { name: 'Alătură-te Consultației Video' });
  await expect(join).toBeDisabled();
  await page.clock.runFor(10_000);
  await expect(join).toBeEnabled();
  // The minute can change between this line and the drawing of the page. At 14:59 the pattern
  // accepts both 14:59 and 15:00.
  const [now, soon] = [0, MINUTE].map((later) => formatTime(new Date(Date.now() + later)));
  const exactTime = page.getByText(
    new RegExp(`Ceasul acestui dispozitiv este greșit. Ora exactă: (${now}|${soon})`),
  );
  await expect(exactTime).toBeVisible();

  // Moves the meeting so that it ended `ago` milliseconds before the real present, after lasting
  // an hour. The page is open and has to follow each change.
  const endAt = (ago: number) => {
    const endingTime = new Date(Date.now() - ago);
    const interval = { startingTime: new Date(endingTime.getTime() - HOUR), endingTime };
    platform.data.questions.update(_id, { videoMeetingDetails: { ...videoMeetingDetails!, interval } });
  };
  // An hour after the end there is nothing left to join, but the exact time is still shown; two
  // days after the end it isn't.
  endAt(HOUR);
  await expect(join).toHaveCount(0);
  await expect(exactTime).toBeVisible();
  endAt(2 * DAY);
  await expect(exactTime).toHaveCount(0);
  // Brings the notice back first. Its disappearance below can then be due only to the corrected
  // clock and not to the age of the meeting.
  endAt(HOUR);
  await expect(exactTime).toBeVisible();
  // Correcting the clock doesn't fire timers, so the clock is also run for ten seconds to let the
  // page compare the times again.
  await page.clock.setSystemTime(Date.now());
  await page.clock.runFor(10_000);
  await expect(page.getByText('Ceasul acestui dispozitiv')).toHaveCount(0);
});

test('a patient can’t join a video call that the doctor has refused', async ({ page, platform, signIn }) => {
  await page.context().grantPermissions(['camera', 'microphone']);
  await signIn('patient');
  // An empty list means that the doctor was assigned and has refused. This differs from a question
  // without the list, which other tests here can join.
  await page.goto(`/conversations/${beginMeeting(platform, { assignedDoctors: [] })._id}`);
  await expect(page.getByText('Doctorul nu poate ține consultația.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Alătură-te Consultației Video' })).toBeDisabled();
});

test('refusing a call shows advice only if no time is agreed, or if no other doctor can hold the current call', async ({
  page,
  platform,
  signIn,
}) => {
  const assigned = { doctorId: userOf(platform, 'doctor')._id };
  // The admin's id serves as the second doctor, because the test needs just an id that differs
  // from the doctor's.
  const colleague = { doctorId: userOf(platform, 'admin')._id };
  const time = { date: '01/02/2100', hour: '18', minute: '30' };
  // The `undefined` values clear what `beginMeeting` sets by default, which turns the meeting that
  // is under way into a plain request with proposed times.
  const request: Partial<Question> = {
    isVideoMeeting: undefined,
    videoMeetingDetails: undefined,
    remoteConsultation: { voiceOrVideo: 'video', consultationDates: [time] },
  };
  const agreed = [{ ...colleague, remoteConsultation: { finalConsultationDate: time } }];
  const [otherHours, late] = ['acceptă cererea: apoi poți propune altele', 'pacientul nu mai poate intra'];
  await signIn('doctor');
  // Covers the four combinations: a request without an agreed time, one whose time a colleague has
  // agreed, a current call with no other doctor, and a current call that a colleague can still
  // hold. Where the second element is absent, neither piece of advice may appear.
  const cases: [Partial<Question>, advice?: string][] = [
    [request, otherHours],
    [{ ...request, answers: agreed }],
    [{}, late],
    [{ assignedDoctors: [assigned, colleague] }],
  ];
  for (const [question, advice] of cases) {
    await page.goto(
      `/conversations/${beginMeeting(platform, { assignedDoctors: [assigned], ...question })._id}`,
    );
    await button(page, 'Refuză').click();
    const dialog = openDialog(page);
    // Waits for the dialog's content before counting, since a count of zero would also hold for a
    // dialog that is still empty.
    await expect(dialog).toContainText('Motivul refuzului');
    // Checks both texts in each case: the comparison gives 1 for the expected advice and 0 for the
    // other, and 0 twice when no advice is expected.
    for (const text of [otherHours, late])
      await expect(dialog.getByText(text)).toHaveCount(Number(text === advice));
  }
});

test('when a doctor accepts a video consultation, the button to join stays visible', async ({
  page,
  platform,
  signIn,
}) => {
  await page.setViewportSize(screens.phone);
  await page.context().grantPermissions(['camera', 'microphone']);
  const assignedDoctors = [{ doctorId: userOf(platform, 'doctor')._id }];
  await signIn('doctor');
  await page.goto(`/conversations/${beginMeeting(platform, { assignedDoctors })._id}`);
  await button(page, 'Acceptă').click();
  // Accepting moves focus to the letter, which can scroll a small screen. Waiting for that focus
  // makes sure that the positions below are measured after the jump.
  await expect(page.getByRole('heading', { name: 'Scrisoare medicală' })).toBeFocused();
  const join = (await button(page, 'Alătură-te Consultației Video').boundingBox())!;
  const header = (await page.locator('conversation-header').boundingBox())!;
  // Both boxes are measured from the top of the window. The button's top edge must lie below the
  // header's bottom edge, or the header would cover it.
  expect(join.y).toBeGreaterThan(header.y + header.height);
});

test('by Tab, the caret lands after the first title of a blank letter, and at the end of a request for clarifications', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id: doctorId } = userOf(platform, 'doctor');
  const question = beginMeeting(platform, { acceptedBy: doctorId, assignedDoctors: [{ doctorId }] });
  await page.context().grantPermissions(['camera', 'microphone']);
  await signIn('doctor');
  await page.goto(`/conversations/${question._id}`);
  const letter = page.getByRole('textbox', { name: /^Scrisoare medicală/ });
  await tabTo(letter);
  // Types without clicking, because a click would place the caret itself. The text must land right
  // after the first title and before the line break that follows it.
  await page.keyboard.type(' Tuse');
  await expect(letter).toHaveValue(/^Motivele prezentării: Tuse\n/);

  const { _id } = platform.data.questions.update(demoId('palpitații'), {
    acceptedBy: doctorId,
    assignedDoctors: [{ doctorId, assignedAt: new Date() }],
  })!;
  await page.goto(`/conversations/${_id}`);
  await page.locator('#askForClarificationsButton').click();
  const clarifications = page.getByRole('textbox', { name: /^Clarificări/ });
  await tabTo(clarifications);
  await page.keyboard.type('Ce puls aveți?');
  // The `$` requires the typed words to be the very end of the field, after any text that the
  // request already contains.
  await expect(clarifications).toHaveValue(/Ce puls aveți\?$/);
});

test('after a video consultation, advice about a missed call is visible until the doctor answers', async ({
  page,
  platform,
  signIn,
}) => {
  const { _id, chosenDoctor, videoMeetingDetails } = beginMeeting(platform);
  const advice = page.getByText(missedCallAdvice);
  await page.context().grantPermissions(['camera', 'microphone']);
  await signIn('patient');
  await page.goto(`/conversations/${_id}`);
  // Shows that the conversation is drawn before the absence of the advice is checked.
  await expect(page.getByRole('button', { name: 'Alătură-te Consultației Video' })).toBeVisible();
  await expect(advice).toHaveCount(0);
  // Ends the meeting one minute ago while the page is open, so the advice must appear without a
  // reload.
  const interval = { startingTime: new Date(Date.now() - HOUR), endingTime: new Date(Date.now() - 60_000) };
  platform.data.questions.update(_id, { videoMeetingDetails: { ...videoMeetingDetails!, interval } });
  await expect(advice).toBeVisible();
  const answers = [{ doctorId: chosenDoctor!, answer: 'Ceai.', createdAt: new Date() }];
  platform.data.questions.update(_id, { answers });
  // The answer on the page proves that the update has arrived. Checking for the missing advice
  // comes after it.
  await expect(page.locator('answer-card')).toContainText('Ceai.');
  await expect(advice).toHaveCount(0);
});

// Makes two tests from one body. They share the timeout and differ in what ends it: a click on the
// retry button, or the late arrival of the library.
for (const [when, isRetried] of [
  ['the user retries', true],
  ['the video provider’s library has loaded', false],
] as const) {
  test(`after a timeout, a video call starts when ${when}`, async ({ page, signIn }) => {
    await page.context().grantPermissions(['camera', 'microphone']);
    await signIn('patient');
    await page.clock.install();
    // Uses the promise's `resolve` as the route handler, so the first request for the library is
    // caught and left unanswered. The route applies once, which lets the request made by a retry
    // pass normally.
    const library = new Promise<Route>((resolve) =>
      page.route('**/video-call/client.js', resolve, { times: 1 }),
    );
    await page.goto('/video-meeting/camera?question=1');
    const request = await library;
    // Runs sixteen seconds of the page's timers at once, long enough for the page to offer a
    // retry. The request was awaited first, so the loading has surely begun when the time passes.
    await page.clock.runFor(16_000);
    const retry = page.getByRole('button', { name: 'Încearcă din nou' });
    await expect(retry).toBeVisible();
    // Exactly one of the two happens. In the second case the original request is finally let
    // through, and the call must start without a click.
    await (isRetried ? retry.click() : request.continue());
    await expect(page.frameLocator('iframe').getByRole('button', { name: 'Intră în apel' })).toBeVisible();
  });
}

test('going back twice in a video call doesn’t end the call', async ({ page, platform, signIn }) => {
  await page.context().grantPermissions(['camera', 'microphone']);
  beginMeeting(platform);
  await signIn('patient');
  // Enters through the list and the conversation, so that there are earlier pages of the app in
  // the history to go back to.
  await page.goto('/conversations');
  await page.getByText(TITLE).click();
  await page.getByRole('button', { name: 'Alătură-te Consultației Video' }).click();
  await page.frameLocator('iframe').getByRole('button', { name: 'Intră în apel' }).click();
  await page.evaluate(() => history.back());
  await expect(openDialog(page)).toBeVisible();
  // The second step back must be taken up by the open dialog: it closes, while the address and the
  // call stay as they were.
  await page.evaluate(() => history.back());
  await expect(openDialog(page)).toHaveCount(0);
  await expect(page).toHaveURL(/\/video-meeting\//);
  await expect(page.frameLocator('iframe').getByText('Ești în apel.')).toBeVisible();
});

test('a patient can switch to another video call, and leave it after the conversation failed to open', async ({
  page,
  signIn,
}) => {
  await page.context().grantPermissions(['camera', 'microphone']);
  await signIn('patient');
  await page.goto('/video-meeting/first');
  const call = page.frameLocator('iframe');
  await button(call, 'Intră în apel').click();
  const question = demoId('eczemă');
  // Changes the address inside the running page and announces it as a move through the history.
  // The app must ask before leaving the first call, and a full page load would skip that path.
  await page.evaluate((url) => {
    history.pushState(null, '', url);
    dispatchEvent(new PopStateEvent('popstate'));
  }, `/video-meeting/second?question=${question}`);
  await clickInDialog(page, 'Părăsește consultația');
  // The page stays the same kind of page with another room, so the frame's address is what shows
  // that the call was really replaced.
  await expect(page.locator('iframe')).toHaveAttribute('src', /second/);
  await button(call, 'Intră în apel').click();
  await expect(button(page, 'Leave')).toHaveCount(0);

  // Lets running requests finish, so that going offline affects just the opening of the
  // conversation after the call.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await button(call, 'Părăsește apelul').click();
  // The call is over, but the conversation can't be loaded, so the page has to offer “Leave”
  // again. Once the connection returns, the conversation opens without a click.
  await expect(button(page, 'Leave')).toBeVisible();
  await page.context().setOffline(false);
  await expect(page).toHaveURL(`/conversations/${question}`);
});

test('a video call is fully visible in a low window, because the banner about notifications is hidden', async ({
  page,
  platform,
  signIn,
}) => {
  await page.setViewportSize({ width: 780, height: 350 });
  await page.context().grantPermissions(['camera', 'microphone']);
  // With no communication options chosen, the banner is part of this page. The check below asks
  // only that it is attached, not that it can be seen.
  platform.data.users.update(userOf(platform, 'patient')._id, { marketingCommunicationOptions: [] });
  await signIn('patient');
  await page.goto('/video-meeting/camera?question=1');
  await expect(page.locator('consent-banner')).toBeAttached();
  // A ratio of 1 means that the whole frame must fit in the window, which is just 350 pixels high.
  await expect(page.locator('iframe')).toBeInViewport({ ratio: 1 });
});
