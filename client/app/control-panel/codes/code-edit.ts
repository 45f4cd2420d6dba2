/*
 * Shows a dialog with a switch that turns a discount code on or off. `open()` copies the code from
 * the collection into a signal, and the switch passes that copy to `updateStatus`, which closes
 * the dialog and sends the opposite status. The signal isn't updated afterwards, so the new status
 * appears when `open()` reads the code again.
 */
import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { Codes } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { KvSwitchDirective } from '@app/kit/switch';
import { userAction } from '@app/services/user-action';
import type { DiscountCode } from '@model/records/discount-code';

@Component({
  selector: 'code-edit',
  template: `
    <kv-modal class="tiny" title="Editeaza cod">
      <modal-content>
        @if (code(); as code) {
          <p class="status">
            Status
            <span class="ui toggle checkbox">
              <input
                id="code-status"
                aria-label="Status"
                [kvSwitch]="!!code.active"
                (change)="updateStatus(code)"
              />
              <label for="code-status">{{ code.active ? 'ACTIVAT' : 'DEZACTIVAT' }}</label>
            </span>
          </p>
        }
      </modal-content>
      <modal-actions>
        <button closesModal class="primary"><i class="check icon" aria-hidden="true"></i>Închide</button>
      </modal-actions>
    </kv-modal>
  `,
  styles: `
    .status {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
  `,
  imports: [KvSwitchDirective, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CodeEditComponent {
  private readonly connection = inject(PlatformConnection);
  protected readonly modal = viewChild.required(KvModalComponent);
  protected readonly code = signal<DiscountCode | undefined>(undefined);

  open(codeId: string): void {
    // If the id isn't found, the signal is undefined, and the dialog opens without the switch.
    this.code.set(Codes.get(codeId));
    this.modal().show();
  }

  /**
   * The new status comes from the copy shown, not from the input: a code with `active` true sends
   * false, and one without the field sends true.
   */
  protected readonly updateStatus = userAction(({ _id, active }: DiscountCode) => {
    this.modal().hide();
    return this.connection.call('updateCodeStatus', _id, !active);
  }, 'Starea codului nu a putut fi schimbată.');
}
