/*
 * Shows a patient how the last card payment for a question ended and lets them pay again. While a
 * result is awaited, the view is only a message without a button; otherwise it combines the stored
 * error code, the state of the video slot and copies of the question sent to other doctors. A
 * click runs several checks with the server, records the pending payment and then leaves for the
 * card processor. The payment flow holds the obstacle that blocks paying, and an effect clears or
 * replaces it when payments are on again.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { BusyDirective } from '@app/kit/busy';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { MailLink } from '@app/kit/mail-link';
import { AmountDue } from '@app/payment/amount-due';
import { redirectToCardProcessor } from '@app/payment/card-redirect';
import { retryPayment } from '@app/payment/order-sender';
import { PaymentObstacle } from '@app/payment/payment-obstacle';
import { paymentFlag, PaymentFlow } from '@app/payment/payment-flow';
import { DisplayPaymenErrorPipe } from '@app/pipes/display-payment-error.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { cutToBani } from '@model/rules/bill';
import { PRICE_CHANGED } from '@model/rules/payments';
import { settings } from '@model/tables/limits';
import { MobilpayErrorCode } from '@model/tables/payment-results';
import { ConversationStore } from '../conversation-store';
import { SentCopies } from '../sent-copies';
import { VideoMeeting } from '../video-meeting';
import { PaymentResult } from './payment-result';
import { SecondOpinion } from './second-opinion';

/**
 * The order of the template's branches matters. An awaited payment hides the pay button, so that
 * the patient can't start a second one, and an unknown result takes precedence over the error
 * texts, because the card may have been charged. The button is also busy while a new result hasn't
 * been reported yet. The second opinion stays rendered during its own checkout even if the store
 * no longer offers it, since removing it would destroy the component in the middle of the payment.
 */
