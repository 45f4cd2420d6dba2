/*
 * Shows an administrator the whole record of a user as text. The record passes through a computed
 * copy first, so that what the login services store about the user doesn't reach the screen.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { KV_MODAL } from '@app/kit/modal/modal';
import type { User } from '@model/records/user';
import { RecordText } from '../shared/record-text';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';

@Component({
  selector: 'user-details',
  template: `
    <kv-modal noActions title="Detalii utlizator">
      <modal-content>
        <user-heading [user]="user()" />
        @if (record(); as record) {
          <record-text [record]="record" />
        }
      </modal-content>
    </kv-modal>
  `,
  imports: [RecordText, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserDetailsComponent extends UserDialog {
  /** The user's record, in which `true` replaces the credentials of login services. */
  protected readonly record = computed(() => {
    // With services `password` and `google`, the copy holds `{ password: true, google: true }`, so
    // the names stay visible. Spreading into a new object leaves the record in the collection
    // untouched.
    const user = this.user();
    if (!user?.services) return user;
    const services = Object.keys(user.services).map((service) => [service, true]);
    return { ...user, services: Object.fromEntries(services) as User['services'] };
  });
}
