/*
 * Exercises the support chat from both sides, with signed-in clients for users and agents, and
 * checks the results in the platform's stored data or in the records a subscription delivered. The
 * tests run one after another on one shared platform, so chats and accounts left by earlier tests
 * are still there. That's why lookups go by the id of a freshly created owner, and the list test
 * searches for a name that only its own chats have.
 */
import { expect, test } from 'vitest';
import type { UserRole } from '../../model/records/user';
import { signedIn, startPlatform } from '../ddp/test-client';

const profile = { firstName: 'Ana', lastName: 'Popa' };
/**
 * The role also names the profile: `someone('doctor')` gets `doctorProfile`. `platform` is
 * declared further down, which works because this function runs only inside the tests.
 */
const someone = (role: UserRole) => signedIn(platform, { roles: [role], [`${role}Profile`]: profile });

const platform = await startPlatform();

test('a user can have only one open support chat', async () => {
  const agent = await someone('admin');
  const ana = await someone('patient');
  const stranger = await someone('patient');
  const { chats } = platform.data;

  const notified = await ana.client.call('createChat');
  // `createChat` returns the id of the agent in the chat, not of the chat. The second call must
  // find the open chat and so give the same agent.
  expect(await ana.client.call('createChat')).toBe(notified);
  const [{ _id }] = chats.find(({ ownerId }) => ownerId === ana._id) as [{ _id: string }];
  const chat = () => chats.get(_id)!;
  expect(chat()).toMatchObject({
    members: [ana._id, notified],
    ownerName: 'Ana Popa',
    ownerType: 'patient',
    read: false,
    closed: false,
    ownerClosed: false,
  });

  // The last argument is an agent's name. A patient may send one, but it must not be stored, which
  // is checked below with `agentName` being undefined.
  await ana.client.call('createMessage', _id, 'Ajutor', 'Nobody signs for an agent');
  await agent.client.call('readChat', _id);
  await agent.client.call('createMessage', _id, 'Bună', 'Irina');
  expect(chat().messages).toMatchObject([{ text: 'Ajutor' }, { text: 'Bună', agentName: 'Irina' }]);
  expect(chat().messages![0]!.agentName).toBeUndefined();
  expect(chat().members).toContain(agent._id);
  expect(chat().read).toBe(true);

  // Message 0 is Ana's own, so neither this call nor `readMessages` may mark it as read. Only the
  // agent's answer at index 1 changes, which gives `[false, true]`.
  await ana.client.call('markMessageAsRead', _id, 0);
  await ana.client.call('readMessages', _id);
  expect(chat().messages!.map(({ read }) => read)).toEqual([false, true]);
  // The agent had read the chat, and a new message from the owner must make it unread again.
  await ana.client.call('createMessage', _id, 'Mai e cineva?');
  expect(chat().read).toBe(false);

  // One call for each kind of missing right: a stranger isn't a member, an agent isn't the owner
  // and so can't leave feedback, and a patient can't use what belongs to agents. The calls run
  // together, and `allSettled` collects the rejections.
  const refusals = [
    stranger.client.call('createMessage', _id, 'x'),
    stranger.client.call('userIsOnline', _id, true),
    stranger.client.call('endChatByOwner', _id),
    agent.client.call('addChatFeedback', _id, 'angry'),
    ana.client.call('endChatByAdmin', _id),
    ana.client.call('updateUserNotes', ana._id, 'x', 'patient', new Date()),
    ana.client.subscribe('chat', _id),
  ];
  expect((await Promise.allSettled(refusals)).map(({ status }) => status)).toEqual(
    refusals.map(() => 'rejected'),
  );

  // The subscription starts while the chat is open, so the empty list below proves that the chat
  // is also withdrawn from a running subscription.
  await ana.client.subscribe('currentChat');
  await agent.client.call('endChatByAdmin', _id);
  // Once an agent has closed the chat, its owner can't write any more but can still leave
  // feedback. The feedback ends the chat for the owner too.
  await expect(ana.client.call('createMessage', _id, 'Încă ceva')).rejects.toThrow();
  await ana.client.call('addChatFeedback', _id, 'happy');
  expect([...ana.client.records('chats').keys()]).toEqual([]);
  await ana.client.call('createChat');
  // Two chats in total also proves that the repeated `createChat` at the start added none.
  expect(chats.find(({ ownerId }) => ownerId === ana._id)).toHaveLength(2);
});

test("a support agent can open a new chat for a user after the user's last chat was closed", async () => {
  const agent = await someone('admin');
  const doctor = await someone('doctor');
  const first = await agent.client.call('createChatByAdmin', doctor._id);
  expect(await agent.client.call('createChatByAdmin', doctor._id)).toBe(first);
  await agent.client.call('endChatByAdmin', first);
  // The first chat is closed now, so this call must open another one instead of returning `first`.
  // Both subscriptions below must then deliver only the new chat.
  const second = await agent.client.call('createChatByAdmin', doctor._id);
  await doctor.client.subscribe('currentChat');
  expect([...doctor.client.records('chats').keys()]).toEqual([second]);
  await agent.client.subscribe('currentUsersChats', [doctor._id]);
  expect([...agent.client.records('chats').keys()]).toEqual([second]);
});

