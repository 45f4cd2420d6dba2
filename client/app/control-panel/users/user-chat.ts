/*
 * Takes an administrator to the support chat with a user, through a confirmation dialog if no
 * unclosed chat is known. `openChatOf` looks for one in the loaded chats, both when the dialog is
 * asked for and again when the administrator confirms. Both paths end in `show`, which routes to
 * the chat's page. The user rows share `openChatOf`, so their label agrees with what a click does.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Chats, Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL } from '@app/kit/modal/modal';
import type { Chat } from '@model/records/chat';
import { unclosedChatOf } from '@model/rules/support-chats';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';

export const openChatOf = (userId: string): Chat | undefined => unclosedChatOf(Chats.all(), userId);

/** Opens a user's support chat. If there is none, a dialog offers to start one. */
@Component({
  selector: 'user-chat',
  template: `
    <kv-modal class="small" title="Ești sigur că vrei să începi o conversație cu utilizatorul?">
      <modal-content>
        <user-heading [user]="user()" />
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button type="button" class="ui primary button" [busy]="chatWithUser" (click)="chatWithUser()">
          <i class="comment icon" aria-hidden="true"></i>
          Începe
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserChatComponent extends UserDialog {
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);

  override open(userId: string): void {
    const chat = openChatOf(userId);
    if (chat) void this.show(chat._id, userId);
    else super.open(userId);
  }

  /**
   * Looks again for an open chat, since one may have arrived while the dialog was showing, and
   * creates one only if there is still none. If the dialog has moved on to another user during the
   * call, it stays open and no navigation follows.
   */
  protected readonly chatWithUser = this.action(async (userId) => {
    const chatId = openChatOf(userId)?._id ?? (await this.connection.call('createChatByAdmin', userId));
    if (this.userId() !== userId) return undefined;
    this.modal().hide();
    return () => this.show(chatId, userId);
  }, 'Chat-ul nu a putut fi început.');

  private show(chatId: string, userId: string): Promise<boolean> {
    // The router leaves undefined parameters out of the URL, so `type` is simply absent for a user
    // who isn't loaded or has no role.
    const queryParams = { type: Users.get(userId)?.roles?.[0], closed: false };
    return this.router.navigate(['/control-panel/support-chat', chatId], { queryParams });
  }
}
