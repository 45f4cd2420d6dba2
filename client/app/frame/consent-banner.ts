import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { refusalNotice } from '@app/services/user-action';
import { AnalyticsService } from '@app/services/analytics.service';
import { allConsentKeys } from '@model/tables/notification-options';

/**
 * Asks a user to choose how to be told of what happens in the account. It stays until the stored choice
 * lets the frame take it away.
 */
@Component({
  selector: 'consent-banner',
  template: `
    <aside class="ui container">
      <div class="ui warning message">
        <p><ng-content /></p>
        <div class="form-actions">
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
    .container {
      padding-bottom: 1rem;
    }
    .message {
      padding: 1rem;
    }
    .form-actions {
      margin-top: 1rem;
    }
  `,
  imports: [RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConsentBannerComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly tellRefusal = refusalNotice();

  protected onButtonClick(): void {
    this.analytics.segmentTrack('Consent Banner Button - Settings', {});
  }

  protected acceptNotifications(): void {
    this.analytics.segmentTrack('Consent Banner Button - Activate Notifications', {});
    const userId = this.accounts.userId();
    if (!userId) return;
    this.connection
      .call('updateMarketingCommunicationOptions', userId, allConsentKeys)
      .catch(this.tellRefusal);
  }
}
