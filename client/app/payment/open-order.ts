import { computed, DestroyRef, inject, linkedSignal, signal, WritableSignal } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { renewTime } from '@app/data/clock';
import { recordsChanged } from '@app/data/connection-errors';
import { trackSave } from '@app/data/exactly-once';
import { onFirstValue } from '@app/data/on-first-value';
import { storedLanguage } from '@app/i18n/translate.service';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { FlowOutlets } from '@app/services/flow-outlets';
import { errorToast, UserAction } from '@app/services/user-action';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { PlatformError } from '@model/ddp/messages';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import { Bill, BillChange, billChanges, calculateBill, cutToBani, Reduction } from '@model/rules/bill';
import type { PriceLine } from '@model/rules/price-lines';
import { paymentIsSuccessful } from '@model/rules/payments';
import { canBeAsked } from '@model/rules/question-doctors';
import { redirectToCardProcessor } from './card-redirect';
import type { OrderTerms, ReductionFields } from './order-terms';
import { OrderSender } from './order-sender';
import { PaymentFlow } from './payment-flow';
import { PriceReduction } from './price-reduction';

interface OrderDialog {
  /** Returns true if the order can be sent. Otherwise shows the reason. */
  isReady(): boolean;
  report(bill: Bill): void;
  /** Resolves with false if the page didn't open. */
  open(questionId: string, isFree: boolean): Promise<boolean>;
  close(): void;
  /** True if free questions can't be sent from the English version. */
  isFreeInRomanianOnly?: boolean;
  /** If set, orders in the English version cause an analytics event that starts with this word. */
  attempt?: string;
  showError?(refusal: Partial<PlatformError>): boolean;
  /** Analytics scripts find the payment form by this id. */
  formId?: string;
}

const ENGLISH_REFUSAL_DELAY_MS = 5000;

export class OpenOrder extends PaymentFlow {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly outlets = inject(FlowOutlets);
  private readonly router = inject(Router);

  private readonly showNotSent = errorToast('Întrebarea nu a fost trimisă.');
  readonly sender: OrderSender;
  readonly reduction: PriceReduction;
  /** The prices in the summary, while it is visible. */
  private readonly shown = signal<readonly PriceLine[] | undefined>(undefined);
  readonly bill = computed(() => calculateBill(this.shown() ?? this.terms.lines(), this.reduction.chosen()));
  readonly changes = linkedSignal<unknown, readonly BillChange[]>({
    source: () => this.reduction.chosen(),
    computation: () => [],
  });

  constructor(
    private readonly terms: OrderTerms,
    saveCard?: WritableSignal<boolean>,
  ) {
    super(saveCard);
    this.sender = new OrderSender(terms);
    this.reduction = new PriceReduction(terms, this.bill);
  }

  showBill(): void {
    this.shown.set(this.terms.lines());
  }
  hideBill(): void {
    this.shown.set(undefined);
    this.changes.set([]);
  }

  /** Creates the action that sends the order at the visible price. */
  sendAction(dialog: OrderDialog): UserAction<[]> {
    const submit = this.action(
      async () => {
        if (this.sender.sent()) return this.leaveForSent(dialog);
        const agreed = this.bill();
        const sending = this.checkAndSend(dialog, agreed);
        // If the patient closes the form meanwhile, its subscriptions stay until the order has been sent.
        trackSave(sending);
        const result = await sending;
        if (!result) {
          // The closed form can't show the reason.
          if (this.destroyRef.destroyed && !this.sender.sent()) this.showNotSent();
          return false;
        }
        const question = this.sender.sent();
        const { mobilpay, questionId = question?._id } = result;
        const price = cutToBani(question?.type?.price ?? agreed.total);
        const isClosed = this.destroyRef.destroyed;
        // If the price has changed or the form was closed, the question's page shows the price before the payment.
        if (mobilpay && price === agreed.total && !isClosed)
          return redirectToCardProcessor(mobilpay, questionId, dialog.formId);
        if (isClosed && !price) this.showSentToast();
        else await this.openQuestion(dialog, questionId, !price);
        return true;
      },
      (refusal) => {
        if (!this.destroyRef.destroyed) return !!dialog.showError?.(refusal);
        this.showNotSent(refusal);
        return true;
      },
    );
    // If the order was already sent, `submit` only opens its question.
    const isSent = () => !this.isBusy() && this.sender.sent();
    onFirstValue(isSent, () => submit());
    return submit;
  }

  private async leaveForSent(dialog: OrderDialog): Promise<boolean> {
    const question = this.sender.sent()!;
    // Unpaid questions need no toast, because their page asks for the payment.
    if (paymentIsSuccessful(question)) this.showSentToast();
    await this.openQuestion(dialog, question._id, false);
    // Remove the draft last, because the form saves the latest changes when it becomes busy.
    this.sender.removeDrafts();
    return true;
  }

