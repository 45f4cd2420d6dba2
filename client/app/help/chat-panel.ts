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

/**
 * One support chat, for its owner and for the agents alike: the messages, and the field for the next one while the
 * chat is open. While it is in sight, the other side sees that somebody is here, and what has been read. Its place says
 * how high it is. Another chat needs another panel.
 */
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
  /** How an agent signs. */
  readonly agentName = input<string>();
  /** Tells an agent why nothing can be written now, if so. */
  readonly mayWrite = input<() => boolean>(() => true);
  /** Told once the platform has a message: its text, or nothing for a file. By then the panel may be gone. */
  readonly whenSent = input<(text?: string) => void>();
  /** An agent wants to tell the owner of this message elsewhere too. */
  readonly notify = output<ChatMessage>();

  private readonly thread = viewChild.required<ElementRef<HTMLElement>>('thread');
  protected readonly composer = viewChild(ChatComposer);
  protected readonly isOwner = computed(() => this.chat().ownerId === this.userId());
  private readonly messages = computed(() => this.chat().messages ?? []);
  protected readonly latest = infiniteList(
    () => this.messages().map((message, place) => ({ message, place })),
    {
      fromEnd: true,
    },
  );
  /** What the owner is writing: only agents get to see it. */
  protected readonly shadowText = computed(() => {
    const { ownerId, typingUsers, closed } = this.chat();
    return !this.isOwner() && !closed && ownerId ? typingUsers?.[ownerId] : undefined;
  });

  /** So many messages count as read here. */
  private numberRead = 0;

  constructor() {
    const chatId = computed(() => this.chat()._id);
    const leave = () => this.connection.callUnlessImpersonating('userIsOnline', untracked(chatId), false);
    // Presence ends with the connection it was told on.
    effect(() => {
      const id = chatId();
      if (!this.connection.session()) return;
      if (isPageVisible()) untracked(() => this.enter(id));
      else leave();
    });
    effect(() => {
      const { _id, ownerId } = this.chat();
      if (!isPageVisible()) return;
      this.messages().forEach(({ userId, read }, index) => {
        const isFromOwner = userId === ownerId;
        if (index >= this.numberRead && isFromOwner !== this.isOwner() && !read) {
          this.connection.callUnlessImpersonating('markMessageAsRead', _id, index);
        }
      });
      this.numberRead = this.messages().length;
    });

    addEventListener('pagehide', leave);
    inject(DestroyRef).onDestroy(() => {
      removeEventListener('pagehide', leave);
      leave();
    });

    // An owner who reads what was said before stays there until something is said; agents follow all that happens.
    const news = computed(() => (this.isOwner() ? this.messages().length : this.chat()));
    afterRenderEffect({
      write: () => {
        news();
        this.composer()?.waiting();
        this.showEnd();
      },
    });
    // A phone's keyboard takes half of the thread away.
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
    this.numberRead = this.messages().length;
  }

  private showEnd(): void {
    const thread = this.thread().nativeElement;
    thread.scrollTop = thread.scrollHeight;
  }
}