test("two support agents can't both close the same chat", async () => {
  const agents = [await someone('admin'), await someone('admin')];
  const doctor = await someone('doctor');
  const chatId = await agents[0]!.client.call('createChatByAdmin', doctor._id);
  // Both requests are sent before either is answered. It doesn't matter which agent wins, so the
  // statuses are sorted before they are compared.
  const ends = await Promise.allSettled(agents.map(({ client }) => client.call('endChatByAdmin', chatId)));
  expect(ends.map(({ status }) => status).toSorted()).toEqual(['fulfilled', 'rejected']);
  expect(ends.find(({ status }) => status === 'rejected')).toMatchObject({ reason: { error: 409 } });
  expect(platform.data.chats.get(chatId)!.closed).toBe(true);
});

test('in the support chat, users can send files of up to 10 MB, but only support agents can delete files', async () => {
  const agent = await someone('admin');
  const ana = await someone('patient');
  await ana.client.call('createChat');
  const { _id } = platform.data.chats.findOne(({ ownerId }) => ownerId === ana._id)!;
  // Fills the file with bytes of value 1 and sends it as base64, so the text is about a third
  // longer than the file. The limit applies to the decoded bytes: 10 * 2 ** 20 = 10,485,760 must
  // still be accepted.
  const send = (size: number, type = 'application/pdf') =>
    ana.client.call('addFileToChat', _id, Buffer.alloc(size, 1).toString('base64'), type);
  // A refused type must leave no message behind, because the accepted file is expected at index 0
  // below.
  await expect(send(10, 'text/html')).rejects.toThrow();
  await send(10 * 2 ** 20);

  const { fileId } = platform.data.chats.get(_id)!.messages![0]!;
  const key = `chats/${_id}/${fileId}`;
  expect(platform.services.files.get(key)?.bytes).toHaveLength(10 * 2 ** 20);
  await expect(ana.client.call('deleteChatFile', _id, 0, fileId!)).rejects.toThrow();
  // The index is right but the file id isn't, so nothing may be deleted.
  await expect(agent.client.call('deleteChatFile', _id, 0, 'another')).rejects.toThrow();
  await agent.client.call('deleteChatFile', _id, 0, fileId!);
  expect(platform.services.files.get(key)).toBeUndefined();
  // Only the file goes. Its message stays in the list.
  expect(platform.data.chats.get(_id)!.messages).toHaveLength(1);
});

test('support agents can see what a user is typing in the chat', async () => {
  const ana = await someone('patient');
  await ana.client.call('createChat');
  const { _id } = platform.data.chats.findOne(({ ownerId }) => ownerId === ana._id)!;
  const typed = () => platform.data.chats.get(_id)!.typingUsers;
  // Typing is ignored until the user has been reported as online in this chat.
  await ana.client.call('userIsTyping', _id, 'Prea devreme');
  expect(typed()).toEqual({});
  await ana.client.call('userIsOnline', _id, true);
  await ana.client.call('userIsTyping', _id, 'Bu');
  expect(typed()).toEqual({ [ana._id]: 'Bu' });
  // A call without text removes the user's entry instead of storing an empty one.
  await ana.client.call('userIsTyping', _id);
  expect(typed()).toEqual({});
});

test("in the support agents' chat list, unread chats come first, and a search finds chats by the user's name", async () => {
  const agent = await someone('admin');
  const { chats } = platform.data;
  const chat = {
    ownerType: 'doctor',
    ownerName: 'Țurcanu',
    ownerEmail: 'x@example.org',
    closed: true,
  } as const;
  chats.insert({ ...chat, _id: 'read', ownerId: 'ioana', read: true, createdAt: new Date(1) });
  chats.insert({ ...chat, _id: 'later', ownerId: 'ion', read: false, createdAt: new Date(3) });
  chats.insert({ ...chat, _id: 'earlier', ownerId: 'ion', read: false, createdAt: new Date(2) });
  const list = async (search: string, limit: number) => {
    // A new client for each search, so that records delivered by an earlier subscription can't mix
    // with the result.
    const { client } = await signedIn(platform, { roles: ['admin'] });
    await client.subscribe('chats', search, limit, 'doctor', true);
    return [...client.records('chats').keys()];
  };
  // Three chats match, and the search ignores case and the diacritic in "Țurcanu". The unread ones
  // come first, the older before the newer, so the limit of 2 cuts off the chat that was read,
  // although it's the oldest.
  expect(await list('turcanu', 2)).toEqual(['earlier', 'later']);
  // Here "ioana" occurs only in `ownerId`, so the search must look there too.
  expect(await list('ioana', 2)).toEqual(['read']);
  // A lone parenthesis is an invalid regular expression. It must be treated as plain text and find
  // nothing, not fail.
  expect(await list('(', 2)).toEqual([]);
  await expect(agent.client.subscribe('unreadChats')).resolves.toBeUndefined();
});
