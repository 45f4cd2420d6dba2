/*
 * Shows an agent one support chat, with the owner's presence, notes about the owner, and actions
 * to notify the owner or end the chat. The record arrives through the subscription for `chatId`,
 * and its owner's id then drives the connections and the notes. Presence also decides whether
 * automatic notifications go out. An instance is meant for a single chat, because the parent
 * recreates it for each id.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { liveQuery, liveRecord } from '@app/data/collection';
import { Chats, Connections } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { ChatPanel } from '@app/help/chat-panel';
import { BusyDirective } from '@app/kit/busy';
import { EmptyState } from '@app/kit/empty-state';
import { IconButton } from '@app/kit/icon-button';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { Loader } from '@app/kit/loader';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';
import type { NotificationChannels } from '@model/contract/notifications';
import type { Chat, ChatMessage } from '@model/records/chat';
import { ChatFeedbacks } from '@model/tables/chat';
import { NotifyDialog } from '../shared/notify-dialog';
import { OnboardNoteComponent } from '../shared/onboard-note';
import { SupportConsole } from './support-console';

/** The page that the chat's owner opens from a notification. */
const OWNERS_CHAT = '/help/chat';

@Component({
  selector: 'open-chat',
  templateUrl: './open-chat.html',
  styleUrl: './open-chat.css',
  imports: [
    KvTooltipDirective,
    IconButton,
    BusyDirective,
    ChatPanel,
    DoctorPortrait,
    EmptyState,
    Loader,
    NotifyDialog,
    OnboardNoteComponent,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OpenChat {
  private readonly connection = inject(PlatformConnection);
  private readonly userId = inject(Accounts).userId;
  protected readonly console = inject(SupportConsole);
  private readonly notifyDialog = viewChild.required(NotifyDialog);
  private readonly endDialog = viewChild<KvModalComponent>('end');

  readonly chatId = input.required<string>();
  protected readonly subscription = subscribeTo('chat', () => [this.chatId()]);
  protected readonly chat = liveRecord(Chats, ({ _id }) => _id === this.chatId());
  private readonly ownerId = computed(() => this.chat()?.ownerId);

  private readonly ownersConnections = liveQuery(
    Connections,
    ({ userId, online }) => online && userId === this.ownerId(),
  );
  private readonly ownerIsOnline = computed(() => this.ownersConnections().length > 0);
  protected readonly colours = { Offline: '', Online: 'blue', Open: 'green' };
  /**
   * The agent's own id is left out. If `onlineUsers` holds the agent and the owner, one id remains
   * and the result is 'Open'; with the agent alone it is 'Online'. An owner without a live
   * connection is 'Offline' whatever the chat's record says.
   */
  protected readonly presence = computed(() => {
    if (!this.ownerIsOnline()) return 'Offline';
    const others = Object.keys(this.chat()?.onlineUsers ?? {}).filter((id) => id !== this.userId());
    return others.length ? 'Open' : 'Online';
  });
  /** The last loaded chat, for notifying its owner even if the agent leaves while a message is being sent. */
  private latest: { chat: Chat; ownerIsOnline: boolean } | undefined;

  protected readonly feedback = computed(
    () => ChatFeedbacks.find(({ label }) => label === this.chat()?.feedback)?.icon,
  );
  protected readonly notes = methodResource('getUserNotes', () => [this.ownerId()], { reloadOn: this.chat });
  protected readonly note = computed(() => this.notes.value()?.note ?? '');

  constructor() {
    // Null while the owner is unknown, since there is nobody to watch yet. The brackets are
    // doubled because the first argument is itself a list of ids.
    subscribeTo('connections', () => (this.ownerId() ? [[this.ownerId()!]] : null));
    effect(() => {
      const chat = this.chat();
      // Set only while the chat exists, so a chat that disappears doesn't erase the former value.
      if (chat) this.latest = { chat, ownerIsOnline: this.ownerIsOnline() };
    });

    // Don't let the agent end the chat before reading the owner's new message.
    let known = Infinity;
    // `known` starts at Infinity so that messages already there don't count as new: with 5 from
    // the owner, 5 > Infinity is false and `known` becomes 5. The owner's next message gives 6 > 5
    // and hides the dialog. The agent's own messages aren't counted.
    effect(() => {
      // A count taken before the chat has loaded would be too low and make old messages look new.
      if (!this.subscription.ready()) return;
      const { ownerId, messages = [] } = this.chat() ?? {};
      const count = messages.filter(({ userId }) => userId === ownerId).length;
      // Untracked, so that signals read while hiding the dialog don't rerun this effect.
      if (count > known) untracked(() => this.endDialog()?.hide());
      known = count;
    });
  }

  /** Notifies the chat's owner of a new message or file, unless the owner is known to be online. */
  protected readonly notifyOwner = (text?: string): void => {
    // Reads the plain field and not the signals, which may have lost the chat by now.
    const { chat, ownerIsOnline } = this.latest ?? {};
    if (!chat?.ownerId || ownerIsOnline) return;
    const message = text ? `Ai un mesaj nou: ${text}` : 'Ai un mesaj tip fișier nou';
    this.notify(chat.ownerId, message, { push: true, email: true });
  };

  /**
   * Call this only with a loaded chat that has an owner, because the id is asserted to exist.
   */
  protected notifyAbout({ text }: ChatMessage): void {
    this.notifyDialog().write({
      userId: this.ownerId()!,
      message: text,
      sender: 'Asistență clienți: ',
      link: OWNERS_CHAT,
    });
  }

  protected readonly endChat = userAction(async () => {
    const { _id, ownerId, ownerType, onlineUsers } = this.chat()!;
    // Read before the call, because the presence and the record can change while the server is
    // ending the chat.
    const ownerHasChatOpen = this.ownerIsOnline() && onlineUsers?.[ownerId!];
    await this.connection.call('endChatByAdmin', _id);
    const message = 'Sesiunea de chat cu asistența clienți s-a încheiat. Te rugăm să ne lași o evaulare.';
    // Comes after the call, so a chat that couldn't be ended sends no notification. An owner who
    // has the chat open gets none either.
    if (ownerId && !ownerHasChatOpen) this.notify(ownerId, message, { app: true });
    // Switches the console to the closed chats of the same owner type, where the ended chat now
    // belongs.
    return () => this.console.show({ type: ownerType, closed: true });
  }, 'Chat-ul nu a putut fi închis.');

  private notify(userId: string, message: string, channels: NotificationChannels): void {
    // Not awaited, so a slow notification doesn't hold up the message or the end of the chat.
    void this.connection.call('sendPlatformNotification', userId, message, OWNERS_CHAT, channels);
  }
}
