import { Directive } from '@angular/core';
import { Users } from '@app/data/collections';
import type { User } from '@model/records/user';
import { RecordDialog } from '../shared/record-dialog';

/** A dialog about one user of the list. */
@Directive()
export abstract class UserDialog extends RecordDialog<User> {
  protected readonly records = Users;
  protected readonly userId = this.recordId;
  protected readonly user = this.shown;
}
