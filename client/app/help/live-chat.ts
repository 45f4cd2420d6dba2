/*
 * Hosts the page of the user's own support chat and lets them end it, with or without an emoji as
 * feedback. ownChat() supplies the record; if there turns out to be none, the page moves to help,
 * and if the feature is off, requireSupportChat() opens the profile. Both ending actions wait for
 * their server call and then share notifyAboutEnd() for the toast and the message to the other
 * member.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BackBar } from '@app/kit/back-bar';
import { BusyDirective } from '@app/kit/busy';
import { Toasts } from '@app/kit/toast/toasts';
import { navigateWhen } from '@app/services/navigate-when';
import { userAction } from '@app/services/user-action';
import type { NotificationChannels } from '@model/contract/notifications';
import type { Chat } from '@model/records/chat';
import { ChatFeedbacks } from '@model/tables/chat';
import { ChatPanel } from './chat-panel';
import { ownChat, requireSupportChat } from './own-chat';

const NOT_ENDED = 'Conversația nu a putut fi încheiată.';

@Component({
  selector: 'live-chat',
  templateUrl: './live-chat.html',
  styleUrl: './live-chat.css',
  host: { class: 'window-high' },
  imports: [BackBar, BusyDirective, ChatPanel, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class LiveChatComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  /**
   * The route's query observable emits on subscription, so requireSync holds and the signal never
   * starts as undefined.
   */
  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap, { requireSync: true });
  protected readonly backLink = computed(() => {
    // With ?baseId=q1 the link is /conversations/q1. A missing or empty value leads to the
    // profile.
    const questionId = this.query().get('baseId');
    return questionId ? `/conversations/${questionId}` : '/profile/overview';
  });

  private readonly current = ownChat();
  protected readonly chat = this.current.record;
  protected readonly emojis = ChatFeedbacks;

  constructor() {
    const router = inject(Router);
    requireSupportChat();
    // isKnown has to be true first. Before that, a missing chat may simply not have arrived, and
    // the user would be sent away from a chat that exists.
    navigateWhen(
      () => this.current.isKnown() && !this.chat() && '/help',
      (address) => router.navigateByUrl(address, { replaceUrl: true }),
    );
  }

  protected readonly onEmojiClick = userAction(async ({ icon, label }: (typeof ChatFeedbacks)[number]) => {
    // Taken before the call, so that the notification can still be built if the live record
    // changes or disappears while the server works.
    const chat = this.chat()!;
    // The server stores the label, while the notification text shows the icon.
    await this.connection.call('addChatFeedback', chat._id, label);
    const text = `a încheiat conversația cu feedback-ul: ${icon}`;
    // Feedback is announced by app, email and push. Ending without feedback uses the app channel
    // alone.
    this.notifyAboutEnd(chat, text, { app: true, email: true, push: true });
  }, NOT_ENDED);

  protected readonly endChat = userAction(async () => {
    const chat = this.chat()!;
    await this.connection.call('endChatByOwner', chat._id);
    this.notifyAboutEnd(chat, 'a încheiat conversația', { app: true });
  }, NOT_ENDED);

  private notifyAboutEnd(chat: Chat, text: string, channels: NotificationChannels): void {
    this.toasts.info(this.translate.instant('Conversația a fost încheiată!'));
    const { _id, ownerId, ownerType, ownerName, members } = chat;
    // The recipient is the first member who isn't the owner: for owner u1 and members u1 and a7,
    // that is a7. The call isn't awaited, so its result doesn't hold up or fail the action that
    // ended the chat.
    void this.connection.call(
      'sendPlatformNotification',
      members?.find((id) => id !== ownerId),
      `${ownerType === 'patient' ? 'Pacientul' : 'Doctorul'} ${ownerName} ${text}`,
      `/control-panel/support-chat/${_id}?type=${ownerType}&closed=true`,
      channels,
    );
  }
}
