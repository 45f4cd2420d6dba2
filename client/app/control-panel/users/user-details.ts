import { ChangeDetectionStrategy, Component } from '@angular/core';
import { KV_MODAL } from '@app/kit/modal/modal';
import { RecordText } from '../shared/record-text';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from './user-dialog';

/** All that the client has of a user. */
@Component({
  selector: 'user-details',
  template: `
    <kv-modal title="Detalii utlizator">
      <modal-content>
        <user-heading [user]="user()" />
        @if (user()) {
          <record-text [record]="user()" />
        }
      </modal-content>
    </kv-modal>
  `,
  imports: [RecordText, UserHeading, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserDetailsComponent extends UserDialog {}
