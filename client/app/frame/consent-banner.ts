/*
 * Shows projected text with two ways to react: turn on all notifications at once, or open the
 * settings page. Both clicks are reported to analytics, but only the first calls the server. The
 * banner doesn't hide itself; the parent decides that from the user's record.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { errorToast } from '@app/services/user-action';
import { AnalyticsService } from '@app/services/analytics.service';
import { allConsentKeys } from '@model/tables/notification-options';

/** Asks users to turn on notifications. */
@Component({
  selector: 'consent-banner',
  template: `
    <aside>
      <div class="ui container">
        <p><ng-content /></p>
        <div class="actions">
          <button type="button" class="ui primary button" (click)="acceptNotifications()">
            {{ 'Activează toate notificările' | i18n }}
          </button>
          <a class="ui button" routerLink="/profile/marketing-communication" (click)="onButtonClick()">
            {{ 'Setări' | i18n }}
          </a>
        </div>
      </div>
    </aside>
  `,
  styles: `
    /* A video call fills the window below the menu. */
    :host:has(~ video-meeting-call) {
      display: none;
    }
    aside {
      margin: -1rem 0 1rem;
      padding: 0.75rem 0;
      border-bottom: 1px solid var(--line);
      background: var(--primary-tint);
      font-size: var(--text-small);
    }
    .container {
      display: flex;
      gap: 0.5rem 1.5rem;
      align-items: center;
    }
    p {
      flex: 1;
      margin: 0;
    }
    .actions {
      display: flex;
      gap: 0.5rem;
    }
    .actions > .button {
      flex: 1 0 auto;
      padding-inline: 0.75rem;
      font-size: inherit;
    }
    @media (max-width: 991px) {
      .container {
        flex-direction: column;
        align-items: stretch;
      }
    }
  `,
  imports: [RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConsentBannerComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  /**
   * Created here as a field, so that the handler is ready when a call fails later.
   */
  private readonly showError = errorToast('Notificările nu au putut fi activate.');

  /**
   * Only reports the click; the `routerLink` on the same element does the navigation.
   */
  protected onButtonClick(): void {
    this.analytics.segmentTrack('Consent Banner Button - Settings', {});
  }

  protected acceptNotifications(): void {
    // Reported before the user check, so the event counts clicks, not successful activations.
    this.analytics.segmentTrack('Consent Banner Button - Activate Notifications', {});
    const userId = this.accounts.userId();
    // Without a user ID there is no record to update, so the click ends here silently.
    if (!userId) return;
    // Sends the complete key list, not just the account options. The template ignores the result,
    // so a failure has to be caught here to reach the user.
    this.connection
      .callWithLatestRecords('updateMarketingCommunicationOptions', userId, allConsentKeys)
      .catch(this.showError);
  }
}
