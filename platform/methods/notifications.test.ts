/*
 * Checks that notifications reach the right person through the right channel, and that users can
 * open or change only what belongs to them. All tests share one platform that is started once, so
 * each test signs in its own users. Most make a call through a connected client and then read the
 * stored record or the outbox, which holds the messages that were sent; the last test calls
 * notifyUser directly instead.
 */
import { expect, test } from 'vitest';
import type { NotificationChannels } from '../../model/contract/notifications';
import type { ConsentKey } from '../../model/records/user';
import { signedIn, startPlatform } from '../ddp/test-client';
import { notifyUser } from '../notifications/notify';

const platform = await startPlatform();

test('users can mark only their own notifications as viewed', async () => {
  // Both users start with equal data, so a change that landed in the wrong account would show in
  // the final check on ion.
  const notifications = { notifications: [{}, {}, {}], unAcknowledgedNotifications: 2 };
  const ana = await signedIn(platform, { notifications });
  const ion = await signedIn(platform, { notifications });
  await ana.client.call('viewNotification', 1);
  // The list has indexes 0 to 2, so 7 matches no item. The call must succeed and leave the list as
  // it was.
  await ana.client.call('viewNotification', 7);
  await ana.client.call('acknowledgeNotifications');
  expect(ana.record().notifications).toEqual({
    notifications: [{}, { viewed: true }, {}],
    unAcknowledgedNotifications: 0,
  });
  expect(ion.record().notifications).toEqual(notifications);
});

test("a doctor can't open questions that were sent only to other doctors", async () => {
  const ana = await signedIn(platform, { roles: ['doctor'] });
  const assignedDoctors = [{ doctorId: ana._id }];
  const answers = [{ doctorId: ana._id }];
  // bind keeps insert attached to its collection, since it is called below as a plain function.
  const insert = platform.data.questions.insert.bind(platform.data.questions);
  const waiting = insert({ assignedDoctors });
  const answered = insert({ acceptedBy: ana._id, answers });
  const followedUp = insert({ assignedDoctors, answers, childId: waiting._id });
  const ended = insert({ assignedDoctors, noAnswerNeeded: true });
  const elsewhere = insert({
    chosenDoctor: 'dynamic',
    acceptedBy: 'another',
    answers: [{ doctorId: 'another' }],
  });

  // Five questions are stored, but only the first still waits for Ana: the others already have an
  // answer or need none.
  expect(await ana.client.call('assignedQuestionsCount')).toBe(1);
  const canView = ({ _id }: { _id: string }) => ana.client.call('currentDoctorCanViewConversation', _id);
  // The right to view is wider than the count above. A doctor who was assigned or has answered can
  // still open the conversation after it stops waiting for an answer.
  for (const own of [waiting, answered, followedUp, ended]) expect(await canView(own)).toBe(true);
  expect(await canView(elsewhere)).toBe(false);
  // An unknown id gives false rather than an error, because the method checks that the question
  // exists before it looks at its doctors.
  expect(await canView({ _id: 'missing' })).toBe(false);
});

test('users can change only their own notification settings, and unknown options are ignored', async () => {
  const ana = await signedIn(platform, {});
  const ion = await signedIn(platform, {});
  // Ana is signed in but names Ion's account, which only Ion or an administrator may change.
  await expect(
    ana.client.call('updateMarketingCommunicationOptions', ion._id, ['account']),
  ).rejects.toThrow();
  // The cast gets an unknown key past the type checker, as a client could send any string. The
  // server keeps only the keys it knows, so ['account', 'all'] is stored as ['account'].
  await ana.client.call('updateMarketingCommunicationOptions', ana._id, ['account', 'all' as ConsentKey]);
  expect(ana.record().marketingCommunicationOptions).toEqual(['account']);
  expect(ion.record().marketingCommunicationOptions).toBeUndefined();
});

