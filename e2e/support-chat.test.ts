/*
 * Plays support chats between users and agents, often with a page for each side, and compares what
 * both see with the platform's stored data. `pageOf` gives the second person a separate session,
 * `openConsole` brings an agent to the list of chats, and `field`, `messages` and `say` work on
 * the chat of either side. Many tests hold back or refuse calls to the server, so that replies
 * arrive late or fail at a chosen moment. In those tests the order matters: the hold is set first,
 * then the user acts, and only then is the reply released.
 */
import type { Browser, Page } from '@playwright/test';
import { demoId } from '../platform/demo/demo-values';
import type { LocalPlatform } from '../platform/platform';
import {
  clickInDialog,
  delayCalls,
  expect,
  holdBack,
  openDialog,
  refuseCalls,
  test,
  userOf,
  waitUntilLoaded,
} from './fixtures';

const PHONE = { viewport: { width: 390, height: 780 }, hasTouch: true, isMobile: true };

/**
 * `browser.newPage` creates a new context, so this page shares neither login nor storage with the
 * `page` fixture. `more` is spread last and can override the defaults, as `PHONE` adds its
 * viewport and touch.
 */
const pageOf = (browser: Browser, { rootUrl: baseURL }: LocalPlatform, more = {}) =>
  browser.newPage({ baseURL, locale: 'ro-RO', ...more });

const field = (page: Page) => page.getByPlaceholder('Scrie un mesaj');
/**
 * Both helpers return lazy locators, which follow the page through reloads and changes of chat.
 */
const messages = (page: Page) => page.getByRole('log', { name: 'Mesaje' }).locator('chat-message');
const say = async (page: Page, text: string) => {
  await field(page).fill(text);
  await field(page).press('Enter');
};

async function openConsole(
  page: Page,
  platform: LocalPlatform,
  signIn: (role: 'admin', page: Page) => unknown,
) {
  await signIn('admin', page);
  // The agent's profile name must be in storage before the console's scripts read it, hence an
  // init script ahead of `goto`. It runs again on each reload.
  await page.addInitScript(() => localStorage.setItem('chat:profile', 'Irina'));
  await page.goto(`${platform.rootUrl}control-panel/support-chat/all`);
}

test('a doctor can chat with a support agent', async ({ browser, platform, signIn, page: agent }) => {
  const doctor = await pageOf(browser, platform, PHONE);
  await signIn('doctor', doctor);
  await doctor.goto('/profile/overview');
  await doctor.getByRole('link', { name: 'Ajutor' }).last().click();
  await doctor.getByRole('button', { name: 'Pornește chat' }).click();
  await expect(doctor).toHaveURL('/help/chat');

  await openConsole(agent, platform, signIn);
  // Reads the stored user anew on each call, so the same function can be polled later. The newest
  // notification is at index 0.
  const admin = () => userOf(platform, 'admin').notifications!.notifications![0]!;
  expect(admin()).toMatchObject({
    description: 'Chat nou doctor: Ana Pădureanu',
    link: 'control-panel/support-chat/all?type=doctor&closed=false',
  });
  await agent.getByRole('button', { name: 'Doctor 1' }).click();
  await agent.getByRole('link', { name: 'Ana Pădureanu' }).click();
  await expect(agent.getByText('Open', { exact: true })).toBeVisible();

  // Little height is left from here on. The newest message must still be scrolled into view, and
  // the ratio of 1 demands that the whole text field is visible, not just an edge of it.
  await doctor.setViewportSize({ width: 390, height: 420 });
  await field(doctor).fill('Unde găsesc');
  // The agent sees the text while the doctor is still typing; nothing has been sent yet.
  await expect(agent.locator('.typing').getByText('Unde găsesc')).toBeVisible();
  await say(doctor, 'Unde găsesc onorariile?');
  await expect(messages(doctor).getByText('onorariile')).toBeInViewport();
  await expect(field(doctor)).toBeInViewport({ ratio: 1 });
  await field(agent).fill('În profil, la „Onorarii”.');
  await agent.getByRole('button', { name: 'Trimite', exact: true }).click();
  await expect(field(agent)).toBeFocused();
  await expect(messages(doctor).getByText('În profil')).toBeInViewport();
  // The doctor has the chat open, so the agent's message gets marked as read without any action.
  await expect(messages(agent).getByRole('img', { name: 'Citit' })).toBeVisible();

  await doctor.locator('input[type=file]').setInputFiles('platform/demo/files/document.pdf');
  await doctor.getByRole('dialog').getByRole('button', { name: 'Trimite' }).click();
  await messages(agent).getByRole('button', { name: 'Fișier atașat' }).click();
  await agent.getByRole('dialog').getByRole('button', { name: 'Șterge' }).click();
  await expect(messages(doctor).getByRole('button', { name: 'Fișier atașat' })).toHaveCount(0);

  // Both sides were present all the time, so no message had to go out through another channel.
  expect(platform.services.outbox.messages).toEqual([]);
  await doctor.setViewportSize(PHONE.viewport);
  await agent.getByRole('button', { name: 'Marchează încheiat' }).click();
  await expect(agent.getByRole('dialog')).toBeVisible();
  // A new message from the doctor must close the agent's confirmation, so that a chat isn't ended
  // over an unseen question. The agent then has to start again with "Marchează încheiat".
  await say(doctor, 'Nu le văd.');
  await expect(agent.getByRole('dialog')).toBeHidden();
  await agent.getByRole('button', { name: 'Marchează încheiat' }).click();
  await agent.getByRole('button', { name: 'Marchează', exact: true }).click();
  await expect(agent).toHaveURL(/all\?.*closed=true/);
  await doctor.getByRole('button', { name: '😄' }).click();
  await expect(doctor).toHaveURL('/help');
  // The feedback reaches the admin's notifications some time after the doctor's page has moved on,
  // so the value is polled.
  await expect
    .poll(() => admin().description)
    .toBe('Doctorul Ana Pădureanu a încheiat conversația cu feedback-ul: 😄');

  // Going back must lead to the page from which help was opened, not into the ended chat.
  await doctor.getByRole('button', { name: 'Înapoi' }).click();
  await expect(doctor).toHaveURL('/profile/overview');
});

