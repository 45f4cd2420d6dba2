import { computed, effect, inject, linkedSignal, signal, untracked, WritableSignal } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { currentTime, renewTime } from '@app/data/clock';
import { Questions } from '@app/data/collections';
import { onFirstValue } from '@app/data/on-first-value';
import { subscribeTo } from '@app/data/subscribe-to';
import { storedLanguage, TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts } from '@app/services/drafts';
import { analyticsAction } from '@app/services/analytics-fields';
import type { UserAction } from '@app/services/user-action';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { PlatformError } from '@model/ddp/messages';
import type { Question } from '@model/records/question';
import type { ConsultationRequestForm, QuestionForm } from '@model/records/question-form';
import { Bill, BillChange, billChanges, calculateBill, Reduction } from '@model/rules/bill';
import type { PriceLine } from '@model/rules/price-lines';
import { paymentIsSuccessful } from '@model/rules/payments';
import { canBeAsked } from '@model/rules/question-doctors';
import { DAY } from '@model/tables/durations';
import { DEFAULT_PAGE_SIZE, questionFilters } from '@model/tables/limits';
import { redirectToCardProcessor } from './card-redirect';
import type { OrderTerms, Reducing } from './order-terms';
import { PaymentFlow } from './payment-flow';
import { PriceReduction } from './price-reduction';
import { creationTime, matchesOrder, QuestionSender } from './question-sender';

/** What the dialog around an order does at the press. */
interface OrderDialog {
  /** Nothing is missing. Otherwise the dialog says what is. */
  isReady(): boolean;
  /** For the statistics, before the order leaves. */
  report(bill: Bill): void;
  /** Leads to the question that the order has become. */
  open(questionId: string, isFree: boolean): unknown;
  close(): void;
  /** What is free is not for readers of English, who learn it late. */
  isFreeInRomanianOnly?: boolean;
  /** The first word with which logs tell of such readers, who are few. */
  attempt?: string;
  tellRefusal?(refusal: Partial<PlatformError>): boolean;
  /** Of the form that leads to the card processor, where page tags know it by a name of its own. */
  formId?: string;
}

/** In milliseconds. */
const ENGLISH_REFUSAL_DELAY = 5000;

/**
 * What a dialog puts together, sends and has paid for, whichever kind it is: a question, a follow-up, a video meeting, a
 * second opinion, a consultation. Made by the dialog or its store, for as long as that lives.
 */
export class OpenOrder extends PaymentFlow {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly drafts = inject(Drafts);
  private readonly sender = inject(QuestionSender);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  /** What was created since may be this order: nothing, until the patient's latest questions are here. */
  private readonly begunAt = signal(Infinity);
  readonly reduction: PriceReduction;
  /** The lines that the patient reads in the summary. Before it, the price follows what is written. */
  private readonly read = signal<readonly PriceLine[] | undefined>(undefined);
  readonly bill = computed(() => calculateBill(this.read() ?? this.terms.lines(), this.reduction.chosen()));
  /** Why the bill isn't the one any more that the patient wanted to pay. */
  readonly changes = linkedSignal<unknown, readonly BillChange[]>({
    source: () => this.reduction.chosen(),
    // Who lowers the price after that knows the new one.
    computation: () => [],
  });
  /** What this order has become, by another tab's doing or before its page was left. */
  readonly sent = computed(() =>
    Questions.findOne(matchesOrder(this.terms.form(), this.terms.asked(), this.begunAt())),
  );

  constructor(
    private readonly terms: OrderTerms,
    saveCard?: WritableSignal<boolean>,
  ) {
    super(saveCard);
    // Among the latest questions is the one that the order becomes.
    const questions = subscribeTo('questions', () => [DEFAULT_PAGE_SIZE, questionFilters.PATIENT, '']);
    // A page left before the response may have sent the draft, or the copy. Device clocks may be hours ahead.
    const isKept = terms.draftKey && this.drafts.read(terms.draftKey);
    const mayBeSent = isKept || untracked(terms.form).duplicateQuestionId;
    // Anything else will be newer than all that is there, whatever this device's clock says.
    onFirstValue(questions.ready, () => {
      const latest = Math.max(...Array.from(Questions.all(), creationTime));
      this.begunAt.set(mayBeSent ? Math.min(latest, currentTime().getTime() - DAY) : latest);
    });
    this.reduction = new PriceReduction(terms, this.bill);
  }

  /** The patient reads the bill from now on: it stays as it is until a press. */
  showBill(): void {
    this.read.set(untracked(this.terms.lines));
  }
  hideBill(): void {
    this.read.set(undefined);
    this.changes.set([]);
  }