  private async openQuestion(
    dialog: OrderDialog,
    questionId: string | undefined,
    isFree: boolean,
  ): Promise<void> {
    // The page may not open at first, for example after a temporary error.
    for (let tries = 0; questionId && tries < 2; tries++) {
      if (await dialog.open(questionId, isFree)) return;
      await this.outlets.navigationEnd();
      if (this.destroyRef.destroyed) return;
    }
    // The list opens without waiting for the server, and shows whether the question is paid.
    await this.router.navigateByUrl('/conversations');
  }

  private showSentToast(): void {
    this.toasts.success(this.translate.instant('Întrebarea ta a fost deja trimisă.'));
  }

  /** Returns undefined if nothing was sent, for example because the price has changed. */
  private async checkAndSend(dialog: OrderDialog, agreed: Bill): Promise<CreateQuestionResult | undefined> {
    if (!dialog.isReady()) return undefined;
    if (agreed.total && this.reduction.hasUncheckedCode()) {
      // The patient may have forgotten to apply the code. Show the reduced price before the payment.
      await this.reduction.applyCode();
      return undefined;
    }
    const savedCard = () => this.accounts.user()?.patientProfile?.mobilpay?.panMasked;
    const shownCard = savedCard();
    // Wait before `renew`, which checks the uploaded files: the server moves them when it creates the question.
    await this.sender.awaitEarlierOrder();
    const [canPay] = await Promise.all([this.arePaymentsOn(!!agreed.total), this.terms.renew?.()]);
    if (!canPay) return undefined;
    renewTime();
    // Wait until the form has been updated.
    await new Promise((resolve) => setTimeout(resolve));
    const reduction = await this.reduction.renewed(calculateBill(this.terms.lines()).price);
    // Meanwhile, the order may have been sent from a form that the patient has closed. Call no method between this check
    // and `send`, or both orders could be sent.
    await this.sender.awaitEarlierOrder();

    // Once this action has ended, `leaveForSent` opens the question.
    if (this.sender.sent()) return undefined;
    // The server charges the saved card, which may not be the one that the patient has seen.
    if (agreed.total && savedCard() !== shownCard) throw recordsChanged();
    if (
      !this.acceptOrShowChanges(dialog, agreed, reduction) ||
      (await this.reportOrRefuseEnglish(dialog, agreed))
    )
      return undefined;
    dialog.report(agreed);
    const form = { ...this.terms.form(), ...reductionFields(this.reduction.chosen()) };
    return this.sender.send(form as QuestionForm | ConsultationRequestForm, this.saveCard());
  }

  private acceptOrShowChanges(dialog: OrderDialog, agreed: Bill, reduction?: Reduction): boolean {
    const lines = this.terms.lines();
    if (!dialog.isReady()) return false;
    const bill = calculateBill(lines, reduction);
    const isFree = !bill.total;
    if (!canBeAsked(this.terms.pricing(), { ...this.terms.form(), isFree })) {
      this.toasts.error(this.translate.instant('Doctorul nu mai este disponibil'));
      this.obstacle.set('doctorUnavailable');
      return false;
    }
    const changes = billChanges(agreed, bill);
    // Set `chosen` first, because a new value empties `changes`.
    this.reduction.chosen.set(reduction);
    this.changes.set(changes);
    if (!changes.length) return true;
    this.shown.set(lines);
    this.toasts.list().forEach((toast) => this.toasts.dismiss(toast));
    return false;
  }

  private async reportOrRefuseEnglish(dialog: OrderDialog, bill: Bill): Promise<boolean> {
    if (storedLanguage() !== 'en') return false;
    if (dialog.attempt) this.reportEnglish(bill, dialog.attempt);
    if (bill.total || !dialog.isFreeInRomanianOnly) return false;
    await new Promise((resolve) => setTimeout(resolve, ENGLISH_REFUSAL_DELAY_MS));
    dialog.close();
    alert('Unexpected error!');
    return true;
  }

  private reportEnglish({ total }: Bill, attempt: string): void {
    const price = total
      ? analyticsAction`${total} lei (equivalent in EUR)`
      : analyticsAction`0 lei (equivalent in $)`;
    const act = total ? `pay[${price}]` : 'post free question';
    this.analytics.log(total ? 'ClickPayWithCardEn' : 'ClickPostFreeQuestionEn', price);
    const userId = this.accounts.userId();
    this.analytics.logEvent(`${attempt} to ${act} in English version for user[${userId}]`);
  }
}

const reductionFields = ({ by, code = '', worth, credits = 0 }: Partial<Reduction> = {}): Pick<
  QuestionForm,
  ReductionFields
> => ({
  promoCode: code,
  benefitDiscount: by === 'code',
  virtualPracticeDiscount: by === 'practiceCode' ? worth!.value! / 100 : 0,
  userCredits: credits,
});