test('two files that are sent to a support chat at the same time don’t close or replace each other’s dialog', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('patient');
  await page.goto('/help/chat');
  // The name doubles as the file's content. Waiting for it in the dialog proves that the dialog
  // belongs to this file.
  const choose = async (name: string) => {
    const file = { name, mimeType: 'application/pdf', buffer: Buffer.from(name) };
    await page.locator('input[type=file]').setInputFiles(file);
    await expect(openDialog(page)).toContainText(name);
  };
  const files = messages(page).getByRole('button', { name: 'Fișier atașat' });
  // The hold has to exist before the click that makes the call. Each file gets a release function
  // of its own, so the test decides which upload finishes first.
  const releaseFirst = delayCalls(platform, 'addFileToChat');
  await choose('a.pdf');
  await clickInDialog(page, 'Trimite');
  // Closes the dialog of the first file while its upload is still running, which makes room for
  // the second.
  await page.keyboard.press('Escape');
  const releaseSecond = delayCalls(platform, 'addFileToChat');
  await choose('b.pdf');
  await clickInDialog(page, 'Trimite');
  releaseFirst();
  await expect(files).toHaveCount(1);
  // Lets the page finish handling the first reply. Without this, the check could pass before a
  // wrongly closed dialog disappears.
  await waitUntilLoaded(page);
  await expect(openDialog(page)).toContainText('b.pdf');
  releaseSecond();
  await expect(files).toHaveCount(2);
  await expect(openDialog(page)).toHaveCount(0);

  // The failing method is set before `delayCalls`, so the held call ends in a rejection once
  // `refuse` runs.
  platform.methods['addFileToChat'] = () => Promise.reject(new Error());
  const refuse = delayCalls(platform, 'addFileToChat');
  await choose('c.pdf');
  await clickInDialog(page, 'Trimite');
  await page.keyboard.press('Escape');
  await choose('d.pdf');
  await clickInDialog(page, 'Anulează');
  refuse();
  // The failed upload brings back the dialog of its own file, although another file was chosen and
  // cancelled in the meantime.
  await expect(openDialog(page)).toContainText('c.pdf');
});

