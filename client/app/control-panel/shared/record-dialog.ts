import { AfterViewInit, computed, Directive, effect, linkedSignal, signal, viewChild } from '@angular/core';
import type { Collection, Identified } from '@app/data/collection';
import { KvModalComponent, ModalOptions } from '@app/kit/modal/modal';
import { recordActions } from '@app/services/user-action';

/**
 * What the dialogs about one record of a list share. They show the record as it is, and change it by calls. The record
 * may leave the list beneath at any time, so an open dialog brings it by itself; a deleted one stays as it was last.
 */
@Directive()
export abstract class RecordDialog<T extends Identified> implements AfterViewInit {
  protected abstract readonly records: Collection<T>;
  /** Brings the record that `held` names. */
  protected abstract readonly subscription: { ready(): boolean };
  /** What is told of a record that somebody else has deleted. */
  protected abstract readonly deleted: string;

  protected readonly modal = viewChild.required(KvModalComponent);
  protected readonly recordId = signal<string | undefined>(undefined);
  /** Creates an action on the open record. */
  protected readonly action = recordActions(this.recordId);
  /** The arguments of what an open dialog subscribes to. */
  protected readonly held = (): [recordId: string | undefined] => [this.recordId()];
  private readonly stored = computed(() => this.records.get(this.recordId()));
  protected readonly shown = linkedSignal<{ recordId?: string; stored?: T }, T | undefined>({
    source: () => ({ recordId: this.recordId(), stored: this.stored() }),
    computation: ({ recordId, stored }, last) =>
      stored ?? (last?.source.recordId === recordId ? last?.value : undefined),
  });
  protected readonly isDeleted = computed(
    () => !!this.shown() && !this.stored() && this.subscription.ready(),
  );

  constructor() {
    effect(() => {
      if (this.recordId()) this.modal().notice.set(this.news());
    });
  }

  ngAfterViewInit(): void {
    this.modal().onModalHide.subscribe(() => this.recordId.set(undefined));
  }

  open(recordId: string, options?: ModalOptions): void {
    this.recordId.set(recordId);
    this.modal().show(options);
  }

  /** Closes the dialog after a call, unless it shows another record by now. */
  protected close(recordId: string): void {
    if (this.recordId() === recordId) this.modal().hide();
  }

  /** What somebody else has done meanwhile, if it leaves nothing to do here. */
  protected news(): string {
    return this.isDeleted() ? this.deleted : '';
  }
}
