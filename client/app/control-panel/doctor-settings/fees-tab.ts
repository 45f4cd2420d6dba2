/*
 * Puts the doctor's own prices above the history of fee transfers, passing an empty list when the
 * profile has no transfers.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { DoctorPart } from './doctor-part';
import { PriceOverride } from './price-override';
import { TransferHistory } from './transfer-history';

@Component({
  selector: 'fees-tab',
  template: `
    <price-override [doctor]="doctor()" />
    <transfer-history [doctorId]="doctor()._id" [transfers]="profile().feeTransfers ?? []" />
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  imports: [PriceOverride, TransferHistory],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FeesTab extends DoctorPart {}