test('a support agent sees when a file could not be deleted', async ({ page, platform, signIn }) => {
  const chatId = demoId('chat rambursare');
  const file = { fileId: 'bilet.png', type: 'image/png', userId: userOf(platform, 'admin')._id };
  // The file is recorded as sent by the admin who signs in below. The existing messages are copied
  // first, because the new array replaces the old one.
  platform.data.chats.update(chatId, ({ messages }) => ({ messages: [...messages!, file] }));
  await signIn('admin');
  await refuseCalls(page, 'deleteChatFile');
  await page.goto(`/control-panel/support-chat/${chatId}`);
  await messages(page).getByRole('button', { name: 'Fișier atașat' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Șterge' }).click();
  await expect(page.getByText('Fișierul nu a putut fi șters.')).toBeVisible();
});

test('support agents can edit the note about a chat’s user', async ({ page, platform, signIn, browser }) => {
  const { _id: ownerId, doctorProfile } = userOf(platform, 'doctor');
  const doctor = await pageOf(browser, platform);
  // Only the doctor's page is refused. The notification fails after the chat has been created, so
  // the doctor stays on the help page with an error while one open chat exists, which the agent
  // opens later.
  await refuseCalls(doctor, 'sendPlatformNotification');
  await signIn('doctor', doctor);
  await doctor.goto('/help');
  await doctor.getByRole('button', { name: 'Pornește chat' }).click();
  await expect(doctor.getByText('Eroare contact suport!')).toBeVisible();
  await expect(doctor).toHaveURL('/help');
  expect(platform.data.chats.find((chat) => chat.ownerId === ownerId && !chat.closed)).toHaveLength(1);

  const noteOf = () => platform.data.users.get(ownerId)!.doctorProfile!.onboarding?.note;
  // The spreads keep the other fields of the profile and of its onboarding data, so just the note
  // changes.
  platform.data.users.update(ownerId, {
    doctorProfile: { ...doctorProfile!, onboarding: { ...doctorProfile!.onboarding, note: 'Sună seara' } },
  });
  await openConsole(page, platform, signIn);
  await page.getByRole('button', { name: 'Doctor 1' }).click();
  await page.getByRole('link', { name: 'Ana Pădureanu' }).click();
  await page.getByRole('button', { name: 'Notă utilizator' }).click();
  const note = page.getByRole('complementary');
  await expect(note).toContainText('Sună seara');
  await page.getByRole('button', { name: 'Editează nota' }).click();
  // Hides the module's `field` helper for the rest of this test; here the name means the text box
  // of the note dialog.
  const field = page.getByRole('dialog').getByRole('textbox');
  await expect(field).toHaveValue('Sună seara');
  await field.fill('Sună dimineața');
  await page.getByRole('dialog').getByRole('button', { name: 'Salvează' }).click();
  await expect(note).toContainText('Sună dimineața');
  expect(noteOf()).toBe('Sună dimineața');

  await refuseCalls(page, 'endChatByAdmin');
  await page.reload();
  await page.getByRole('button', { name: 'Marchează încheiat' }).click();
  await page.getByRole('button', { name: 'Marchează', exact: true }).click();
  await expect(page.getByText('Chat-ul nu a putut fi închis.')).toBeVisible();
  // After the refused call the confirmation is still open, so the agent can try again.
  await expect(page.getByRole('dialog')).toContainText('nu va mai putea continuă');
});

test('a user who opens a support chat during a slow save isn’t redirected when the save finishes', async ({
  browser,
  page: agent,
  platform,
  signIn,
}) => {
  const patient = await pageOf(browser, platform);
  // Holds the named call for this page until `release` is called with the same name.
  const saved = await holdBack(patient, 'updatePatientProfile');
  await signIn('patient', patient);
  await patient.goto('/profile/edit-patient');
  await patient.getByLabel('Nume de familie').fill('Pop');
  await patient.getByRole('button', { name: 'Salvează' }).click();
  // Leaves the form while the save is pending. If its late completion still redirected, the chat
  // field used below would vanish.
  await patient.getByRole('link', { name: 'Ajutor' }).first().click();
  await expect(field(patient)).toBeVisible();
  await saved.release('updatePatientProfile');
  await say(patient, 'Am o întrebare');
  await expect(messages(patient).getByText('Am o întrebare')).toBeVisible();

  platform.data.chats.insert({
    ownerId: userOf(platform, 'doctor')._id,
    ownerType: 'patient',
    ownerName: 'Ion',
  });
  // Two calls are held at once, and each is released by name at its own moment.
  const ended = await holdBack(agent, 'endChatByAdmin', 'unreadChat');
  await openConsole(agent, platform, signIn);
  await agent.getByRole('link', { name: 'Ion' }).click();
  await agent.getByRole('button', { name: 'Marchează încheiat' }).click();
  await clickInDialog(agent, 'Marchează');
  // The agent is already in another chat when the end of Ion's chat is confirmed. That reply must
  // not take the agent away from the chat with Maria Popa.
  await agent.getByRole('link', { name: 'Maria Popa' }).click();
  await expect(messages(agent).getByText('Am o întrebare')).toBeVisible();
  await ended.release('endChatByAdmin');
  await say(agent, 'Cu ce vă ajut?');
  await expect(messages(agent).getByText('Cu ce vă ajut?')).toBeVisible();

  await agent.getByRole('button', { name: 'Înapoi la listă' }).click();
  await agent.getByRole('button', { name: 'Marchează sesiunea că necitită' }).first().click();
  await agent.getByRole('link', { name: 'Maria Popa' }).click();
  await expect(field(agent)).toBeVisible();
  await ended.release('unreadChat');
  // The notice shows that the late reply has been processed, which gives the check after it its
  // meaning: the agent is still in the chat.
  await expect(agent.getByText('Sesiunea a fost marcată că necitită')).toBeVisible();
  await expect(field(agent)).toBeVisible();
});

test('a chat with 3000 messages opens at the latest message', async ({ page, platform, signIn }) => {
  const chat = platform.data.chats.findOne(({ closed }) => !closed)!;
  const text = (number: number) => `Mesajul ${number}`;
  // One existing message serves as the template for all 3000, which differ only in their text.
  const message = { ...chat.messages![0]!, read: true };
  platform.data.chats.update(chat._id, {
    messages: Array.from({ length: 3000 }, (_, index) => ({ ...message, text: text(index) })),
  });
  await openConsole(page, platform, signIn);
  await page.getByRole('link', { name: chat.ownerName }).click();
  // Numbering starts at 0, so the latest of 3000 messages is 2999. The limit below proves that
  // only a part of the list is in the document.
  await expect(messages(page).getByText(text(2999))).toBeInViewport();
  expect(await messages(page).count()).toBeLessThan(100);

  const earliest = messages(page).first();
  // The number is remembered before scrolling, because `earliest` points to another message once
  // older ones are added. If the first one rendered is 2950, scrolling to it must load 2949 above
  // it and still keep 2950 in view.
  const number = Number(/\d+/.exec(await earliest.innerText())![0]);
  await earliest.scrollIntoViewIfNeeded();
  await expect(messages(page).getByText(text(number - 1))).toBeAttached();
  await expect(messages(page).getByText(text(number), { exact: true })).toBeInViewport();
});

test('an offline user is notified of a support agent’s message and of the end of the chat', async ({
  page,
  platform,
  signIn,
}) => {
  // After a broken connection, the chat may still name the user as online.
  const { _id } = userOf(platform, 'patient');
  const chat = platform.data.chats.findOne(({ ownerId, closed }) => ownerId === _id && !closed)!;
  // Plants the outdated entry. The agent must see "Offline" all the same, and the user must be
  // notified outside the chat.
  platform.data.chats.update(chat._id, { onlineUsers: { [_id]: true } });
  // The agent writes before the user's connections have loaded.
  const { release } = await holdBack(page, 'connections');
  await openConsole(page, platform, signIn);
  await page.getByRole('link', { name: 'Maria Popa' }).click();
  await expect(page.getByText('Offline', { exact: true })).toBeVisible();
  await say(page, 'Banii ajung mâine.');
  await expect(messages(page).getByText('Banii ajung')).toBeVisible();
  // Reduces each message to channel, recipient and text. The comparison covers the entire outbox,
  // so an extra message, such as an SMS, would fail as well.
  const sent = () => platform.services.outbox.messages.map(({ channel, to, text }) => [channel, to, text]);
  await expect.poll(sent).toEqual([
    ['email', 'maria@example.org', 'Ai un mesaj nou: Banii ajung mâine.'],
    ['push', _id, 'Ai un mesaj nou: Banii ajung mâine.'],
  ]);
  await release('connections');

  await page.getByRole('button', { name: 'Notifică utilizator' }).last().click();
  const dialog = page.getByRole('dialog', { name: 'Notifică utilizator' });
  // The dialog starts with the agent's latest message, so it can be sent on without retyping.
  await expect(dialog.getByLabel('Mesaj', { exact: true })).toHaveValue('Banii ajung mâine.');
  await expect(dialog.getByRole('switch', { name: 'SMS' })).toBeChecked();
  await dialog.getByRole('button', { name: 'Trimite' }).click();
  await expect(page.getByText('Notificarea a fost trimisă')).toBeVisible();
  // Looks up the newest notification on each call: first the one sent from the dialog, then the
  // one about the end of the chat.
  const latest = () => userOf(platform, 'patient').notifications!.notifications![0];
  expect(latest()).toMatchObject({ description: 'Asistență clienți: Banii ajung mâine.', link: 'help/chat' });

  await page.getByRole('button', { name: 'Marchează încheiat' }).click();
  await clickInDialog(page, 'Marchează');
  await expect
    .poll(() => latest()!.description)
    .toContain('Sesiunea de chat cu asistența clienți s-a încheiat');
});

test('a support agent’s message stays unread while the patient’s tab is hidden', async ({
  browser,
  platform,
  signIn,
  page: agent,
}) => {
  const { data } = platform;
  const patient = await pageOf(browser, platform);
  await signIn('patient', patient);
  await patient.goto('/help/chat');
  await expect(field(patient)).toBeVisible();
  await openConsole(agent, platform, signIn);
  await agent.getByRole('link', { name: 'Maria Popa' }).click();
  await expect(agent.getByText('Open', { exact: true })).toBeVisible();

  // Imitates switching tabs by replacing `document.hidden` and firing the matching event.
  // `configurable` is needed because the property is defined again when the tab is shown. The
  // argument is inverted: `isSeen` false makes `hidden` true.
  const show = (page: Page, isSeen: boolean) =>
    page.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { configurable: true, value: hidden });
      document.dispatchEvent(new Event('visibilitychange'));
    }, !isSeen);
  await show(patient, false);
  // A hidden tab stays connected, so the patient still counts as online; only the reading of
  // messages has to wait.
  await expect(agent.getByText('Online', { exact: true })).toBeVisible();
  await say(agent, 'Ce număr are factura?');
  const { _id: userId } = userOf(platform, 'patient');
  const chat = () => data.chats.findOne(({ ownerId, closed }) => ownerId === userId && !closed)!;
  await expect
    .poll(() => chat().messages!.at(-1))
    .toMatchObject({ text: 'Ce număr are factura?', read: false });
  await show(patient, true);
  await expect.poll(() => chat().messages!.at(-1)!.read).toBe(true);

  await show(agent, false);
  // The agent's entry goes away with the hidden tab, and the patient's remains. The chat's own
  // `read` flag then follows the agent: false after the patient writes, true when the agent looks
  // again.
  await expect.poll(() => chat().onlineUsers).toEqual({ [userId]: true });
  await say(patient, 'E urgent');
  await expect.poll(() => chat().read).toBe(false);
  await show(agent, true);
  await expect.poll(() => chat().read).toBe(true);
});

