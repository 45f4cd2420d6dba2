import { computed, Directive, signal, viewChild } from '@angular/core';
import { Users } from '@app/data/collections';
import { KvModalComponent, ModalOptions } from '@app/kit/modal/modal';

/** What the dialogs about one user of the list share. They show the record as it is, and change it by calls. */
@Directive()
export abstract class UserDialog {
  protected readonly modal = viewChild.required(KvModalComponent);
  protected readonly userId = signal<string | undefined>(undefined);
  protected readonly user = computed(() => Users.get(this.userId()));

  open(userId: string, options?: ModalOptions): void {
    this.userId.set(userId);
    this.modal().show(options);
  }
}
