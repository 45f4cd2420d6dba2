/*
 * Holds one open conversation together. It provides the stores that the cards in its template
 * share, announces news to screen readers and starts the side effects that last as long as the
 * conversation is shown. These effects follow the store's signals: the page's meta tags change
 * with the question, and the request for a review comes after the doctor's own answer. Scrolling
 * and the visit are left to helpers that the constructor starts.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  untracked,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { ConversationHeaderComponent } from '@app/conversations/conversation-header';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { MailLink } from '@app/kit/mail-link';
import { LazyRowDirective, WhenDrawnDirective } from '@app/kit/lazy-row';
import { Loader } from '@app/kit/loader';
import { HelpersService } from '@app/services/helpers.service';
import { doctorName } from '@model/rules/doctor-title';
import { AnswerCard } from './answer-card';
import { ConversationStore } from './conversation-store';
import { ConversationTitle } from './conversation-title';
import { AcceptOrRefuse } from './doctor/accept-or-refuse';
import { AnswerComposer } from './doctor/answer-composer';
import { ConsultationDatesForm } from './doctor/consultation-dates-form';
import { DoctorAppReviewComponent } from './doctor/doctor-app-review';
import { DoctorNotices } from './doctor/doctor-notices';
import { OtherConsultationDates } from './doctor/other-consultation-dates';
import { OwnAnswer } from './doctor/own-answer';
import { FeedbackBubbleComponent } from './feedback-bubble';
import { keepEndInView } from './keep-end-in-view';
import { AppInstallPrompt } from './patient/app-install-prompt';
import { FollowUp } from './patient/follow-up';
import { PaymentError } from './patient/payment-error';
import { PaymentNotice } from './patient/payment-notice';
import { PaymentResult } from './patient/payment-result';
import { SecondOpinion } from './patient/second-opinion';
import { WaitingNotices } from './patient/waiting-notices';
import { QuestionAnswerPairComponent } from './question-answer-pair';
import { QuestionCard } from './question-card';
import { SentCopies } from './sent-copies';
import { SupportLinks } from './support-links';
import { VideoMeeting } from './video-meeting';
import { visitQuestion } from './visit-question';

/** The time between the doctor's answer and the request to rate the app, in milliseconds. */
const REVIEW_DELAY = 1500;

/**
 * The providers give each open conversation its own set of stores, created and destroyed with this
 * component. The components in the template inject these same instances, so moving a provider down
 * to a child would split the shared state.
 */
@Component({
  selector: 'open-question',
  templateUrl: './open-question.html',
  styleUrl: './open-question.css',
  imports: [
    MailLink,
    AcceptOrRefuse,
    AppInstallPrompt,
    AnswerCard,
    AnswerComposer,
    ConsultationDatesForm,
    ConversationHeaderComponent,
    ConversationTitle,
    DoctorAppReviewComponent,
    DoctorNotices,
    FeedbackBubbleComponent,
    FollowUp,
    LazyRowDirective,
    Loader,
    OtherConsultationDates,
    PaymentError,
    PaymentNotice,
    QuestionAnswerPairComponent,
    QuestionCard,
    RouterLink,
    SecondOpinion,
    SupportLinks,
    TranslatePipe,
    WaitingNotices,
    WhenDrawnDirective,
  ],
  providers: [ConversationStore, OwnAnswer, PaymentResult, SentCopies, VideoMeeting],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OpenQuestion {
  private readonly ownAnswer = inject(OwnAnswer);
  protected readonly store = inject(ConversationStore);
  protected readonly meeting = inject(VideoMeeting);
  /**
   * Both elements are undefined until the template has rendered them. The effect in keepEndInView
   * does nothing until it gets the two, and starts anew if one is replaced.
   */
  private readonly thread = viewChild<ElementRef<HTMLElement>>('thread');
  private readonly end = viewChild<ElementRef<HTMLElement>>('end');
  private readonly acceptance = viewChild(AcceptOrRefuse);
  /**
   * False as well while the template doesn't show AcceptOrRefuse, since the query then yields
   * undefined.
   */
  readonly isRefusing = computed(() => !!this.acceptance()?.isRefusing());
  private readonly appReview = viewChild(DoctorAppReviewComponent);

  private readonly translate = inject(TranslateService);
  /**
   * Read once, not computed, so that the number stays fixed while answers arrive. This makes it
   * the baseline that tells new answers from those present at the opening.
   */
  private readonly answersAtFirst = this.store.question().answers?.length ?? 0;
  /** A text that screen readers announce when a new answer arrives, or the video call can be joined. */
  protected readonly announcement = computed(() => {
    const { answers = [] } = this.store.question();
    // Example: a conversation opened with 2 answers stays at this branch until a third arrives, as
    // 3 is more than 2. From then on the latest answer is announced, and the chance to join the
    // call no longer is.
    if (answers.length <= this.answersAtFirst)
      return this.meeting.canJoin() ? this.translate.instant('Alătură-te Consultației Video') : '';
    const { doctorId } = answers.at(-1)!;
    // Doctors hear that their own answer was sent, instead of their own name as the author of a
    // new one.
    if (doctorId === this.store.userId()) return this.translate.instant('Răspunsul a fost trimis.');
    const name = doctorName(this.store.profileOf(doctorId));
    // Without a name the result is empty, so that screen readers don't announce an answer from
    // nobody.
    return name && `${this.translate.instant('Răspuns nou de la')} ${name}`;
  });

  constructor() {
    const helpers = inject(HelpersService);
    effect(() => {
      const { title = '', description = '' } = this.store.question();
      // Untracked, so that only the question triggers this effect, not a signal that setMetaTags
      // might read.
      untracked(() => helpers.setMetaTags(`${title} | Kelvora`, description));
    });
    effect((onCleanup) => {
      if (!this.ownAnswer.hasJustAnswered()) return;
      const timer = setTimeout(() => {
        // Checked when the timer fires, not when it is set, so the decision uses the state at that
        // moment. Reads in a timer's callback aren't tracked and don't run the effect again.
        if (this.store.reviewIsDue()) this.appReview()?.open();
      }, REVIEW_DELAY);
      // Runs before the effect repeats and when the component is destroyed, so a doctor who leaves
      // within the delay doesn't get the request.
      onCleanup(() => clearTimeout(timer));
    });
    // Creates an effect, which needs an injection context, so this call belongs in the constructor
    // and not in a later callback.
    keepEndInView(this.thread, this.end);
    visitQuestion();
  }
}
