import { computed, inject, signal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { currentTime } from '@app/data/clock';
import { Codes } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { isPermanentlyRefused, isTemporary } from '@app/data/connection-errors';
import { TranslateService } from '@app/i18n/translate.service';
import { textControl } from '@app/kit/form/form-rules';
import { Toasts } from '@app/kit/toast/toasts';
import { errorToast, userAction } from '@app/services/user-action';
import type { PlatformError } from '@model/ddp/messages';
import type { VirtualPracticeDiscountCode } from '@model/records/doctor-profile';
import { Bill, cutToBani, practiceCode, practiceReduction, reducedPrice, Reduction } from '@model/rules/bill';
import { hasValidCardSaved } from '@model/rules/payments';
import { DiscountType, ValueType } from '@model/tables/codes';
import type { OrderTerms } from './order-terms';

const TOAST = { timeOut: 8000 };

/** Maps the server's error codes to the error keys of the field. */
const refusals: Partial<Record<string, string>> = {
  'Can not use own code': 'own',
  'Cod folosit': 'used',
  'Can not use referral code': 'referral',
};

export class PriceReduction {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly showError = errorToast('Codul nu a putut fi verificat.');

  /** The text of the field when the last code was accepted or refused. */
  private checkedText = '';
  private refused: { text: string; reason: string } | undefined;
  readonly code = textControl([
    ({ value }) => {
      if (value !== this.refused?.text) this.refused = undefined;
      return this.refused ? { [this.refused.reason]: true } : null;
    },
  ]);
  /** The applied discount, with the value that the patient has seen. */
  readonly chosen = signal<Reduction | undefined>(undefined);
  /** The patient's credits in lei. 0 if credits can't be used for this order. */
  readonly credits = computed(() =>
    this.terms.takesCredits ? Math.max(0, this.accounts.user()?.patientProfile?.credits ?? 0) : 0,
  );

  /** The last discount code that the patient has entered. Not used in a doctor's practice, which has its own codes. */
  private readonly triedCode = signal('');
  private readonly codeRecord = computed(() => Codes.findOne(({ code }) => code === this.triedCode()));

  readonly note = computed(() => {
    const { reduction, off } = this.bill();
    if (!reduction) return '';
    const { value, valueType } = reduction.worth ?? {};
    const isPercentage = valueType === ValueType.PERCENTAGE;
    const words =
      reduction.by === 'practiceCode' ? 'a fost aplicat discount de' : 'a fost aplicată o reducere de';
    return `${this.translate.instant(words)} ${isPercentage ? `${value}%` : `${off}lei`}`;
  });

  /** True if the page should say that discount codes need a saved card. */
  readonly lacksCard = computed(
    () =>
      !this.bill().total &&
      this.chosen()?.by === 'credits' &&
      !!this.codeRecord() &&
      this.codeRecord()!.discountType !== DiscountType.USER &&
      !hasValidCardSaved(this.accounts.user(), currentTime()),
  );

  readonly applyCode = userAction(
    async () => {
      const code = this.code.value.trim().toUpperCase();
      if (!code) return;
      if (this.terms.form().isVirtualPractice) {
        this.applyPracticeCode(practiceCode(this.terms.pricing().doctor, code));
      } else await this.applyPlatformCode(code);
      this.checkedText = this.code.value;
    },
    (refusal) => {
      // After a temporary error, the next click on the payment button checks the code again.
      if (!isTemporary(refusal)) this.checkedText = this.code.value;
      if (!this.showReason(refusal)) this.showError(refusal);
    },
  );

  constructor(
    private readonly terms: OrderTerms,
    private readonly bill: () => Bill,
  ) {
    subscribeTo('code', () => (this.triedCode() ? [this.triedCode()] : null));
  }

  hasUncheckedCode(): boolean {
    return !this.chosen() && !!this.code.value.trim() && this.code.value !== this.checkedText;
  }

  applyCredits(): void {
    this.apply({ by: 'credits', credits: this.credits() });
  }

  /** Returns the applied discount with its current value, if it is still valid. */
  async renewed(price: number): Promise<Reduction | undefined> {
    const chosen = this.chosen();
    if (chosen?.by === 'credits') {
      const credits = this.credits();
      return credits ? { by: 'credits', credits } : undefined;
    }
    if (chosen?.by === 'practiceCode') {
      const code = practiceCode(this.terms.pricing().doctor, chosen.code!);
      return code?.active ? practiceReduction(code) : undefined;
    }
    return (
      chosen &&
      this.platformCode(chosen.code!, price).catch((error: PlatformError) => {
        if (isTemporary(error)) {
          // Show the field again, so that the patient can also pay without the code. The next click checks the code.
          this.chosen.set(undefined);
          this.checkedText = '';
        }
        if (!isPermanentlyRefused(error)) throw error;
        this.showReason(error);
        return undefined;
      })
    );
  }

  private async applyPlatformCode(code: string): Promise<void> {
    this.triedCode.set(code);
    const reduction = await this.platformCode(code, this.bill().price);
    if (reduction) return this.apply(reduction);
    this.code.setValue('');
    this.refuse('unknown');
  }

  private applyPracticeCode(code: VirtualPracticeDiscountCode | undefined): void {
    if (!code) return this.refuse('unknownToPractice');
    if (!code.active) return this.refuse('inactive');
    const reduction = practiceReduction(code);
    this.chosen.set(reduction);
    this.toasts.success(
      `${this.translate.instant('Prețul total al întrebării a fost redus cu')} ${reduction.worth!.value}%`,
      this.translate.instant('Codul de discount a fost aplicat!'),
      TOAST,
    );
  }

  /** Returns the discount for a code. Fails or returns undefined if the code can't be used. */
  private async platformCode(code: string, price: number): Promise<Reduction | undefined> {
    const { connection, terms } = this;
    const { doctorId } = terms.pricing();
    const userId = this.accounts.userId()!;
    const { isFollowUp } = terms.form();
    if (!(await connection.call('canUseCode', code, userId, doctorId, !!isFollowUp, price))) return undefined;
    const newPrice = cutToBani(await connection.call('getNewPrice', code, price));
    // Show the stored discount, such as 10%, only if it leads to the price from the server.
    const { value, valueType } = this.codeRecord() ?? {};
    const isWorth = valueType && reducedPrice(price, { value, valueType }) === newPrice;
    const worth = isWorth
      ? { value, valueType }
      : { value: cutToBani(price - newPrice), valueType: ValueType.FLAT };
    return { by: 'code', code, worth };
  }

  private apply(reduction: Reduction): void {
    this.chosen.set(reduction);
    this.toasts.success(
      `${this.translate.instant('Prețul total al întrebării a fost redus la')} ${this.bill().total}.`,
      this.translate.instant('Codul promoțional a fost aplicat!'),
      TOAST,
    );
  }

  private showReason({ error = '' }: Partial<PlatformError>): boolean {
    const reason = refusals[error];
    if (reason) this.refuse(reason);
    return !!reason;
  }

  private refuse(reason: string): void {
    this.refused = { text: this.code.value, reason };
    this.code.updateValueAndValidity();
    this.code.markAsTouched();
  }
}
