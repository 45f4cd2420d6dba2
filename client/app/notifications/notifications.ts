/*
 * Page around the notification list; the class only hands the account service to its template,
 * which does the rest.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { EmptyState } from '@app/kit/empty-state';
import { Loader } from '@app/kit/loader';
import { Accounts } from '@app/data/accounts';
import { NotificationListComponent } from './notification-list';

/**
 * The segment gives up its padding and clips its content at the edges, so the heading brings its
 * own `--gap` padding.
 */
@Component({
  selector: 'notifications',
  templateUrl: './notifications.html',
  styles: `
    .ui.segment {
      padding: 0;
      overflow: hidden;
    }
    h1 {
      margin: 0;
      padding: var(--gap);
    }
  `,
  imports: [EmptyState, TranslatePipe, Loader, NotificationListComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class NotificationsComponent {
  protected readonly accounts = inject(Accounts);
}
