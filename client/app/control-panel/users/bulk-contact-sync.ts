import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import type { ContactExportResult, ContactRole } from '@model/contract/user-administration';

/** How long the file's URL stays valid, so that the new window can read the file. */
const FILE_LIFETIME_MS = 60_000;

function openOrDownload(data: string, name: string): void {
  const address = URL.createObjectURL(new Blob([data], { type: 'text/csv' }));
  if (!window.open(address, '_blank')) {
    Object.assign(document.createElement('a'), { href: address, download: name }).click();
  }
  setTimeout(() => URL.revokeObjectURL(address), FILE_LIFETIME_MS);
}

@Component({
  selector: 'bulk-contact-sync',
  template: `
    <kv-modal title="Sincronizare contacte">
      <modal-content>
        <div class="ui {{ result() === 'failed' ? 'error' : '' }} message" aria-live="polite">
          {{ text() }}
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button
          type="button"
          class="ui primary button"
          [busy]="result() === null"
          [disabled]="!!result()"
          (click)="syncContact()"
        >
          <i class="download icon" aria-hidden="true"></i>
          Descarcă
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BulkContactSyncComponent {
  private readonly connection = inject(PlatformConnection);
  protected readonly modal = viewChild.required(KvModalComponent);

  private role: ContactRole = 'patient';
  /** Null while the file is loading. */
  protected readonly result = signal<ContactExportResult | 'failed' | null | undefined>(undefined);

  open(role: ContactRole): void {
    this.role = role;
    this.result.set(undefined);
    this.modal().show();
  }

  protected text(): string {
    const result = this.result();
    if (result === undefined) return 'Descarcă contactele ca .csv';
    if (result === null) return 'Se genereaza documentul .csv ...';
    if (result === 'failed') return 'Documentul .csv nu a putut fi generat.';
    return `S-au găsit ${result.count} contacte cu rol ${this.role}`;
  }

  protected async syncContact(): Promise<void> {
    const { role } = this;
    this.result.set(null);
    const result = await this.connection.call('bulkSyncToBrevo', role).catch(() => 'failed' as const);
    // Ignore the file if the dialog was closed or reopened while the file was loading.
    if (this.result() !== null || this.role !== role || !this.modal().isActive()) return;
    if (result !== 'failed') openOrDownload(result.data, `contacte-${role}.csv`);
    this.result.set(result);
  }
}
