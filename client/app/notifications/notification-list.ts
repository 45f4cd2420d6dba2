/*
 * Lists the user's notifications and handles a click on one: it tells the parent, reports the view
 * to the server, checks a doctor's access where needed and then navigates. The access check may
 * take a while, so the address from before it is compared again before leaving the page.
 */
import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { infiniteList } from '@app/kit/infinite-list';
import { NearEndDirective } from '@app/kit/near-end';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { Toasts } from '@app/kit/toast/toasts';
import { AgoPipe } from '@app/pipes/human-relative-time.pipe';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { retryUntilAnswered } from '@app/data/connection-errors';
import { currentPath } from '@app/services/current-path';
import type { UserNotification } from '@model/records/user';

/**
 * Matches the entire link, without a leading slash and with an id of at least 10 letters or
 * digits. Links of another form, such as `conversations/abc`, skip the access check and are
 * navigated to directly.
 */
const CONVERSATION = /^conversations\/([A-Za-z0-9]{10,})$/;

@Component({
  selector: 'notification-list',
  templateUrl: './notification-list.html',
  styleUrl: './notification-list.css',
  imports: [NearEndDirective, TranslatePipe, AgoPipe, KvTooltipDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotificationListComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly toasts = inject(Toasts);
  private readonly path = currentPath();

  /** Must start with the newest notification, because the server identifies notifications by their index. */
  readonly notifications = input.required<readonly UserNotification[]>();
  readonly picked = output();
  protected readonly rows = infiniteList(this.notifications);

  /**
   * `index` must be the position in the full `notifications` input, since it is sent to the server
   * as it is.
   */
  protected async viewNotification(index: number, { link }: UserNotification): Promise<void> {
    // Emitted before anything else, so the parent hears of the click even if no navigation
    // follows.
    this.picked.emit();
    // Not awaited: navigation doesn't depend on the server's reply.
    this.connection.callUnlessImpersonating('viewNotification', index);
    if (!link) return;
    const [, questionId] = CONVERSATION.exec(link) ?? [];
    const { url } = this.router;
    // Read before navigating, because afterwards it could no longer show whether the conversation
    // was already open.
    const path = this.path();
    // Doctors may have lost access to the question since the notification was sent.
    if (questionId && this.accounts.user()?.doctorProfile && !(await this.isOpenToDoctor(questionId))) return;
    // Don't navigate if the user has opened another page while the request was running.
    if (this.router.url !== url) return;
    await this.router.navigateByUrl(link);
    // If the conversation was already open, show its latest answer.
    if (this.path() === path) document.querySelector('answer-card:last-of-type')?.scrollIntoView();
  }

  private async isOpenToDoctor(questionId: string): Promise<boolean> {
    try {
      // A function rather than a promise, so the retry helper can send a new request for each
      // attempt.
      const ask = () => this.connection.call('currentDoctorCanViewConversation', questionId);
      if (await retryUntilAnswered(ask)) return true;
    } catch {
      // A failed request keeps the doctor on the page without the warning, which is shown only for
      // an actual negative answer.
      return false;
    }
    this.toasts.warning(
      'Puteți să ignorați această întrebare. Conversațiile active le găsiți tot timpul în secțiunea "În așteptare"',
      'Conversația nu mai este valabilă',
      { timeOut: 8000 },
    );
    return false;
  }
}
