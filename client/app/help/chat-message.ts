/*
 * Renders one chat message as a bubble. The parent supplies the message, its chat id and the
 * display options, and what depends on them is derived through computed signals, so a changed
 * input updates the bubble without further calls.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FilePicture } from '@app/kit/attachments/file-picture';
import { ClockTimePipe } from '@app/pipes/clock-time.pipe';
import { absoluteUrl } from '@model/deployment';
import type { ChatMessage } from '@model/records/chat';
import { MessageType } from '@model/tables/chat';

@Component({
  selector: 'chat-message',
  templateUrl: './chat-message.html',
  styleUrl: './chat-message.css',
  host: { '[class.mine]': 'isMine()' },
  imports: [ClockTimePipe, FilePicture, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChatMessageBubble {
  readonly message = input.required<ChatMessage>();
  readonly chatId = input.required<string>();
  readonly isMine = input.required<boolean>();
  readonly isForAgent = input(false);
  readonly canNotify = input(false);
  readonly opened = output();
  readonly notify = output();

  protected readonly isText = computed(() => this.message().type === MessageType.TEXT);
  protected readonly isFile = computed(() => !!this.message().fileId);
  /**
   * Chat c1 with file f1 gives media/chats/150x150/c1/f1, or media/chats/default/c1/f1 for an
   * agent. The address is meaningful only when isFile is true, since it is built from fileId.
   */
  protected readonly thumbnail = computed(() =>
    absoluteUrl(
      `media/chats/${this.isForAgent() ? 'default' : '150x150'}/${this.chatId()}/${this.message().fileId}`,
    ),
  );
}