test('a refused chat message returns to the text field', async ({ page, platform, signIn }) => {
  // A second open chat, needed further down to see whether drafts and the note panel behave
  // correctly when the agent switches.
  platform.data.chats.insert({
    _id: 'ion',
    ownerId: 'ion',
    ownerType: 'patient',
    ownerName: 'Ion Rusu',
    read: false,
    closed: false,
    ownerClosed: false,
    messages: [],
    createdAt: new Date(),
  });
  await refuseCalls(page, 'createMessage');
  await openConsole(page, platform, signIn);
  await page.getByRole('link', { name: 'Maria Popa' }).click();
  await field(page).fill('Prima');
  // Sending and further typing happen in one synchronous step, so " zi" is in the field before the
  // refusal can arrive. The refused "Prima" must then be put in front of it on a line of its own,
  // giving "Prima\n zi".
  await field(page).evaluate((area: HTMLTextAreaElement) => {
    area.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
    area.value += ' zi';
    area.dispatchEvent(new Event('input'));
  });
  await expect(page.getByText('A aparut o eroare neprevăzută')).toBeVisible();
  await expect(field(page)).toHaveValue('Prima\n zi');
  await field(page).fill('Prima');

  const note = page.getByRole('heading', { name: 'Notă utilizator' });
  await page.getByRole('button', { name: 'Notă utilizator' }).click();
  await expect(note).toBeVisible();
  // The note panel stays open across chats, whereas the text field doesn't carry over: each chat
  // keeps a draft of its own, even through a reload.
  await page.getByRole('link', { name: 'Ion Rusu' }).click();
  await expect(page.getByRole('heading', { name: 'Ion Rusu' })).toBeVisible();
  await expect(note).toBeVisible();
  await expect(field(page)).toHaveValue('');
  await field(page).fill('A doua');
  await page.getByRole('link', { name: 'Maria Popa' }).click();
  await expect(field(page)).toHaveValue('Prima');
  await page.reload();
  await expect(field(page)).toHaveValue('Prima');

  // The last part of the path is the ID of the open chat. Closing it in the data removes the text
  // field, but the unsent text must remain readable in the composer.
  platform.data.chats.update(new URL(page.url()).pathname.split('/').at(-1)!, { closed: true });
  await expect(field(page)).toHaveCount(0);
  await expect(page.locator('chat-composer')).toContainText('Prima');

  await page.getByPlaceholder('Caută sesiune').fill('ion');
  await expect(page).toHaveURL(/support-chat\/all\?.*search=ion/);
  await expect(page.getByRole('link', { name: 'Maria Popa' })).toHaveCount(0);
  await expect(page.getByRole('link', { name: 'Ion Rusu' })).toBeVisible();
});

