/*
 * Runs the dialog that orders a copy of an existing question from another doctor. The question is
 * read once when the dialog is created and fills the form, while the doctor's profile and the time
 * are read again for each price calculation. `OpenOrder` gets callbacks for prices, lines and form
 * values, and its send action gets callbacks for the last checks, analytics, navigation and
 * closing. Those checks compare the state at creation with the live store, to notice a copy or an
 * answer that arrived while the dialog was open.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  EnvironmentInjector,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Router } from '@angular/router';
import { currentTime } from '@app/data/clock';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { followRecord, formValue } from '@app/kit/form/form-value';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { AttachedImagesComponent } from '@app/kit/attachments/attached-images';
import { AttachedMedicalImagisticsComponent } from '@app/kit/attachments/attached-medical-imagistics';
import { AttachedMedicalTestsComponent } from '@app/kit/attachments/attached-medical-tests';
import { AttachedVideoComponent } from '@app/kit/attachments/attached-video';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { OpenOrder } from '@app/payment/open-order';
import { OrderSummary, SummaryRow } from '@app/payment/order-summary';
import { PaymentBlock } from '@app/payment/payment-block';
import { PriceBreakdown } from '@app/payment/price-breakdown';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { PatientLinePipe } from '@app/pipes/patient-line.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { keepFormDraft } from '@app/services/keep-form-draft';
import { analyticsAction } from '@app/services/analytics-fields';
import {
  descriptionControl,
  descriptionLimit,
  questionErrors,
  titleControl,
} from '@app/services/question-rules';
import type { User } from '@model/records/user';
import type { Bill } from '@model/rules/bill';
import { hasValidCardSaved, paymentIsSuccessful } from '@model/rules/payments';
import { orderedAgain, secondOpinionLines } from '@model/rules/price-lines';
import { pick } from '@model/rules/pick';
import { ageNow } from '@model/rules/years';
import { extraOptions } from '@model/tables/extras';
import { TITLE_MAX_CHARS } from '@model/tables/limits';
import { ConversationStore } from '../conversation-store';
import { SentCopies } from '../sent-copies';

const { maxLength, required } = Validators;

/** The dialog in which a patient sends a copy of the question to another doctor. */
@Component({
  selector: 'second-opinion-checkout',
  templateUrl: './second-opinion-checkout.html',
  styles: `
    modal-content {
      display: grid;
      gap: 1.25rem;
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
  private readonly copies = inject(SentCopies);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** The component's own injector is destroyed when the dialog closes. */
  private readonly injector = inject(EnvironmentInjector);
  private readonly router = inject(Router);
  private readonly store = inject(ConversationStore);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  protected readonly modal = viewChild.required(KvModalComponent);

  readonly doctor = input.required<User>();
  readonly closed = output();
  /** The doctor's current profile, because prices and availability can change. */
  private readonly profile = () => (Users.get(this.doctor()._id) ?? this.doctor()).doctorProfile!;

  protected readonly errors = questionErrors(this.translate);
  protected readonly titleLimit = TITLE_MAX_CHARS;
  /**
   * Read once and kept as a plain value: it gives the form its first text and is the baseline with
   * which `isAnsweredMeanwhile` compares the live question. Fields initialise from top to bottom,
   * so it must stay above those that read it.
   */
  protected readonly question = this.store.question();
  /**
   * Texts of the correction notes that were already focused, so that the same note holds up
   * sending only once.
   */
  private readonly seenCorrections = new Set<string>();
  /**
   * Whether a copy existed when the dialog was created. If so, `isReady` skips its check for
   * copies, and the patient can send a further one.
   */
  private readonly wasSent = this.copies.isAnySent();
  protected readonly details = {
    ...this.question.patientDetails,
    age: ageNow(this.question, currentTime()),
  };
  /**
   * A question that isn't paid successfully has no first opinion to add to, so the dialog then
   * speaks of choosing another doctor.
   */
  protected readonly title = paymentIsSuccessful(this.question) ? 'Cere a doua opinie' : 'Alege alt doctor';
  protected readonly limit = descriptionLimit(this.question.type?.extendedChars);
  /**
   * `limit` must be set before this form, because `maxLength` takes the number at once and doesn't
   * follow later changes.
   */
  protected readonly duplicateQuestionForm = new FormGroup({
    title: titleControl(this.question.title),
    description: descriptionControl(this.question.description, [required, maxLength(this.limit)]),
  });
  protected readonly texts = formValue<{ title: string; description: string }>(this.duplicateQuestionForm);
  /** Contains no doctor's id, so that the text stays when the patient chooses another doctor. */
  private readonly draftKey = `${this.question._id}-so`;

  protected readonly order = new OpenOrder(
    {
      // Wrapped in a function because `pricing` reads the required `doctor` input, which has no
      // value while fields are initialised. Reading it at that moment would throw.
      pricing: () => this.pricing(),
      lines: () => secondOpinionLines(this.question, this.pricing()),
      // Read through a function too, so that the order gets the text as the patient has edited it,
      // not as it was at creation.
      form: () => this.request(),
      takesCredits: true,
      draftKey: this.draftKey,
    },
    this.store.savesCard,
  );
  protected readonly send = this.order.sendAction({
    // The order of the checks matters. A copy or an answer that has appeared meanwhile closes the
    // dialog before the form is validated, so the patient isn't asked to correct a text that may
    // no longer be needed.
    isReady: () => {
      if (!this.wasSent && this.copies.isAnySent()) {
        this.modal().hide();
        // Focus the message that the question was already sent.
        document.querySelector<HTMLElement>('payment-error [role=alert] a')?.focus();
        return false;
      }
      // Runs on each attempt, so an answer that arrives between two attempts is still noticed by
      // the second one.
      if (this.isAnsweredMeanwhile()) {
        this.showAnswer();
        return false;
      }
      if (this.duplicateQuestionForm.invalid) showErrors(this.duplicateQuestionForm, this.element);
      // `&&` stops at an invalid form, so a note is marked as seen only when the form is valid.
      // With two unseen notes of different text, the first and second valid attempts each focus
      // one note and return false, and the third returns true.
      return this.duplicateQuestionForm.valid && !this.showCorrection();
    },
    report: (bill) => this.report(bill),
    // A free order leads to the list of conversations, a paid one to the conversation of the new
    // question.
    open: (questionId, isFree) =>
      this.router.navigateByUrl(isFree ? '/conversations' : `/conversations/${questionId}`),
    close: () => this.modal().hide(),
    isFreeInRomanianOnly: true,
    attempt: 'Attemt',
    formId: 'mpformDuplicate',
  });

  constructor() {
    keepFormDraft(this.duplicateQuestionForm, this.draftKey, () => this.order.isBusy());
    followRecord(this.duplicateQuestionForm, this.store.question);
    // The arguments come from a function, since the required `doctor` input can't be read yet in
    // the constructor. The outer array is the list of arguments and the inner one the list of
    // doctor ids.
    subscribeTo('doctorProfiles', () => [[this.doctor()._id]]);
    // The required `modal` query and the `doctor` input have values only after rendering, so the
    // first events and the opening of the dialog wait for it.
    afterNextRender(() => {
      this.analytics.logToGoogleAnalytics(
        'DuplicateQuestionClick',
        analyticsAction`${{ userId: this.store.userId() }}`,
      );
      this.analytics.segmentTrack('Duplicate Question', { ...this.addressee(), ...this.summary() });
      this.modal().show({ autofocus: false });
    });
  }

  private isAnsweredMeanwhile(): boolean {
    // Compares counts, with a missing list as 0. One answer at creation and two now gives 2 > 1,
    // so true; an edit to an existing answer leaves the count equal and isn't noticed.
    return (this.store.question().answers?.length ?? 0) > (this.question.answers?.length ?? 0);
  }

  /**
   * Closes the dialog first and moves the focus after the next render, when the page behind it is
   * up to date. It needs at least one `answer-card` with an `h2` on the page.
   */
  private showAnswer(): void {
    this.modal().hide();
    this.toasts.info(this.translate.instant('Ai primit răspunsul între timp'));
    const focusAnswer = () => {
      const answer = document.querySelector('answer-card:last-of-type')!;
      answer.scrollIntoView();
      const heading = answer.querySelector('h2')!;
      // A heading can't take the focus without a tab index. The value -1 lets code focus it
      // without adding a stop for the Tab key.
      heading.tabIndex = -1;
      // `scrollIntoView` has already placed the whole answer, and a second scroll to the heading
      // could move it again.
      heading.focus({ preventScroll: true });
    };
    // This runs from a click, outside an injection context, where `afterNextRender` throws unless
    // it is given an injector.
    afterNextRender(focusAnswer, { injector: this.injector });
  }

  /** Focuses a note about a later correction of the question. Returns false if the patient has seen all notes. */
  private showCorrection(): boolean {
    // The notes come in document order, so the patient is led through them from top to bottom.
    const notes = [...this.element.querySelectorAll<HTMLElement>('.others')];
    // Notes are told apart by their text alone: two notes with equal text count as one, and a note
    // whose text changes counts as unseen again.
    const unseen = notes.find(({ textContent }) => !this.seenCorrections.has(textContent));
    if (!unseen) return false;
    this.seenCorrections.add(unseen.textContent);
    unseen.tabIndex = -1;
    unseen.focus();
    return true;
  }

  /**
   * Builds a new object on each call, so that price and lines follow a changed profile, a patient
   * profile that loads later and the passing of time.
   */
  private pricing() {
    return {
      doctorId: this.doctor()._id,
      doctor: this.profile(),
      patient: this.store.user()?.patientProfile,
      now: currentTime(),
    };
  }

  /** Sends no files, because the copy uses the attachments of the original question. */
  private request() {
    // `details` holds the age worked out when the dialog was created, which replaces any age
    // stored in the patient details. A missing or empty nickname makes the copy anonymous.
    const { nickname, age, gender, city, emotionalState, veterinary } = this.details;
    return {
      ...this.texts(),
      ...{ nickname, age, gender, city, emotionalState, veterinary },
      anonymous: !nickname,
      ...pick(orderedAgain(this.question), extraOptions),
      attachVideo: this.question.video ?? null,
      ...{ files: [], video: null, medicalTests: [], medicalImagistics: [] },
      isFollowUp: false,
      isFreeClarification: false,
      isVirtualPractice: false,
      duplicateQuestionId: this.question._id,
    };
  }

  private addressee() {
    return { duplicateQuestionId: this.question._id, doctorId: this.doctor()._id };
  }

  /**
   * Shared by the event sent at opening and those sent by `report`. The total is read from the
   * bill at each call, so the two can differ if the price has changed in between.
   */
  private summary() {
    return {
      ...pick(orderedAgain(this.question), extraOptions),
      numberOfFiles: this.question.files?.length ?? 0,
      priceTotal: this.order.bill().total,
    };
  }

  /**
   * A total of 0 sends 'Free Question' and 'DuplicateQuestionClickFree'; any other total sends
   * 'Card Processor' and 'DuplicateQuestionClickPayWithCard'. The post-question click and the ads
   * conversion are logged in both cases. Only the paid event names the doctor and the original
   * question.
   */
  private report({ total }: Bill): void {
    if (total) {
      const isTokenPayment = hasValidCardSaved(this.store.user(), currentTime());
      const details = { ...this.addressee(), ...this.summary(), isTokenPayment, isFollowUp: false };
      this.analytics.segmentTrack('Card Processor', details);
    } else {
      this.analytics.segmentTrack('Free Question', { ...this.summary(), isFollowUp: false });
    }
    this.analytics.logToGoogleAnalytics('DuplicateQuestionPostQuestionClick');
    const event = total ? 'DuplicateQuestionClickPayWithCard' : 'DuplicateQuestionClickFree';
    this.analytics.log(event, analyticsAction`${total} lei`);
    // Uses the title from the form, which the patient may have changed from that of the original
    // question.
    this.analytics.logAdsPostQuestionConversion(this.texts().title);
  }
}
