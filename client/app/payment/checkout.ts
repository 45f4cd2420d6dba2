import { computed, inject, Signal, signal, untracked } from '@angular/core';
import { textControl } from '@app/kit/form/form-rules';
import { Toasts } from '@app/kit/toast/toasts';
import { TranslateService } from '@app/i18n/translate.service';
import { Accounts } from '@app/data/accounts';
import { answerOf } from '@app/data/answer-of';
import { Codes } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { refusalNotice, userAction } from '@app/services/user-action';
import type { VirtualPracticeDiscountCode } from '@model/records/doctor-profile';
import type { QuestionForm } from '@model/records/question-form';
import { hasValidCardSaved } from '@model/rules/payments';
import { cutToBani, reducedPrice } from '@model/rules/order';
import { DiscountType, ValueType } from '@model/tables/codes';

/** What is about to be paid for. */
export interface Purchase {
  /** Lei, before codes and credits. */
  price(): number;
  doctorId(): string;
  isFollowUp?(): boolean;
  /** On a doctor's practice page: the doctor's own codes, in place of the platform's. */
  practiceCodes?(): readonly VirtualPracticeDiscountCode[] | undefined;
  /** The patient may pay with the credits of the wallet. */
  takesCredits?: boolean;
}

/** The one thing that lowers the price. */
interface Reduction {
  by: 'code' | 'practice' | 'credits';
  /** Lei taken off a price. */
  off(price: number): number;
  code?: string;
  /** Of a code of the practice: the fraction taken off. */
  fraction?: number;
}

/** A fraction in percent; 0.29 alone would become 28.999999999999996. */
const percentOf = (fraction: number): number => Math.round(fraction * 10_000) / 100;

const TOAST = { timeOut: 8000 };

/** The server's refusals of a code, as the field's error keys. */
const refusals: Partial<Record<string, string>> = {
  'Can not use own code': 'own',
  'Cod folosit': 'used',
  'Can not use referral code': 'referral',
};

/** What a purchase comes to after a code or credits. Made by a component, for as long as it lives. */
export class Checkout {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly tellRefusal = refusalNotice('Codul nu a putut fi verificat.');

  /** The code as it is typed; refused, it has an error key that tells why. */
  readonly code = textControl();
  readonly reduction = signal<Reduction | undefined>(undefined);
  readonly price = computed(() => {
    const price = this.purchase.price();
    return cutToBani(Math.max(0, price - (this.reduction()?.off(price) ?? 0)));
  });
  readonly isFree = computed(() => this.price() === 0);
  /** Lei that the patient could pay with. */
  readonly credits = computed(() =>
    this.purchase.takesCredits ? (this.accounts.user()?.patientProfile?.credits ?? 0) : 0,
  );

  /** The platform's code that was tried last, with what it is worth. */
  private readonly triedCode = signal('');
  private readonly codeRecord = computed(() => Codes.findOne(({ code }) => code === this.triedCode()));
  private readonly isReferral = computed(() => this.codeRecord()?.discountType === DiscountType.USER);
  private readonly referralSettings = answerOf('getReferralSettings', () => (this.isReferral() ? [] : null));

  /** What the price tells of its reduction. */
  readonly note: Signal<string> = computed(() => {
    const reduction = this.reduction();
    if (!reduction) return '';
    if (reduction.by === 'practice') {
      return `${this.translate.instant('a fost aplicat discount de')} ${percentOf(reduction.fraction!)}%`;
    }
    const record = reduction.by === 'code' ? this.codeRecord() : undefined;
    const worth = this.isReferral() ? this.referralSettings.value()?.discountValue : record?.value;
    const unit = record?.valueType === ValueType.PERCENTAGE ? '%' : 'lei';
    const value = (record && worth) ?? reduction.off(this.purchase.price());
    return `${this.translate.instant('a fost aplicată o reducere de')} ${value}${unit}`;
  });

  /** A code was tried that only pays together with a card, and credits have paid it all. */
  readonly lacksCard = computed(
    () =>
      this.isFree() &&
      this.reduction()?.by === 'credits' &&
      !!this.codeRecord() &&
      !this.isReferral() &&
      !hasValidCardSaved(this.accounts.user()),
  );

  /** The part of the form that tells the server how the price was lowered. A code that was only typed stays here. */
  readonly formFields = computed(
    (): Pick<QuestionForm, 'promoCode' | 'benefitDiscount' | 'virtualPracticeDiscount' | 'userCredits'> => {
      const { by, code = '', fraction = 0 } = this.reduction() ?? {};
      return {
        promoCode: code,
        benefitDiscount: by === 'code',
        virtualPracticeDiscount: fraction,
        userCredits: by === 'credits' ? this.credits() : 0,
      };
    },
  );

  readonly applyCode = userAction(
    async () => {
      const code = this.code.value.trim().toUpperCase();
      if (!code) return;
      const practiceCodes = this.purchase.practiceCodes?.();
      if (practiceCodes)
        this.applyPracticeCode(practiceCodes.find((known) => known.code.toUpperCase() === code));
      else await this.applyPlatformCode(code);
    },
    (error) => {
      const refusal = refusals[error.error];
      if (refusal) this.refuse(refusal);
      else this.tellRefusal(error);
    },
  );

  constructor(private readonly purchase: Purchase) {
    subscribeTo('code', () => (this.triedCode() ? [this.triedCode()] : null));
  }

  applyCredits(): void {
    const credits = untracked(this.credits);
    this.reduction.set({ by: 'credits', off: (price) => Math.min(price, credits) });
    this.tellNewPrice();
  }

  private applyPracticeCode(code: VirtualPracticeDiscountCode | undefined): void {
    if (!code) return this.refuse('unknownToPractice');
    if (!code.active) return this.refuse('inactive');
    const percent = percentOf(code.discount);
    const worth = { value: percent, valueType: ValueType.PERCENTAGE };
    this.reduction.set({
      by: 'practice',
      off: (price) => price - reducedPrice(price, worth),
      code: code.code,
      fraction: code.discount,
    });
    this.toasts.success(
      `${this.translate.instant('Prețul total al întrebării a fost redus cu')} ${percent}%`,
      this.translate.instant('Codul de discount a fost aplicat!'),
      TOAST,
    );
  }

  private async applyPlatformCode(code: string): Promise<void> {
    this.triedCode.set(code);
    const price = untracked(this.price);
    const { purchase, connection } = this;
    const userId = untracked(this.accounts.userId)!;
    const isFollowUp = !!purchase.isFollowUp?.();
    if (!(await connection.call('canUseCode', code, userId, purchase.doctorId(), isFollowUp, price))) {
      this.code.setValue('');
      return this.refuse('unknown');
    }
    const left = await connection.call('getNewPrice', code, price);
    this.reduction.set({ by: 'code', off: () => price - left, code });
    this.tellNewPrice();
  }

  private refuse(reason: string): void {
    this.code.markAsTouched();
    this.code.setErrors({ [reason]: true });
  }

  private tellNewPrice(): void {
    this.toasts.success(
      `${this.translate.instant('Prețul total al întrebării a fost redus la')} ${untracked(this.price)}.`,
      this.translate.instant('Codul promoțional a fost aplicat!'),
      TOAST,
    );
  }
}
