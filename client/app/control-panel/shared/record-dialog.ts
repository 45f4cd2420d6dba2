import { AfterViewInit, computed, Directive, effect, linkedSignal, signal, viewChild } from '@angular/core';
import type { Collection, Identified } from '@app/data/collection';
import { KvModalComponent, ModalOptions } from '@app/kit/modal/modal';
import { recordActions } from '@app/services/user-action';
import { isEqual } from '@model/ddp/ejson';

/** The base class of dialogs about one record of a list. A deleted record stays visible until the dialog closes. */
@Directive()
export abstract class RecordDialog<T extends Identified> implements AfterViewInit {
  protected abstract readonly records: Collection<T>;
  /** The dialog needs its own subscription, because the list may stop loading the record. */
  protected abstract readonly subscription: { ready(): boolean };
  /** The notice if somebody else has deleted the record. */
  protected abstract readonly deleted: string;

  protected readonly modal = viewChild.required(KvModalComponent);
  protected readonly recordId = signal<string | undefined>(undefined);
  protected readonly action = recordActions(this.recordId);
  protected readonly subscriptionArgs = (): [recordId: string | undefined] => [this.recordId()];
  private readonly stored = computed(() => this.records.get(this.recordId()));
  protected readonly shown = linkedSignal<{ recordId?: string; stored?: T }, T | undefined>({
    source: () => ({ recordId: this.recordId(), stored: this.stored() }),
    computation: ({ recordId, stored }, last) =>
      stored ?? (last?.source.recordId === recordId ? last?.value : undefined),
  });
  private readonly original = signal<T | undefined>(undefined);
  protected readonly isDeleted = computed(
    () => !!this.shown() && !this.stored() && this.subscription.ready(),
  );

  constructor() {
    effect(() => {
      if (this.recordId()) this.modal().notice.set(this.obstacle());
    });
  }

  ngAfterViewInit(): void {
    this.modal().onModalHide.subscribe(() => this.recordId.set(undefined));
  }

  open(recordId: string, options?: ModalOptions): void {
    this.recordId.set(recordId);
    this.original.set(this.shown());
    this.modal().show(options);
  }

  /** Closes the dialog, unless another record was opened during the server call. */
  protected close(recordId: string): void {
    if (this.recordId() === recordId) this.modal().hide();
  }

  /** Returns true if this value of the record has changed since the dialog opened. */
  protected hasChanged(valueOf: (record: T) => unknown): boolean {
    const [original, latest] = [this.original(), this.shown()];
    return !!original && !!latest && !isEqual(valueOf(original), valueOf(latest));
  }

  /** Returns the notice to show above the dialog's buttons, or an empty string. */
  protected obstacle(): string {
    return this.isDeleted() ? this.deleted : '';
  }
}