  /** Makes the press that pays for the order, or sends it if it is free: once, and for what the patient has read. */
  sendAction(dialog: OrderDialog): UserAction<[]> {
    effect(() => {
      const question = this.sent();
      if (question && !this.isBusy()) untracked(() => this.leaveFor(question, dialog));
    });

    return this.action(async () => {
      const agreed = untracked(this.bill);
      const answer = await this.send(dialog, agreed);
      if (!answer) return false;
      const question = untracked(this.sent);
      const { mobilpay, questionId = question?._id } = answer;
      const price = question?.type?.price ?? agreed.total;
      // What costs something else after all is paid for in its conversation, which names the sum.
      if (mobilpay && price === agreed.total)
        return redirectToCardProcessor(mobilpay, questionId, dialog.formId);
      await dialog.open(questionId ?? '', !mobilpay);
      return true;
    }, dialog.tellRefusal);
  }

  private leaveFor(question: Question, dialog: OrderDialog): void {
    this.isBusy.set(true);
    this.removeDraft();
    // One that isn't paid says so itself.
    if (paymentIsSuccessful(question)) {
      this.toasts.success(this.translate.instant('Întrebarea ta a fost deja trimisă.'));
    }
    dialog.open(question._id, false);
  }

  /** Nothing: the order isn't ready, or there is something else to pay than the patient has read. */
  private async send(dialog: OrderDialog, agreed: Bill): Promise<CreateQuestionResult | undefined> {
    if (!dialog.isReady()) return undefined;
    const [isOpen] = await Promise.all([!agreed.total || this.isOpen(), this.terms.renew?.()]);
    if (!isOpen) return undefined;
    renewTime();
    // Forms follow their records with the next render, which is due before this.
    await new Promise((resolve) => setTimeout(resolve));

    const sent = untracked(this.sent);
    if (sent) return { questionId: sent._id };
    if (!(await this.holds(dialog, agreed)) || (await this.isRefusedInEnglish(dialog, agreed)))
      return undefined;
    dialog.report(agreed);
    const form = { ...untracked(this.terms.form), ...loweredBy(untracked(this.reduction.chosen)) };
    const answer = await this.sender.send(
      form as QuestionForm | ConsultationRequestForm,
      untracked(this.terms.asked),
      untracked(this.begunAt),
      untracked(this.saveCard),
    );
    this.removeDraft();
    return answer;
  }

  /** Reckons anew from what holds now. What differs from what the patient agreed to is shown in its place. */
  private async holds(dialog: OrderDialog, agreed: Bill): Promise<boolean> {
    const lines = untracked(this.terms.lines);
    const reduction = await this.reduction.renewed(calculateBill(lines).price);
    if (!dialog.isReady()) return false;
    const bill = calculateBill(lines, reduction);
    const isFree = !bill.total;
    if (!canBeAsked(untracked(this.terms.asked), { ...untracked(this.terms.form), isFree })) {
      this.toasts.error(this.translate.instant('Doctorul nu mai este disponibil'));
      this.obstacle.set('doctorUnavailable');
      return false;
    }
    const changes = billChanges(agreed, bill);
    this.reduction.chosen.set(reduction);
    this.changes.set(changes);
    if (!changes.length) return true;
    this.read.set(lines);
    // What was told of the former price covers the new one.
    untracked(this.toasts.list).forEach((toast) => this.toasts.dismiss(toast));
    return false;
  }

  private async isRefusedInEnglish(dialog: OrderDialog, bill: Bill): Promise<boolean> {
    if (storedLanguage() !== 'en') return false;
    if (dialog.attempt) this.reportEnglish(bill, dialog.attempt);
    if (bill.total || !dialog.isFreeInRomanianOnly) return false;
    await new Promise((resolve) => setTimeout(resolve, ENGLISH_REFUSAL_DELAY));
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
    const userId = untracked(this.accounts.userId);
    this.analytics.logEvent(`${attempt} to ${act} in English version for user[${userId}]`);
  }

  /** The draft has become a question. */
  private removeDraft(): void {
    if (this.terms.draftKey) this.drafts.remove(this.terms.draftKey);
  }
}

/** How the form tells the platform what lowers the price. A code that was only typed stays here. */
const loweredBy = ({ by, code = '', worth, credits = 0 }: Partial<Reduction> = {}): Pick<
  QuestionForm,
  Reducing
> => ({
  promoCode: code,
  benefitDiscount: by === 'code',
  virtualPracticeDiscount: by === 'practiceCode' ? worth!.value! / 100 : 0,
  userCredits: credits,
});
