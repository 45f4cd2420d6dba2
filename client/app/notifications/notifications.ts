import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/platform/accounts';
import { leadOn } from '@app/services/lead-on';
import { NotificationListComponent } from './notification-list';

/** All notifications of the signed-in user. */
@Component({
  selector: 'notifications',
  templateUrl: './notifications.html',
  styles: `
    .ui.segment {
      padding: 0;
      overflow: hidden;
    }
    h1,
    p {
      margin: 0;
      padding: 1rem;
    }
    p {
      padding-block: 3rem;
      font-size: 1.2rem;
      text-align: center;
    }
  `,
  imports: [TranslatePipe, NotificationListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotificationsComponent {
  private readonly accounts = inject(Accounts);
  protected readonly user = this.accounts.user;

  constructor() {
    const router = inject(Router);
    leadOn(
      () => !this.accounts.userId() && '/login',
      (login) => router.navigateByUrl(login),
    );
  }
}
