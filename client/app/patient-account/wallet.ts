/*
 * Presents the patient's saved card and lets it be removed. The view model is derived from the
 * card in the user's record, so the page changes when that record does, not when the removal call
 * returns. Loaded users without a patient profile are sent to the profile overview.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { BackBar } from '@app/kit/back-bar';
import { EmptyState } from '@app/kit/empty-state';
import { IconButton } from '@app/kit/icon-button';
import { navigateWhen } from '@app/services/navigate-when';
import { userAction } from '@app/services/user-action';

/** Icon names by the card number's first digit. */
const brands: Partial<Record<string, string>> = { 4: 'cc visa', 5: 'cc mastercard' };

@Component({
  selector: 'wallet',
  templateUrl: './wallet.html',
  styleUrl: './wallet.css',
  imports: [IconButton, BusyDirective, TranslatePipe, BackBar, EmptyState],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class WalletComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly user = inject(Accounts).user;
  protected readonly loadedUser = inject(Accounts).loadedUser;

  private readonly card = computed(() => this.user()?.patientProfile?.mobilpay);
  /**
   * Undefined without an expiry date, which counts as having no saved card.
   */
  protected readonly wallet = computed(() => {
    const { panMasked = '', tokenExpirationDate } = this.card() ?? {};
    if (!tokenExpirationDate) return undefined;
    // For `4****1234` this gives the icon `cc visa` and the digits `1234`. An empty number falls
    // back to the general card icon and empty digits.
    return {
      brand: brands[panMasked.charAt(0)] ?? 'credit card',
      lastDigits: panMasked.split('*').at(-1),
      expDate: monthOf(new Date(tokenExpirationDate)),
    };
  });
  /**
   * Can be set by the template, but falls back to false whenever the card changes, so a
   * confirmation for one card never carries over to another.
   */
  protected readonly confirmRemoval = linkedSignal({ source: this.card, computation: () => false });

  constructor() {
    const router = inject(Router);
    // Checks `loadedUser` first, so a patient isn't redirected while the account is still loading.
    navigateWhen(
      () => !!this.loadedUser() && !this.loadedUser()!.patientProfile,
      () => router.navigateByUrl('/profile/overview'),
    );
  }

  protected readonly removeCard = userAction(
    () => this.connection.call('removeCard'),
    'Cardul nu a putut fi șters.',
  );
}

/** Returns a text like "03/27". */
const monthOf = (date: Date): string =>
  date.toLocaleDateString('en-GB', { month: '2-digit', year: '2-digit' });
