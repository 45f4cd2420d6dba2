/*
 * Binds the record dialog to user accounts, with their collection, a subscription for the opened
 * id, and the notice of a deletion.
 */
import { Directive } from '@angular/core';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import type { User } from '@model/records/user';
import { RecordDialog } from './record-dialog';

@Directive()
export abstract class UserDialog extends RecordDialog<User> {
  protected readonly records = Users;
  protected readonly subscription = subscribeTo('user', this.subscriptionArgs);
  protected readonly deleted: string = 'Contul a fost șters între timp.';
  /**
   * The same signal as `recordId`, so setting either changes both.
   */
  protected readonly userId = this.recordId;
  protected readonly user = this.shown;
}
