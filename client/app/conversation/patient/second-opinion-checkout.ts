import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { Router } from '@angular/router';
import { valueOf } from '@app/kit/form/form-value';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { storedLanguage } from '@app/i18n/translate.service';
import { AttachedImagesComponent } from '@app/kit/attachments/attached-images';
import { AttachedMedicalImagisticsComponent } from '@app/kit/attachments/attached-medical-imagistics';
import { AttachedMedicalTestsComponent } from '@app/kit/attachments/attached-medical-tests';
import { AttachedVideoComponent } from '@app/kit/attachments/attached-video';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { goToCardProcessor } from '@app/payment/card-hand-off';
import { Checkout } from '@app/payment/checkout';
import { OrderSummary, SummaryRow } from '@app/payment/order-summary';
import { PaymentBlock } from '@app/payment/payment-block';
import { PriceBreakdown } from '@app/payment/price-breakdown';
import { QuestionSender } from '@app/payment/question-sender';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { PatientLinePipe } from '@app/pipes/patient-line.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { closeOnBack } from '@app/services/close-on-back';
import { TITLE_MAX_CHARS } from '@app/services/helpers.service';
import { userAction } from '@app/services/user-action';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { QuestionForm } from '@model/records/question-form';
import type { User } from '@model/records/user';
import { hasValidCardSaved } from '@model/rules/payments';
import { secondOpinionLines } from '@model/rules/second-opinion-price';
import { ConversationStore } from '../conversation-store';
import { cardsAreTaken, paymentRefusal } from './card-payment';
import { descriptionControl, descriptionLimit, titleControl } from './question-rules';

/** How long readers of English wait to learn that free questions are not for them. */
const ENGLISH_REFUSAL_DELAY = 5000;

