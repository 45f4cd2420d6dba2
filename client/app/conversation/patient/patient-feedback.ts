/*
 * Collects a patient's opinion on one answer of a question: a thumb up or down that is sent on
 * click, and then an optional text with a nickname. Ratings go through an optimistic value, while
 * the text is kept as a draft until the server has accepted it. Both paths share the timer that
 * limits how long the thumb can be changed, and sending the text ends that time early. The
 * question record supplies what is already stored, so a new record updates the view.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { FormsModule } from '@angular/forms';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { KV_MODAL } from '@app/kit/modal/modal';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts, keepDraft } from '@app/services/drafts';
import { askForStoreReview } from '../store-review';
import { optimisticValue } from '@app/services/optimistic-value';
import { userAction } from '@app/services/user-action';
import type { Question } from '@model/records/question';
import { ReportProblemComponent } from '../report-problem';

/** How long a rating can be changed at most, in milliseconds. */
const CHANGE_WINDOW = 30_000;

@Component({
  selector: 'patient-feedback',
  templateUrl: './patient-feedback.html',
  styleUrl: '../feedback.css',
  imports: [
    BusyDirective,
    FormField,
    FormsModule,
    TranslatePipe,
    KvTooltipDirective,
    ReportProblemComponent,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PatientFeedback {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly drafts = inject(Drafts);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  readonly question = input.required<Question>();
  readonly answerIndex = input.required<number>();

  /**
   * Undefined while the question has no answers, no answer at this index or no feedback yet.
   */
  protected readonly feedback = computed(() => this.question().answers?.[this.answerIndex()]?.feedback);
  private readonly rating = optimisticValue(
    () => this.feedback()?.thumbsUpOrDown,
    'Evaluarea nu a putut fi salvată.',
  );
  protected readonly thumb = this.rating.value;

  protected readonly canChangeThumb = signal(false);
  private windowEnd: ReturnType<typeof setTimeout> | undefined;

  /**
   * The first answer adds no number: question `q1` gives `q1-feedback` for index 0 and
   * `q1-feedback2` for index 2. Changing this format would orphan drafts that are already stored.
   */
  private readonly draftKey = computed(() => `${this.question()._id}-feedback${this.answerIndex() || ''}`);
  /**
   * Starts from the draft and stays editable. Another draft key, as for another answer, replaces
   * the text with that answer's draft.
   */
  protected readonly feedbackText = linkedSignal(() => {
    const { text } = this.drafts.read<{ text: string }>(this.draftKey()) ?? {};
    return typeof text === 'string' ? text : '';
  });
  /** True after the message was sent, so that screen readers announce this. */
  protected readonly wasSent = signal(false);
  /** The patient's first name, unless the question hides it. */
  private readonly knownName = computed(() => {
    // With the first name Ana, the nickname "Ana P." gives "Ana", but "Anonim" or no nickname
    // gives an empty string.
    const { firstName = '' } = this.accounts.user()?.patientProfile ?? {};
    return this.question().patientDetails?.nickname?.includes(firstName) ? firstName : '';
  });
  protected readonly feedbackNickname = linkedSignal(this.knownName);

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.windowEnd));
    keepDraft(this.draftKey, () => {
      // While the text is being sent or once feedback text is stored, there is nothing left to
      // keep as a draft.
      const isSent = !!this.feedback()?.userFeedbackText || this.submitTextFeedback.isBusy();
      return isSent ? undefined : { text: this.feedbackText() };
    });
  }

  protected submitThumbFeedback(isUp: boolean): void {
    const { _id: questionId } = this.question();
    // The call isn't awaited here: its promise goes to the optimistic value, and the rest of the
    // method runs at once.
    const saving = this.connection.call('userFeedbackThumbs', isUp, this.answerIndex(), questionId, false);
    void this.rating.save(isUp ? 'up' : 'down', saving);
    // Scroll to the form, which may open below the visible part of the page.
    afterNextRender(() => this.element.scrollIntoView({ block: 'nearest' }), { injector: this.injector });
    // Must be checked before the signal is set below. Only the first click starts the timer: with
    // clicks at 0 and 20 seconds, the window still closes at 30 seconds.
    if (!this.canChangeThumb()) {
      this.windowEnd = setTimeout(() => this.canChangeThumb.set(false), CHANGE_WINDOW);
    }
    this.canChangeThumb.set(true);
    askForStoreReview();
    this.analytics.segmentTrack('Thumbs Feedback', { questionId, thumbsUpTrueDownFalse: isUp });
  }

  protected readonly submitTextFeedback = userAction(async () => {
    const { _id: questionId, answers } = this.question();
    const answerIndex = this.answerIndex();
    // Copied before the call, because the patient can go on typing while it runs.
    const [feedbackText, feedbackNickname] = [this.feedbackText(), this.feedbackNickname()];
    clearTimeout(this.windowEnd);
    this.canChangeThumb.set(false);
    // If this rejects, the steps below are skipped, so the typed text stays in the field and isn't
    // announced as sent.
    await this.connection.call('userFeedbackText', feedbackText, feedbackNickname, answerIndex, questionId);
    this.wasSent.set(true);
    this.drafts.remove(this.draftKey());
    this.analytics.segmentTrack('Text Feedback', { questionId });
    this.analytics.logFbTestimonial(questionId, answers![answerIndex]!.doctorId);
    // Keep text that was typed while the message was being sent.
    this.feedbackText.update((text) => (text === feedbackText ? '' : text));
  }, 'Mesajul nu a putut fi trimis.');
}