test('a restored chat message disappears from the text field once the chat contains it', async ({
  page,
  platform,
  signIn,
}) => {
  // The call is never released in this test, so the draft has to be cleared by the message
  // appearing in the chat rather than by the call's completion.
  await holdBack(page, 'createMessage');
  await signIn('patient');
  await page.goto('/help/chat');
  await field(page).fill('Nu am primit');
  await page.reload();
  await expect(field(page)).toHaveValue('Nu am primit');
  // The trailing space and line break are deliberate parts of the input: they must not keep the
  // sent text from being recognized in the chat. After the reload only "Nici banii." returns, as
  // the chat doesn't contain it yet.
  await say(page, 'Nu am primit factura. \n');
  await say(page, 'Nici banii.');
  await expect(messages(page).getByText('Nu am primit factura.')).toBeVisible();
  await page.reload();
  await expect(field(page)).toHaveValue('Nici banii.');

  // Now the server itself is slow. The message is shown as waiting, a reload puts it back into the
  // field, and its arrival in the chat clears the field without another keystroke.
  const release = delayCalls(platform, 'createMessage');
  await field(page).press('Enter');
  await expect(page.locator('.waiting')).toHaveText('Nici banii.');
  await page.reload();
  await expect(field(page)).toHaveValue('Nici banii.');
  release();
  await expect(messages(page).getByText('Nici banii.')).toBeVisible();
  await expect(field(page)).toHaveValue('');
  // One more reload shows that the saved draft is gone too, not just the text on the screen.
  await page.reload();
  await expect(field(page)).toHaveValue('');
});

test('if a support agent ends a chat, the user’s unsent text moves to the user’s next chat', async ({
  page,
  platform,
  signIn,
}) => {
  await signIn('patient');
  await page.goto('/help/chat');
  await field(page).fill('Și încă');
  const { _id: userId } = userOf(platform, 'patient');
  const { _id } = platform.data.chats.findOne(({ ownerId, closed }) => ownerId === userId && !closed)!;
  // Changing the record directly stands for an agent who ends the chat while the user is typing.
  platform.data.chats.update(_id, { closed: true });
  await page.getByRole('button', { name: 'Încheie conversația' }).click();
  await page.getByRole('button', { name: 'Pornește chat' }).click();
  // The draft was written for the closed chat, whose ID differs from the new one, so it has to be
  // carried over.
  await expect(field(page)).toHaveValue('Și încă');
});

test('the help page opens the patient’s existing chat', async ({ page, signIn }) => {
  await signIn('patient');
  await page.goto('/help?baseId=question');
  // The query must survive the redirect, because the chat page builds its link back to the
  // conversation from `baseId`.
  await expect(page).toHaveURL('/help/chat?baseId=question');
  await expect(page.getByRole('link', { name: 'Înapoi' })).toHaveAttribute('href', '/conversations/question');
});
