import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { BusyDirective } from '@app/kit/busy';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { goToCardProcessor } from '@app/payment/card-hand-off';
import { QuestionSender } from '@app/payment/question-sender';
import { DisplayPaymenErrorPipe } from '@app/pipes/display-payment-error.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { userAction } from '@app/services/user-action';
import { SUPPORT_EMAIL } from '@model/deployment';
import { ConversationStore } from '../conversation-store';
import { VideoMeeting } from '../video-meeting';
import { cardsAreTaken, paymentRefusal } from './card-payment';

/** Says why a question was not paid, and lets the patient try once more. It goes as soon as the payment is through. */
@Component({
  selector: 'payment-error',
  template: `
    <div class="ui error message">
      <b>{{ 'Eroare la plată' | i18n }}: {{ result() | displayPaymentError | i18n }}.</b>
      @if (meeting.isSlotTaken()) {
        {{ 'Vă rugăm să alegeți un alt interval orar pentru a plăti consultația video.' | i18n }}
      }
    </div>
    @if (!isPaymentOn()) {
      <div class="ui warning message">
        <h2 class="header">{{ 'Momentan nu putem să procesăm plati' | i18n }}!</h2>
        <p>{{ 'A apărut o eroare tehnică neprevăzută. Vă rugăm să reveniți mai târziu' | i18n }}.</p>
      </div>
    } @else {
      <button
        type="button"
        class="ui large primary fluid button"
        [busy]="payWithCard"
        [disabled]="!store.doctorStatusIsOnline() || meeting.isSlotTaken()"
        (click)="payWithCard()"
      >
        <i class="credit card outline icon" aria-hidden="true"></i> {{ 'Plătește cu cardul' | i18n }}
      </button>
    }
    @if (!store.doctorStatusIsOnline()) {
      <div class="ui info message">
        {{
          'Ne cerem scuze pentru inconveniența creată. Doctorul momentan este offline și nu putem accepta plăți pentru acesta. Între timp puteți alege alți doctori din listă care sunt disponibili.'
            | i18n
        }}
      </div>
    }
    <p>
      {{ 'Întrebarea nu a fost trimisă deoarece a aparut o eroare la plată' | i18n }}.
      {{ 'Poți reîncerca apăsând butonul de mai sus' | i18n }}.
      {{ 'Dacă problema persistă, te rugăm ne contactezi la' | i18n }}
      <a href="mailto:{{ supportEmail }}">{{ supportEmail }}</a>.
    </p>
  `,
  styles: `
    :host {
      display: grid;
      gap: 1rem;
      margin-top: 1rem;
    }
    .message,
    p {
      margin: 0;
    }
  `,
  imports: [BusyDirective, DisplayPaymenErrorPipe, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PaymentError {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly sender = inject(QuestionSender);
  protected readonly store = inject(ConversationStore);
  protected readonly meeting = inject(VideoMeeting);

  protected readonly supportEmail = SUPPORT_EMAIL;
  protected readonly result = computed(() => this.store.question().transactions?.[0]?.errorCode);
  protected readonly isPaymentOn = signal(true);

  protected readonly payWithCard = userAction(async () => {
    const { _id, title, type } = this.store.question();
    this.analytics.logToGoogleAnalytics('ClickRetryPayment', title);
    this.analytics.log('ClickRestorePayment');
    this.isPaymentOn.set(await cardsAreTaken(this.sender));
    if (!this.isPaymentOn() || !(await this.meeting.checkSlot())) return;
    goToCardProcessor(await this.connection.call('restorePayment', _id, type?.price ?? 0, location.origin));
  }, paymentRefusal());
}
