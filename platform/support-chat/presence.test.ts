/*
 * Plays through three windows of one patient, which end in different ways: by leaving the chat, by
 * signing out and by losing the connection. The patient must stay present until the last one is
 * gone.
 */
import { expect, test } from 'vitest';
import type { RequestContext } from '../ddp/handlers';
import { signedIn, startPlatform, TestClient } from '../ddp/test-client';
import { enterChat, leaveChat } from './presence';

const platform = await startPlatform();

test("a user counts as present in a support chat until the chat is closed in the user's last window", async () => {
  const { backend } = platform;
  // The agent is present from the start and has to remain so, which shows that only the patient's
  // entry is removed.
  const { _id: chatId } = backend.chats.insert({ onlineUsers: { agent: true } });
  const patient = await signedIn(platform, { roles: ['patient'] });
  const callOf = (connectionId: string) =>
    ({ ...backend, connectionId, userId: patient._id }) as RequestContext;

  const open = async () => {
    const client = await TestClient.connect(platform.rootUrl);
    await client.call('login', { resume: platform.services.credentials.issue(patient._id, 'login') });
    // Takes the newest connection to be the last in the list, so the windows have to be opened one
    // after another.
    const call = callOf(backend.connections.find().at(-1)!._id);
    enterChat(call, chatId);
    return { client, call };
  };
  const [left, signedOut, broken] = [await open(), await open(), await open()];
  backend.chats.update(chatId, { typingUsers: { [patient._id]: 'Bună' } });

  leaveChat(backend, left.call.connectionId, chatId);
  await signedOut.client.call('logout');
  expect(backend.chats.get(chatId)!.onlineUsers).toEqual({ agent: true, [patient._id]: true });

  broken.client.close();
  const presence = () => {
    const { onlineUsers, typingUsers } = backend.chats.get(chatId)!;
    return { onlineUsers, typingUsers };
  };
  const gone = { onlineUsers: { agent: true }, typingUsers: {} };
  // The server learns of the closed socket with a delay, so the test polls.
  await expect.poll(presence).toEqual(gone);
  // Entering through a connection that has ended must not make the patient present again.
  enterChat(broken.call, chatId);
  expect(presence()).toEqual(gone);
});
