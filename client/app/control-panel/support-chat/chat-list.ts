/*
 * Lists support chats by owner type, open or closed state, and search term, in pages of 20. The
 * type and state come from the shared console, the term from the URL. The same filters go to the
 * publication as arguments and are applied again to the local collection, so both sides must agree
 * on them. A separate subscription feeds the unread counts, which ignore these filters.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { liveQuery } from '@app/data/collection';
import { Chats } from '@app/data/collections';
import { loadMoreList } from '@app/data/load-more-list';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { clipboard } from '@app/kit/clipboard';
import { IconButton } from '@app/kit/icon-button';
import { Loader } from '@app/kit/loader';
import { NearEndDirective } from '@app/kit/near-end';
import { Toasts } from '@app/kit/toast/toasts';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { RelativeDatePipe } from '@app/pipes/relative-date.pipe';
import { SearchBox } from '@app/services/search-box';
import { searchInUrl } from '@app/services/search-in-url';
import { errorReasonToast, userAction } from '@app/services/user-action';
import type { Chat } from '@model/records/chat';
import { listedChats } from '@model/rules/panel-lists';
import { attentionFirst, latestMessageTime } from '@model/rules/support-chats';
import { LiveChatProfileModalComponent } from './live-chat-profile-modal';
import { SupportConsole } from './support-console';

const PAGE_SIZE = 20;

@Component({
  selector: 'chat-list',
  templateUrl: './chat-list.html',
  styleUrl: './chat-list.css',
  imports: [
    IconButton,
    DoctorPortrait,
    KvTooltipDirective,
    LiveChatProfileModalComponent,
    Loader,
    NearEndDirective,
    RelativeDatePipe,
    RouterLink,
    SearchBox,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChatList {
  private readonly connection = inject(PlatformConnection);
  private readonly copy = clipboard();
  private readonly toasts = inject(Toasts);
  private readonly userId = inject(Accounts).userId;
  protected readonly console = inject(SupportConsole);
  /**
   * A new search goes back to page 1.
   */
  protected readonly search = searchInUrl({ changes: { page: 1 } });

  protected readonly ownerTypes = [
    { type: 'patient', name: 'Pacient' },
    { type: 'doctor', name: 'Doctor' },
  ] as const;
  private readonly unread = liveQuery(Chats, ({ closed, read }) => !closed && !read);

  private readonly isListed = computed(() =>
    listedChats({
      ownerType: this.console.ownerType(),
      closed: this.console.closed(),
      search: this.search.term(),
    }),
  );
  protected readonly list = loadMoreList({
    publication: 'chats',
    // The publication takes these by position: term, limit, owner type, closed.
    args: (limit) => [
      this.search.term(),
      limit,
      this.console.ownerType() as Chat['ownerType'],
      this.console.closed(),
    ],
    records: Chats,
    // The collection also holds chats from other subscriptions, such as the unread ones and the
    // open one, so the list must filter locally.
    belongs: (chat) => this.isListed()(chat),
    // The order depends on who is signed in, so the user's id is read here and not once at
    // creation.
    order: (chat) => attentionFirst(this.userId())(chat),
    keepsFormer: true,
    pageSize: PAGE_SIZE,
  });
  protected readonly chats = this.list.records;
  protected readonly latestMessageTime = latestMessageTime;

  constructor() {
    // The list's own publication covers just the chosen type and state, so it can't supply the
    // unread chats of the other type.
    subscribeTo('unreadChats');
  }

  protected unreadCount(type: Chat['ownerType']): number {
    return this.unread().filter(({ ownerType }) => ownerType === type).length;
  }

  protected agentOf({ messages }: Chat): string | undefined {
    // Finds the agent who wrote last: if agent A writes, then agent B, then the owner, the result
    // is B. It is undefined if no message has an agent's name.
    return messages?.findLast(({ agentName }) => agentName)?.agentName;
  }

  protected copyToClipboard(ownerId: string): void {
    void this.copy(ownerId, 'UserID copied to clipboard');
  }

  protected readonly markChatAsUnread = userAction(async (chatId: string, openChatId?: string) => {
    // A failed call throws here, so the success message below appears only after the server has
    // accepted the change.
    await this.connection.call('unreadChat', chatId);
    this.toasts.info('Sesiunea a fost marcată că necitită');
    return () => {
      // Compared after the call, because the agent may have opened another chat meanwhile, and
      // that one should stay open.
      if (this.console.chatId() === openChatId) this.console.show();
    };
  }, errorReasonToast(''));
}
