/*
 * Asks users in a modal whether they want push notifications before the browser shows its own
 * permission request. A caller starts it with `triggerPWA`, which opens the modal only if
 * notifications can work and are still undecided. The confirming button then requests the
 * permission and, if it is granted, registers the browser with OneSignal.
 */
import { ChangeDetectionStrategy, Component, inject, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { registerServiceWorker, webPushAccount } from '@app/services/service-worker';

@Component({
  selector: 'push-notifications-prompt',
  template: `
    <kv-modal
      class="small"
      [title]="'Dorești să primeşti notificare când doctorul răspunde la întrebare?' | i18n"
    >
      <modal-content>
        <div class="ui info message">
          {{ 'Dacă dorești să fii notificat, va trebui să confirmi apăsând pe butonul' | i18n }}
          <i lang="en">Allow</i> {{ 'ca în imaginea de mai jos' | i18n }}.
        </div>
        <img
          alt=""
          loading="lazy"
          width="480"
          height="320"
          src="assets/allow-notifications-on-{{ isComputer() ? 'desktop' : 'mobile' }}.png"
        />
      </modal-content>
      <modal-actions>
        <button closesModal>
          {{ 'Nu doresc notificare' | i18n }}
        </button>
        <button type="button" class="ui primary button" (click)="allowWebPushNotification()">
          {{ 'Da, notifică' | i18n }}
        </button>
      </modal-actions>
    </kv-modal>
  `,
  styleUrl: './prompt-picture.css',
  imports: [TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PushNotificationsPrompt {
  protected readonly isComputer = inject(BreakpointService).isComputer;
  readonly pushNotificationsModal = viewChild.required(KvModalComponent);

  /** Offers notifications if they are possible and the user hasn't allowed or denied them. */
  async triggerPWA(): Promise<void> {
    const isRegistered = await registerServiceWorker();
    const canNotify = isRegistered && !!webPushAccount();
    // Once a user has allowed or denied notifications, the permission is no longer `default` and
    // the modal stays closed. The same holds for browsers without `Notification`, where the value
    // is undefined.
    if (canNotify && window.Notification?.permission === 'default') this.pushNotificationsModal().show();
  }

  protected async allowWebPushNotification(): Promise<void> {
    this.pushNotificationsModal().hide();
    // A denied or dismissed request ends here, as does a browser without `Notification`, for which
    // the awaited value is undefined.
    if ((await window.Notification?.requestPermission()) !== 'granted') return;
    // The registration is passed as a function, so that OneSignal can run it when its script is
    // ready. If the global doesn't exist, nothing happens.
    window.OneSignal?.push(() => window.OneSignal!.registerForPushNotifications());
  }
}