/** The open question once more, for another doctor: the patient may reword it, and pays for it. Each opening starts afresh. */
@Component({
  selector: 'second-opinion-checkout',
  templateUrl: './second-opinion-checkout.html',
  styles: `
    modal-content {
      display: grid;
      gap: 1.25rem;
    }
    .counter {
      display: block;
      /* Right under its field. */
      margin: -0.75rem 0 1rem;
      text-align: right;
    }
  `,
  imports: [
    AttachedImagesComponent,
    AttachedMedicalImagisticsComponent,
    AttachedMedicalTestsComponent,
    AttachedVideoComponent,
    DisplayNamePipe,
    FormField,
    OrderSummary,
    PatientLinePipe,
    PaymentBlock,
    PriceBreakdown,
    ReactiveFormsModule,
    SummaryRow,
    TranslatePipe,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SecondOpinionCheckout {
  private readonly analytics = inject(AnalyticsService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly router = inject(Router);
  private readonly sender = inject(QuestionSender);
  private readonly store = inject(ConversationStore);
  protected readonly modal = viewChild.required(KvModalComponent);

  /** Who is to answer. */
  readonly doctor = input.required<User>();
  readonly closed = output();

  protected readonly titleLimit = TITLE_MAX_CHARS;
  /** As it was when the patient opened this. */
  protected readonly question = this.store.question();
  protected readonly limit = descriptionLimit(this.question);
  protected readonly duplicateQuestionForm = new FormGroup({
    title: titleControl(this.question.title),
    description: descriptionControl(this.question.description),
  });
  protected readonly texts = valueOf<{ title: string; description: string }>(this.duplicateQuestionForm);

  protected readonly lines = computed(() => secondOpinionLines(this.question, this.doctor().doctorProfile!));
  protected readonly checkout = new Checkout({
    price: () => this.lines().reduce((total, { price }) => total + price, 0),
    doctorId: () => this.doctor()._id,
    takesCredits: true,
  });
  protected readonly saveCard = signal(true);
  /** The platform has not said that it takes no payments. */
  protected readonly paymentEnabled = signal(true);
  /** From the press until a refusal; what is accepted takes the patient away. */
  protected readonly isBusy = computed(
    () => this.payWithCardDuplicateQuestion.isBusy() || this.postFreeQuestion.isBusy(),
  );

  constructor() {
    closeOnBack(this.modal);
    afterNextRender(() => {
      this.analytics.logToGoogleAnalytics('DuplicateQuestionClick', this.store.userId() ?? undefined);
      this.analytics.segmentTrack('Duplicate Question', this.summary());
      this.modal().show({ autofocus: false });
    });
  }

  protected readonly payWithCardDuplicateQuestion = userAction(async () => {
    if (this.duplicateQuestionForm.invalid) return showErrors(this.duplicateQuestionForm, this.element);
    const price = this.checkout.price();
    if (storedLanguage() === 'en') {
      const amount = `${price} lei (equivalent in EUR)`;
      this.analytics.log('ClickPayWithCardEn', amount);
      const user = this.store.userId();
      this.analytics.logEvent(`Attemt to pay[${amount}] in English version for user[${user}]`);
    }
    const isTokenPayment = hasValidCardSaved(this.store.user());
    this.analytics.segmentTrack('Card Processor', { ...this.summary(), isTokenPayment, isFollowUp: false });
    this.reportPosting('DuplicateQuestionClickPayWithCard', `${price} lei`);

    this.paymentEnabled.set(await cardsAreTaken(this.sender));
    if (!this.paymentEnabled()) return;
    const { mobilpay, questionId } = await this.send();
    if (mobilpay) goToCardProcessor(mobilpay);
    else await this.router.navigate(['/conversations', questionId]);
  }, paymentRefusal());

  protected readonly postFreeQuestion = userAction(async () => {
    if (this.duplicateQuestionForm.invalid) return showErrors(this.duplicateQuestionForm, this.element);
    if (storedLanguage() === 'en') {
      this.analytics.log('ClickPostFreeQuestionEn', `${this.checkout.price()} lei (equivalent in $)`);
      const user = this.store.userId();
      this.analytics.logEvent(`Attemt to post free question in English version for user[${user}]`);
      await new Promise((resolve) => setTimeout(resolve, ENGLISH_REFUSAL_DELAY));
      this.modal().hide();
      return alert('Unexpected error!');
    }
    this.analytics.segmentTrack('Free Question', { ...this.summary(), isFollowUp: false });
    this.reportPosting('DuplicateQuestionClickFree', '0 lei');
    await this.send();
    this.modal().hide();
    await this.router.navigateByUrl('/conversations');
  });

  protected goToWallet(): void {
    this.modal().hide();
    void this.router.navigateByUrl('/profile/wallet');
  }

  private send(): Promise<CreateQuestionResult> {
    return this.sender.send(this.request(), { doctorId: this.doctor()._id, saveCard: this.saveCard() });
  }

  /** The attachments stay with the first question, where the new one finds them. */
  private request(): QuestionForm {
    const { _id, patientDetails = {}, type, files, video, medicalTests, medicalImagistics } = this.question;
    const { nickname, age, gender, city, emotionalState, veterinary } = patientDetails;
    return {
      ...this.texts(),
      ...this.checkout.formFields(),
      ...{ nickname, age, gender, city, emotionalState, veterinary },
      anonymous: !nickname,
      priority: !!type?.priority,
      extendedChars: !!type?.extendedChars,
      attachImage: !!files?.length,
      files: [],
      attachVideo: !!video,
      video: null,
      medicalTestsInterpretation: !!medicalTests?.length,
      medicalTests: [],
      medicalImagisticsInterpretation: !!medicalImagistics?.length,
      medicalImagistics: [],
      isFollowUp: false,
      isFreeClarification: false,
      isVirtualPractice: false,
      duplicateQuestionId: _id,
    };
  }

  private summary() {
    const { title, priority, extendedChars, attachImage, attachVideo, ...request } = this.request();
    return {
      duplicateQuestionId: this.question._id,
      doctorId: this.doctor()._id,
      ...{ title, extendedChars, attachImage, attachVideo, priority },
      numberOfFiles: this.question.files?.length ?? 0,
      medicalTestsInterpretation: request.medicalTestsInterpretation,
      medicalImagisticsInterpretation: request.medicalImagisticsInterpretation,
      priceTotal: this.checkout.price(),
    };
  }

  private reportPosting(event: string, price: string): void {
    const { title } = this.texts();
    this.analytics.logToGoogleAnalytics('DuplicateQuestionPostQuestionClick', title);
    this.analytics.log(event, price);
    this.analytics.logAdsPostQuestionConversion(title);
  }
}
