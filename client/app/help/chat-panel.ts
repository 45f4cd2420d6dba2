/*
 * Runs the thread of one support chat: it tells the server whether the user is present, marks
 * incoming messages as read and keeps the newest message in view. Everything follows from the chat
 * input. One effect reports presence and another marks messages; both depend on page visibility
 * and share numberRead. Two render effects scroll to the end, one after news in the chat and one
 * after the thread changes size.
 */
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { isPageVisible } from '@app/data/page-visibility';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { infiniteList } from '@app/kit/infinite-list';
import { NearEndDirective } from '@app/kit/near-end';
import type { Chat, ChatMessage } from '@model/records/chat';
import { ChatComposer } from './chat-composer';
import { ChatImageViewComponent } from './chat-image-view';
import { ChatMessageBubble } from './chat-message';

/** A support chat. Create a new panel for each chat, because the state isn't reset. */
@Component({
  selector: 'chat-panel',
  templateUrl: './chat-panel.html',
  styleUrl: './chat-panel.css',
  imports: [ChatComposer, ChatImageViewComponent, ChatMessageBubble, NearEndDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChatPanel {
  private readonly connection = inject(PlatformConnection);
  private readonly userId = inject(Accounts).userId;

  readonly chat = input.required<Chat>();
  readonly agentName = input<string>();
  /** Called before sending text. False prevents sending. */
  readonly mayWrite = input<() => boolean>(() => true);
  /** Called after a message is stored, even if the panel is closed. For files, the text is undefined. */
  readonly whenSent = input<(text?: string) => void>();
  readonly notify = output<ChatMessage>();

  private readonly thread = viewChild.required<ElementRef<HTMLElement>>('thread');
  protected readonly composer = viewChild(ChatComposer);
  protected readonly isOwner = computed(() => this.chat().ownerId === this.userId());
  private readonly messages = computed(() => this.chat().messages ?? []);
  /**
   * The place is the index in the whole array, taken before infiniteList gets the entries, so it
   * matches the index that the server calls use.
   */
  protected readonly latest = infiniteList(
    () => this.messages().map((message, place) => ({ message, place })),
    {
      fromEnd: true,
    },
  );
  /** The user's unsent text, which only support agents see. */
  protected readonly shadowText = computed(() => {
    const { ownerId, typingUsers, closed } = this.chat();
    // An owner, a closed chat or a chat without an owner id gives undefined.
    return !this.isOwner() && !closed && ownerId ? typingUsers?.[ownerId] : undefined;
  });

  /**
   * Messages below this index are already dealt with. With 5 here and 7 messages, only indexes 5
   * and 6 can be marked. It is a plain field, so writing it inside an effect doesn't run the
   * effect again.
   */
  private numberRead = 0;

  constructor() {
    // A computed changes only when the id does, so a new message doesn't make the presence effect
    // run again.
    const chatId = computed(() => this.chat()._id);
    const leave = () => this.connection.callUnlessImpersonating('userIsOnline', chatId(), false);
    // Report the user's presence after each reconnect, because the server forgets it on disconnect.
    effect(() => {
      const id = chatId();
      if (!this.connection.session()) return;
      // enter() reads the chat and its messages. Tracked, those reads would repeat all its calls
      // on each new message.
      if (isPageVisible()) untracked(() => this.enter(id));
      else leave();
    });
    effect(() => {
      const { _id, ownerId } = this.chat();
      // Returning here leaves numberRead as it was, so messages that arrive while the page is
      // hidden still count as new.
      if (!isPageVisible()) return;
      this.messages().forEach(({ userId, read }, index) => {
        const isFromOwner = userId === ownerId;
        // The middle test picks messages from the other side: for the owner those of anyone else,
        // for an agent those of the owner. An agent's view therefore skips messages written by
        // other agents too.
        if (index >= this.numberRead && isFromOwner !== this.isOwner() && !read) {
          this.connection.callUnlessImpersonating('markMessageAsRead', _id, index);
        }
      });
      this.numberRead = this.messages().length;
    });

    // Closing the tab doesn't destroy the component, so the absence is reported from this event as
    // well.
    addEventListener('pagehide', leave);
    inject(DestroyRef).onDestroy(() => {
      removeEventListener('pagehide', leave);
      leave();
    });

    // The owner's view scrolls when the number of messages changes. An agent's view follows every
    // change to the chat, which includes the text the owner is typing.
    const news = computed(() => (this.isOwner() ? this.messages().length : this.chat()));
    afterRenderEffect({
      write: () => {
        // Read only to make the effect depend on it.
        news();
        this.composer()?.waiting();
        this.showEnd();
      },
    });
    // A resized thread would otherwise keep its old scroll position and could hide the last
    // message. The cleanup disconnects the observer before a rerun and on destruction.
    afterRenderEffect((onCleanup) => {
      const size = new ResizeObserver(() => this.showEnd());
      size.observe(this.thread().nativeElement);
      onCleanup(() => size.disconnect());
    });
  }

  protected isMine({ userId }: ChatMessage): boolean {
    return userId === this.userId();
  }

  private enter(chatId: string): void {
    if (this.isOwner()) this.connection.callUnlessImpersonating('userIsTyping', chatId);
    this.connection.callUnlessImpersonating('userIsOnline', chatId, true);
    if (!this.isOwner()) this.connection.callUnlessImpersonating('readChat', chatId);
    this.connection.callUnlessImpersonating('readMessages', chatId);
    // The messages present now are left to the readMessages call, so the marking effect doesn't
    // send a call for each of them.
    this.numberRead = this.messages().length;
  }

  private showEnd(): void {
    const thread = this.thread().nativeElement;
    // The browser limits scrollTop to its maximum, so the full height lands at the bottom.
    thread.scrollTop = thread.scrollHeight;
  }
}
