import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL } from '@app/kit/modal/modal';
import type { ContactSyncResult } from '@model/contract/user-administration';
import type { PlatformError } from '@model/ddp/messages';
import { RecordText } from '../shared/record-text';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';

@Component({
  selector: 'contact-sync',
  template: `
    <kv-modal title="Sincronizare contact">
      <modal-content>
        <user-heading [user]="user()" />
        <div aria-live="polite">
          @if (result(); as result) {
            <div class="ui message">
              <div class="header">Request</div>
              <record-text [record]="result.request" />
            </div>
            <div class="ui {{ outcome() }} message">
              <div class="header">Response</div>
              <record-text [record]="result.response" />
            </div>
          } @else {
            <div class="ui message">
              {{ result() === null ? 'Așteptăm răspuns de la Brevo ...' : 'Sincronizează contact cu Brevo' }}
            </div>
          }
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button type="button" class="ui primary button" [busy]="result() === null" (click)="syncContact()">
          <i class="exchange icon" aria-hidden="true"></i>
          Sincronizează
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, RecordText, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContactSyncComponent extends UserDialog {
  private readonly connection = inject(PlatformConnection);

  /** Null while waiting for the response. */
  protected readonly result = signal<ContactSyncResult | null | undefined>(undefined);
  protected readonly outcome = computed(() => {
    const status = this.result()?.response.status ?? 0;
    if (status >= 200 && status < 300) return 'success';
    return status >= 400 && status < 600 ? 'error' : '';
  });

  override open(userId: string): void {
    this.result.set(undefined);
    super.open(userId);
  }

  protected async syncContact(): Promise<void> {
    const userId = this.userId()!;
    this.result.set(null);
    const result = await this.connection
      .call('syncUserToBrevo', userId)
      .catch(({ error, reason }: PlatformError) => ({ request: undefined, response: { error, reason } }));
    // During the server call, the dialog may have been opened for another user.
    if (this.userId() === userId && this.result() === null) this.result.set(result);
  }
}
