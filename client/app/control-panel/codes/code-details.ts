/*
 * Shows the record of one discount code in a dialog. `open()` looks the code up and passes it to
 * the template through a signal.
 */
import { ChangeDetectionStrategy, Component, signal, viewChild } from '@angular/core';
import { Codes } from '@app/data/collections';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import type { DiscountCode } from '@model/records/discount-code';
import { RecordText } from '../shared/record-text';

@Component({
  selector: 'code-details',
  template: `
    <kv-modal title="Detalii cod">
      <modal-content><record-text [record]="codes()" /></modal-content>
      <modal-actions>
        <button closesModal class="primary"><i class="check icon" aria-hidden="true"></i>Închide</button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [RecordText, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CodeDetailsComponent {
  protected readonly modal = viewChild.required(KvModalComponent);
  protected readonly codes = signal<readonly DiscountCode[]>([]);

  open(codeId: string): void {
    // The id must belong to a loaded code, as the assertion checks nothing at run time. The dialog
    // keeps this record until `open()` is called again.
    this.codes.set([Codes.get(codeId)!]);
    this.modal().show();
  }
}
