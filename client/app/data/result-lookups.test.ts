/*
 * Shows that lookups made once read the Chats collection anew at each call: the same pair changes
 * its answers after the second write, while the server's `call` would only reject.
 */
import { Chats } from './collections';
import { resultLookups } from './result-lookups';

test('a support chat counts as ended only if `ownerClosed` is true', () => {
  const chat = { _id: 'chat', ownerId: 'me', members: ['me', 'agent'] };
  Chats.write(chat._id, chat);
  const { endChatByOwner, createChat } = resultLookups(() => 'me', { call: () => Promise.reject() });
  const [isOver, agent] = [endChatByOwner!(chat._id), createChat!()];
  expect([isOver(), agent()]).toEqual([false, 'agent']);
  Chats.write(chat._id, { ...chat, ownerClosed: true });
  expect([isOver(), agent()]).toEqual([true, undefined]);
});
