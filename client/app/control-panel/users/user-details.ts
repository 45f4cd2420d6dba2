import { ChangeDetectionStrategy, Component, computed, signal, viewChild } from '@angular/core';
import { Users } from '@app/data/collections';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { RecordText } from '../shared/record-text';
import { UserHeading } from '../shared/user-heading';

/** All that the client has of a user. */
@Component({
  selector: 'user-details',
  template: `
    <kv-modal title="Detalii utlizator">
      <modal-content>
        @if (user(); as user) {
          <user-heading [user]="user" />
          <record-text [record]="user" />
        }
      </modal-content>
    </kv-modal>
  `,
  imports: [RecordText, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserDetailsComponent {
  private readonly userId = signal<string | undefined>(undefined);
  private readonly modal = viewChild.required(KvModalComponent);
  protected readonly user = computed(() => Users.get(this.userId()));

  open(userId: string): void {
    this.userId.set(userId);
    this.modal().show();
  }
}