@Component({
  selector: 'payment-error',
  template: `
    @let sent = alreadySent();
    @let isWithOtherDoctor = sent !== copies.sentAgain();
    @let isUnknown = payment.isUnknown();
    @if (payment.isAwaited()) {
      <div class="foot-bar">
        <div class="ui info message" role="status">
          <h2 class="header">{{ 'Așteptăm rezultatul plății' | i18n }}</h2>
          <p>
            {{ 'Procesatorul de plată nu ne-a răspuns încă.' | i18n }}
            {{ 'Nu este nevoie să plătești din nou.' | i18n }}
            {{ 'Îți spunem aici cum s-a încheiat plata, imediat ce aflăm.' | i18n }}
          </p>
        </div>
      </div>
    } @else {
      <div class="foot-bar">
        <div
          class="ui message"
          [class.warning]="isUnknown"
          [class.info]="sent && !isUnknown"
          [class.error]="!sent && !isUnknown"
          role="alert"
        >
          @if (sent) {
            <a [routerLink]="['/conversations', sent._id]">{{
              'Întrebarea ta a fost deja trimisă.' | i18n
            }}</a>
          }
          @if (isWithOtherDoctor) {
            {{ 'Plătește aici numai dacă vrei un răspuns și de la acest doctor.' | i18n }}
          }
          @if (isUnknown) {
            {{ 'Nu știm încă cum s-a încheiat plata. Verifică la bancă înainte să plătești din nou.' | i18n }}
          } @else if (isWithOtherDoctor) {
            {{ 'Ultima plată' | i18n }}: {{ result() | displayPaymentError | i18n }}.
          } @else if (!sent && cameTooLate()) {
            <b>{{ 'Intervalul orar a fost ocupat înainte să se încheie plata.' | i18n }}</b>
            {{ 'Dacă banii au fost luați de pe card, se întorc.' | i18n }}
          } @else if (!sent) {
            <b>{{ 'Eroare la plată' | i18n }}: {{ result() | displayPaymentError | i18n }}.</b>
          }
          @if (meeting.needsNewSlot()) {
            {{ 'Vă rugăm să alegeți un alt interval orar pentru a plăti consultația video.' | i18n }}
          }
        </div>
        <payment-obstacle [flow]="flow" />
        @if (flow.obstacle() !== 'paymentsOff') {
          <amount-due [total]="store.question().type?.price ?? 0" [note]="reduction()">
            <button
              type="button"
              class="ui primary button"
              [busy]="flow.isBusy() || payment.hasNewResult()"
              [disabled]="!canPay()"
              (click)="payWithCard()"
            >
              <i class="credit card outline icon" aria-hidden="true"></i> {{ 'Plătește cu cardul' | i18n }}
            </button>
          </amount-due>
        }
      </div>
      @if (!store.doctorStatusIsOnline()) {
        <div class="ui info message">
          {{
            'Ne cerem scuze pentru inconveniența creată. Doctorul momentan este offline și nu putem accepta plăți pentru acesta. Între timp puteți alege alți doctori din listă care sunt disponibili.'
              | i18n
          }}
        </div>
      }
      @if (!sent || isWithOtherDoctor) {
        <p>
          @if (!sent && !isUnknown) {
            {{ 'Întrebarea nu a fost trimisă deoarece a aparut o eroare la plată' | i18n }}.
            {{ 'Poți reîncerca apăsând butonul de mai sus' | i18n }}.
          }
          {{ 'Dacă problema persistă, te rugăm ne contactezi la' | i18n }}
          <mail-link />.
        </p>
      }
      @if (store.shows('anotherDoctor') || anotherDoctor()?.isCheckingOut()) {
        <second-opinion />
      }
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    .foot-bar {
      margin-top: 1rem;
      border-bottom: 1px solid var(--line);
    }
    :host > :not(.foot-bar) {
      margin: 1rem 0 0;
    }
  `,
  imports: [
    AmountDue,
    BusyDirective,
    DisplayPaymenErrorPipe,
    MailLink,
    PaymentObstacle,
    RouterLink,
    SecondOpinion,
    TranslatePipe,
  ],
  host: { '[style.visibility]': "hasUnsavedChanges() ? 'hidden' : null" },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PaymentError {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly destroyRef = inject(DestroyRef);
  private readonly translate = inject(TranslateService);
  protected readonly copies = inject(SentCopies);
  protected readonly store = inject(ConversationStore);
  protected readonly meeting = inject(VideoMeeting);
  protected readonly payment = inject(PaymentResult);

  /**
   * True hides the component through `visibility`, which keeps its state and its place on the
   * page, and also stops a payment that is being prepared.
   */
  readonly hasUnsavedChanges = input.required<boolean>();

  /**
   * Undefined if the question has no transactions. Only the first one counts.
   */
  protected readonly result = computed(() => this.store.question().transactions?.[0]?.errorCode);
  /** True if the payment probably failed because the meeting's time was no longer free. */
  protected readonly cameTooLate = computed(
    () => this.meeting.isSlotTaken() && this.result() === MobilpayErrorCode.TRANSACTION_DECLINED,
  );
  /**
   * Credits take precedence over a discount. Without credits, an old price of 50 and a price of 40
   * give a note about 10 lei. Without discount properties the old price counts as 0, so the
   * difference isn't positive and the note is empty.
   */
  protected readonly reduction = computed(() => {
    const { credits, discountProperties, type } = this.store.question();
    const off = credits || cutToBani((discountProperties?.oldPrice ?? 0) - (type?.price ?? 0));
    return off > 0 ? `${this.translate.instant('a fost aplicată o reducere de')} ${off} lei` : '';
  });
  /**
   * Used for the button and again in `payWithCard`, because the doctor can go offline or the slot
   * can be taken between the click and the payment.
   */
  protected readonly canPay = computed(
    () => this.store.doctorStatusIsOnline() && !this.meeting.isSlotTaken(),
  );
  protected readonly flow = new PaymentFlow();
  protected readonly anotherDoctor = viewChild(SecondOpinion);

  /**
   * Prefers the copy from `sentAgain`, then takes the first of the others. The template compares
   * the result with `sentAgain` again: a difference means that the question went to another
   * doctor, so paying here would buy an additional answer. If neither exists, both sides are
   * undefined and count as equal.
   */
  protected readonly alreadySent = computed(() => this.copies.sentAgain() ?? this.copies.others()[0]);

  protected readonly payWithCard = this.flow.action(
    async () => {
      const question = this.store.question();
      this.analytics.logToGoogleAnalytics('ClickRetryPayment');
      this.analytics.log('ClickRestorePayment');
      // Remembers which sent copy the patient saw when clicking. If a copy appears during the
      // checks, undefined becomes an id, and the payment stops so that the patient can read the
      // new message first.
      const shown = this.alreadySent()?._id;
      // A function rather than a value, because it has to be evaluated anew after each group of
      // awaited calls.
      const hasChanged = () =>
        this.destroyRef.destroyed ||
        this.hasUnsavedChanges() ||
        this.alreadySent()?._id !== shown ||
        !this.store.shows('paymentError') ||
        !this.canPay();
      // The checks run from left to right and stop at the first that fails. `hasChanged` comes
      // last, so that it sees what happened during both calls.
      if (!(await this.flow.arePaymentsOn()) || !(await this.meeting.checkSlot()) || hasChanged())
        return false;
      // Reads the stored payment again, so a payment begun in another tab stops this one and this
      // tab shows the waiting message.
      if (this.payment.isAwaitedElsewhere()) return false;
      const mobilpay = await retryPayment(this.connection, question);
      // Preparing the payment took time as well, so leaving the page or starting an edit meanwhile
      // must still prevent the redirect.
      if (hasChanged()) return false;
      // Has to happen before the redirect: it stores the time of the previous result, by which the
      // new one is recognized when the patient returns.
      this.payment.begin(question);
      return redirectToCardProcessor(mobilpay, question._id);
    },
    ({ error }) => {
      // Only a changed price becomes an obstacle and returns true. Other errors return false.
      if (error === PRICE_CHANGED) this.flow.obstacle.set('dearer');
      return error === PRICE_CHANGED;
    },
  );

  constructor() {
    // Load the specialties in which patients can ask the first available doctor.
    subscribeTo('settingsByName', () => [settings.DYNAMIC_QUESTIONS_CATEGORIES]);
    // After payments were off, show the button again as soon as they are on.
    subscribeTo('featureFlags', () => (this.flow.obstacle() === 'paymentsOff' ? [] : null));
    const payments = paymentFlag();
    let wereOff = false;
    // The obstacle is read untracked, so the effect runs again for a change of the flag and not
    // for its own write. If the flag goes from off to on, the obstacle is removed; if it is on
    // without having been off, the obstacle becomes `failed`.
    effect(() => {
      const areOn = payments()?.active;
      // If payments were never off, only the check has failed.
      if (areOn && untracked(this.flow.obstacle) === 'paymentsOff')
        this.flow.obstacle.set(wereOff ? undefined : 'failed');
      // Set after its use above, so that the next run sees the previous state. An undefined flag
      // isn't known yet and doesn't count as off.
      wereOff = areOn === false;
    });
  }
}
