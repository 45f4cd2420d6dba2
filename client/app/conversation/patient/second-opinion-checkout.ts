import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { Router } from '@angular/router';
import { valueOf } from '@app/kit/form/form-value';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { storedLanguage, TranslateService } from '@app/i18n/translate.service';
import { AttachedImagesComponent } from '@app/kit/attachments/attached-images';
import { AttachedMedicalImagisticsComponent } from '@app/kit/attachments/attached-medical-imagistics';
import { AttachedMedicalTestsComponent } from '@app/kit/attachments/attached-medical-tests';
import { AttachedVideoComponent } from '@app/kit/attachments/attached-video';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Checkout } from '@app/payment/checkout';
import { OrderSummary, SummaryRow } from '@app/payment/order-summary';
import { PaymentBlock } from '@app/payment/payment-block';
import { PaymentRoad } from '@app/payment/payment-road';
import { PriceBreakdown } from '@app/payment/price-breakdown';
import { QuestionSender } from '@app/payment/question-sender';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { PatientLinePipe } from '@app/pipes/patient-line.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { closeOnBack } from '@app/services/close-on-back';
import {
  descriptionControl,
  descriptionLimit,
  questionErrors,
  titleControl,
} from '@app/services/question-rules';
import type { CreateQuestionResult } from '@model/contract/question-wizard';
import type { QuestionForm } from '@model/records/question-form';
import type { User } from '@model/records/user';
import { hasValidCardSaved } from '@model/rules/payments';
import { secondOpinionLines } from '@model/rules/order-lines';
import { TITLE_MAX_CHARS } from '@model/tables/limits';
import { ConversationStore } from '../conversation-store';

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

  protected readonly errors = questionErrors(inject(TranslateService));
  protected readonly titleLimit = TITLE_MAX_CHARS;
  /** As it was when the patient opened this. */
  protected readonly question = this.store.question();
  protected readonly limit = descriptionLimit(this.question.type?.extendedChars);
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
  protected readonly road = new PaymentRoad({ saveCard: this.store.savesCard, formId: 'mpformDuplicate' });

  constructor() {
    closeOnBack(this.modal);
    afterNextRender(() => {
      this.analytics.logToGoogleAnalytics('DuplicateQuestionClick', this.store.userId() ?? undefined);
      this.analytics.segmentTrack('Duplicate Question', { ...this.addressee(), ...this.summary() });
      this.modal().show({ autofocus: false });
    });
  }

  protected readonly payWithCardDuplicateQuestion = this.sending(async () => {
    const price = this.checkout.price();
    if (storedLanguage() === 'en') {
      const amount = `${price} lei (equivalent in EUR)`;
      this.analytics.log('ClickPayWithCardEn', amount);
      const user = this.store.userId();
      this.analytics.logEvent(`Attemt to pay[${amount}] in English version for user[${user}]`);
    }
    const isTokenPayment = hasValidCardSaved(this.store.user());
    this.analytics.segmentTrack('Card Processor', {
      ...this.addressee(),
      ...this.summary(),
      isTokenPayment,
      isFollowUp: false,
    });
    this.reportPosting('DuplicateQuestionClickPayWithCard', `${price} lei`);

    const sent = await this.road.pay(() => this.send());
    if (sent) await this.router.navigate(['/conversations', sent.questionId]);
  });

  protected readonly postFreeQuestion = this.sending(async () => {
    if (storedLanguage() === 'en') {
      this.analytics.log('ClickPostFreeQuestionEn', `${this.checkout.price()} lei (equivalent in $)`);
      const user = this.store.userId();
      this.analytics.logEvent(`Attemt to post free question in English version for user[${user}]`);
    }
    if (await this.road.refusesInEnglish(() => this.modal().hide())) return;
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

  private sending(work: () => Promise<unknown>) {
    return this.road.action(async () => {
      if (this.duplicateQuestionForm.valid) return work();
      this.road.stop();
      return showErrors(this.duplicateQuestionForm, this.element);
    });
  }

  private send(): Promise<CreateQuestionResult> {
    const { saveCard } = this.road;
    return this.sender.send(this.request(), { doctorId: this.doctor()._id, saveCard: saveCard() });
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

  private addressee() {
    return { duplicateQuestionId: this.question._id, doctorId: this.doctor()._id };
  }

  private summary() {
    const { title, priority, extendedChars, attachImage, attachVideo, ...request } = this.request();
    return {
      ...{ title, extendedChars, attachImage, attachVideo, priority },
      numberOfFiles: this.question.files?.length ?? 0,
      medicalTestsInterpretation: request.medicalTestsInterpretation,
      medicalImagisticsInterpretation: request.medicalImagisticsInterpretation,
      priceTotal: this.checkout.price(),
    };
  }

  private reportPosting(event: string, price: string): void {
    const { title } = this.texts();
    this.analytics.logToGoogleAnalytics('DuplicateQuestionPostQuestionClick');
    this.analytics.log(event, price);
    this.analytics.logAdsPostQuestionConversion(title);
  }
}