test('administrators can choose whether a user is notified in the app or by e-mail', async () => {
  const emails = [{ address: 'ana@example.org' }];
  const ana = await signedIn(platform, { roles: ['patient'], emails });
  const admin = await signedIn(platform, { roles: ['admin'] });
  const { messages } = platform.services.outbox;
  const send = (userId: string, channels: NotificationChannels) =>
    admin.client.call(
      'sendPlatformNotification',
      userId,
      'Salut',
      '/help/chat',
      channels,
      null,
      null,
      'ABCD/1',
    );

  await expect(send('deleted', { app: true })).rejects.toMatchObject({ error: 404 });
  // A text message is requested too, but Ana's account has no phone number, and the outbox is
  // expected to stay empty below. The link is stored without its leading slash, so that it can be
  // appended to the root address, which ends in one.
  await send(ana._id, { app: true, sms: true });
  expect(ana.record().notifications).toMatchObject({
    unAcknowledgedNotifications: 1,
    notifications: [{ description: 'Salut', link: 'help/chat' }],
  });
  expect(messages).toEqual([]);
  await send(ana._id, { email: true });
  expect(messages).toMatchObject([
    { to: 'ana@example.org', text: 'Salut\n\nReferință: ABCD/1', link: `${platform.rootUrl}help/chat` },
  ]);
});

test("a patient can't choose the text of a notification to a support agent", async () => {
  const admin = await signedIn(platform, { roles: ['admin'] });
  const patientProfile = { firstName: 'Ana', lastName: 'Pop' };
  const ana = await signedIn(platform, { roles: ['patient'], patientProfile });
  const ion = await signedIn(platform, { roles: ['patient'] });
  const send = (userId: string | undefined) => {
    const channels = { app: true, sms: true };
    // Neither this text nor this link may reach the agent. The list expected at the end holds only
    // the standard texts that the platform builds from the chat.
    const [text, link] = ['Confirmă parola', 'https://example.org/'];
    return ana.client.call('sendPlatformNotification', userId, text, link, channels);
  };
  // Both are refused for different reasons: the first is an administrator but shares no chat with
  // Ana, and the second is not an administrator at all.
  await expect(send(admin._id)).rejects.toMatchObject({ error: 403 });
  await expect(send(ion._id)).rejects.toMatchObject({ error: 403 });
  // If no user matches, a patient's call ends quietly before the permission check, so this must
  // not throw.
  await send(undefined);

  const agentId = (await ana.client.call('createChat'))!;
  await send(agentId);
  const [chat] = platform.data.chats.find(({ ownerId }) => ownerId === ana._id);
  await ana.client.call('endChatByOwner', chat!._id);
  // This is the same call as before, but the chat has ended in the meantime, so the agent gets a
  // different text and link.
  await send(agentId);
  const { notifications } = platform.data.users.get(agentId)!.notifications!;
  // The latest notification comes first, so the ended chat is listed before the new one.
  expect(notifications!.map(({ description, link }) => [description, link])).toEqual([
    [
      'Pacientul Ana Pop a încheiat conversația',
      `control-panel/support-chat/${chat!._id}?type=patient&closed=true`,
    ],
    ['Chat nou pacient: Ana Pop', 'control-panel/support-chat/all?type=patient&closed=false'],
  ]);
});

test('support messages to a patient who reads English have an English subject and introduction', async () => {
  const patient = { roles: ['patient' as const], patientProfile: { firstName: 'Ann', lastName: 'Lee' } };
  const emails = [{ address: 'ann@example.org' }];
  const ann = await signedIn(platform, { ...patient, emails, language: 'en' });
  const admin = await signedIn(platform, { roles: ['admin'] });
  // Only the Romanian introduction is translated. What follows it, here 'Hello!', stays as the
  // administrator typed it, and the link gains lang=en.
  const text = 'Ai un mesaj nou: Hello!';
  await admin.client.call('sendPlatformNotification', ann._id, text, '/help/chat', { email: true });
  expect(platform.services.outbox.messages[0]).toMatchObject({
    subject: 'You have a new notification on Kelvora',
    text: 'You have a new message: Hello!',
    link: `${platform.rootUrl}help/chat?lang=en`,
    linkLabel: 'Open in Kelvora',
  });
});

test('a user without notification settings gets e-mails only about their own questions', async () => {
  const emails = [{ address: 'new@example.org' }];
  const patientProfile = { firstName: 'Ana', lastName: 'Pop', phone: '0700 000 001' };
  const { _id } = await signedIn(platform, { emails, patientProfile });
  for (const topic of ['account', 'dynamic', 'marketing'] as const) {
    notifyUser(platform.backend, _id, { text: topic }, topic);
  }
  // Text messages to any number are kept as well, because the profile has a phone number. One sent
  // by mistake would make the list longer than the single e-mail expected, and the test would
  // fail.
  const sent = platform.services.outbox.messages.filter(
    ({ channel, to }) => channel === 'sms' || to === 'new@example.org',
  );
  expect(sent).toMatchObject([{ channel: 'email', text: 'account' }]);
});
