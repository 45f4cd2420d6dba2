import { computed, Directive, signal, viewChild } from '@angular/core';
import type { Collection, Identified } from '@app/data/collection';
import { KvModalComponent, ModalOptions } from '@app/kit/modal/modal';

/** What the dialogs about one record of a list share. They show the record as it is, and change it by calls. */
@Directive()
export abstract class RecordDialog<T extends Identified> {
  protected abstract readonly records: Collection<T>;

  protected readonly modal = viewChild.required(KvModalComponent);
  protected readonly recordId = signal<string | undefined>(undefined);
  protected readonly shown = computed(() => this.records.get(this.recordId()));

  open(recordId: string, options?: ModalOptions): void {
    this.recordId.set(recordId);
    this.modal().show(options);
  }
}
