/*
 * Shows a doctor the fees available, the withdrawal form and the past transfers. Nothing below the
 * title bar appears until the profile has loaded. The fees resource itself, not just its value, is
 * handed to the withdrawal form, which can thus reload it and update the sum shown here too.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { RouterLink } from '@angular/router';
import { BackBar } from '@app/kit/back-bar';
import { Loader } from '@app/kit/loader';
import { featureFlag } from '@app/services/feature-flag';
import { ownDoctorProfile, ownFees } from '@app/services/own-doctor';
import { activeContract } from '@model/rules/withdrawals';
import { FeeTransfers } from './fee-transfers';
import { FeeWithdrawal } from './fee-withdrawal';

@Component({
  selector: 'doctor-fees',
  template: `
    <back-bar link="/profile/overview" title="Onorarii" />
    <div class="ui text container">
      @if (profile(); as profile) {
        @if (doctorDocumentsFlag() && !contractIsVerified()) {
          <div class="ui warning message">
            <div class="header">Pentru a putea retrage onorariile, este necesară semnarea contractului</div>
            <p>Mergi în secțiunea documente pentru a încărca contractul și alte documente necesare</p>
            <a class="ui fluid button" routerLink="/profile/documents">
              <i class="file icon" aria-hidden="true"></i>
              Trimite documente
            </a>
          </div>
        }
        <section class="ui segment fees">
          <h2>Onorarii disponibile</h2>
          <p>
            @if (fees.value() === undefined) {
              <span class="ui active inline loader"></span>
            } @else {
              <strong>{{ fees.value() | number }}</strong> lei
            }
          </p>
        </section>
        @if (contractIsVerified()) {
          <fee-withdrawal [profile]="profile" [fees]="fees" />
        }
        <fee-transfers [transfers]="profile.feeTransfers ?? []" />
      }
    </div>
  `,
  styles: `
    .fees {
      text-align: center;
    }
    h2 {
      margin: 0;
    }
    .fees > p {
      height: 3.5rem;
      line-height: 3.5rem;
    }
    .fees strong {
      font-size: var(--text-figure);
    }
  `,
  imports: [DecimalPipe, RouterLink, BackBar, Loader, FeeTransfers, FeeWithdrawal],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorFeesComponent {
  protected readonly profile = ownDoctorProfile();
  /**
   * Controls only the warning about the missing contract. With the flag off, a doctor without a
   * verified contract sees neither the warning nor the withdrawal form.
   */
  protected readonly doctorDocumentsFlag = featureFlag('doctorsDocumentsFlag');
  /**
   * False while the profile is loading, without an active contract and with an unverified one, so
   * the withdrawal form appears only once verification is certain.
   */
  protected readonly contractIsVerified = computed(
    () => !!this.profile() && !!activeContract(this.profile()!)?.verified,
  );

  /**
   * The template compares the value with undefined, so a balance of 0 is shown as a number and not
   * as an endless loader.
   */
  protected readonly fees = ownFees();
}
