import { inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { Chats } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import type { ChatMessage } from '@model/records/chat';

/**
 * Yields what adds the user's message or file to a chat by a call. If its answer is lost, `isIt` finds it among what has
 * come since.
 */
export function addToChat() {
  const { userId } = inject(Accounts);
  return async (chatId: string, add: () => Promise<void>, isIt: (message: ChatMessage) => boolean) => {
    // Without the chat it can't be known: that is an error, and told as such.
    const messages = () => Chats.get(chatId)!.messages ?? [];
    const before = messages().length;
    await createOnce(add, () =>
      messages()
        .slice(before)
        .some((message) => message.userId === userId() && isIt(message)),
    );
  };
}
