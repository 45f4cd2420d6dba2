/*
 * Lets a doctor write and send an answer or, where the store allows it, a request for
 * clarification. The text starts from a saved draft and is kept as a draft while the doctor works.
 * Sending goes through `answerQuestion`, which validates, asks for confirmations and checks that
 * the question hasn't changed meanwhile, before `confirmDocAnswer` calls the server.
 * `freeClarificationRequired` holds the choice between the two kinds of message, and most of the
 * derived state depends on it.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  signal,
  untracked,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { formValue } from '@app/kit/form/form-value';
import { confirmation } from '@app/kit/modal/confirmation';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts, keepDraft } from '@app/services/drafts';
import { FilePicker } from '@app/services/uploads/file-picker';
import { pdfEnding } from '@app/services/uploads/file-uploads';
import { userAction } from '@app/services/user-action';
import { isBlankLetter } from '@model/rules/medical-letter';
import { ANSWER_RECOMMENDED_MIN_CHARS } from '@model/tables/question-kinds';
import { ConversationStore } from '../conversation-store';
import { messageFiles } from '../message-files';
import { VideoMeeting } from '../video-meeting';
import { AnswerChecklistComponent } from './answer-checklist';
import { AnswerDraft, initialAnswer } from './answer-draft';
import { answerControl, answerErrors, practiceLinkInside } from './answer-rules';
import { ClarificationTooltipComponent } from './clarification-tooltip';
import { OwnAnswer } from './own-answer';
import { QuestionChanges, questionChanges } from './question-changes';

@Component({
  selector: 'answer-composer',
  templateUrl: './answer-composer.html',
  styleUrl: './answer-composer.css',
  imports: [
    BusyDirective,
    AnswerChecklistComponent,
    ClarificationTooltipComponent,
    FilePicker,
    FormField,
    QuestionChanges,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnswerComposer {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly injector = inject(Injector);
  private readonly confirm = confirmation();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly meeting = inject(VideoMeeting);
  private readonly ownAnswer = inject(OwnAnswer);
  protected readonly store = inject(ConversationStore);
  private readonly questionId = this.store.questionId;

  /**
   * Read once, before the form is created, because the draft supplies the initial text here and
   * the pictures in the constructor.
   */
  private readonly draft = inject(Drafts).read<AnswerDraft>(this.questionId);
  protected readonly form = new FormGroup({
    answer: answerControl(initialAnswer(this.draft, !!this.store.question().isVideoMeeting)),
  });
  /**
   * Can refer to `value`, declared on the next line, because the computed isn't read until the
   * fields are initialised.
   */
  protected readonly text = computed(() => this.value().answer);
  private readonly value = formValue<{ answer: string }>(this.form);
  protected readonly files = messageFiles(this.questionId, { nameOf: pdfEnding });
  protected readonly hasFailedUpload = computed(() =>
    this.files.uploads.items().some(({ state }) => state === 'failed'),
  );

  /** True for a request for clarification, false for an answer. Undefined until the doctor has chosen. */
  protected readonly freeClarificationRequired = signal<boolean | undefined>(undefined);
  protected readonly imagesInClarifications = signal<boolean | undefined>(undefined);
  protected readonly isImagesChoiceMissing = signal(false);
  /**
   * Needs both the panel and the choice. If the store stops offering clarifications, an earlier
   * choice no longer counts and the text is treated as an answer.
   */
  protected readonly isAskingBack = computed(
    () => this.store.shows('clarificationChoice') && !!this.freeClarificationRequired(),
  );
  /** False while the doctor must choose between an answer and a request for clarification. */
  protected readonly isWriting = computed(
    () => !this.store.shows('clarificationChoice') || this.freeClarificationRequired() !== undefined,
  );
  /**
   * Detects a doctor who may be asking the patient something in an ordinary answer. For example,
   * "De când aveți febră?" makes this true until the doctor chooses to request clarification.
   */
  protected readonly holdsQuestion = computed(
    () => this.store.shows('clarificationChoice') && !this.isAskingBack() && this.text().includes('?'),
  );

  protected readonly errors = answerErrors;
  protected readonly minChars = ANSWER_RECOMMENDED_MIN_CHARS;
  protected readonly noLimit = Infinity;
  /** Reads `text` first, because the control's value isn't tracked. */
  private readonly holdsPracticeLink = computed(
    () => !!this.text() && !!practiceLinkInside(this.form.controls.answer),
  );

  constructor() {
    afterNextRender(() => {
      // Takes the focus only when the doctor is expected to answer, so that opening the page for
      // another reason doesn't move it.
      if (!this.ownAnswer.isToAnswer()) return;
      // Until a video meeting has ended, keep the button to join it visible.
      if (!this.meeting.isAhead()) this.element.scrollIntoView();
      const heading = this.element.querySelector<HTMLElement>('h2, h3')!;
      // A heading can't normally take the focus. The value -1 lets the code focus it without
      // adding a stop for the Tab key, and `preventScroll` leaves the scroll position as decided
      // above.
      heading.tabIndex = -1;
      heading.focus({ preventScroll: true });
    });
    this.files.restore(this.draft?.pictures);
    // The effect depends on a boolean, so it logs when a link appears and not at each keystroke.
    // Reading the text without `untracked` would log again after every edit. Removing the link and
    // adding another logs a second time.
    effect(() => {
      if (!this.holdsPracticeLink()) return;
      const event = 'Doctorul a incercat sa includa link la cabinet virtual in raspuns';
      this.analytics.logToGoogleAnalytics(event);
      this.analytics.logEvent(`${event}: ${untracked(this.text)}`);
    });
    // Takes the question as it was at first, not as it is now, so that a restored draft still
    // tells which version the doctor had read.
    const { title, description, files } = this.ownAnswer.questionAtFirst;
    const read = { title, description, files };
    keepDraft(
      () => this.questionId,
      (): AnswerDraft | undefined => {
        // While the answer is being sent, there is no draft to offer, so the text on its way isn't
        // saved as unsent.
        if (this.confirmDocAnswer.isBusy()) return undefined;
        const [answer, pictures] = [this.text(), this.files.drafted()];
        // Store the patient's question only beside a text or file: drafts stay in the browser after a logout.
        const isEmpty = isBlankLetter(answer) && !pictures.length;
        return { answer, pictures, read: isEmpty ? undefined : read };
      },
      0,
    );
  }

  protected choose(asksBack: boolean): void {
    this.freeClarificationRequired.set(asksBack);
    const showField = () => this.element.querySelector('textarea')?.scrollIntoView({ block: 'nearest' });
    // The text field may appear only as a result of the choice, so scrolling waits until Angular
    // has rendered it. A click handler has no injection context, hence the explicit injector.
    afterNextRender(showField, { injector: this.injector });
  }

  /** In a blank letter, moves the caret to the first title, because screen readers would read the empty last line. */
  protected startAtFirstTitle({ target, relatedTarget }: FocusEvent): void {
    if (this.isAskingBack()) return;
    const field = target as HTMLTextAreaElement;
    const { selectionStart, value } = field;
    // Without a `relatedTarget`, the doctor returns from another window.
    if (!relatedTarget || selectionStart < value.length || !isBlankLetter(value)) return;
    // The caret goes to the end of the first line. In a letter starting with "Diagnostic:" and a
    // line break, that is position 11, just after the colon.
    const end = value.indexOf('\n');
    field.setSelectionRange(end, end);
  }

  /**
   * Sends nothing until each check has passed, and stops at the first that fails. A request for
   * clarification needs the choice about images; an answer instead goes through up to two dialogs,
   * first about its length and then about documents.
   */
  protected async answerQuestion(): Promise<void> {
    if (this.form.invalid) return showErrors(this.form, this.element);
    // Remembered before the dialogs, because the patient can edit the question while one of them
    // is open.
    const atClick = this.store.question();
    if (this.isAskingBack()) {
      if (this.imagesInClarifications() === undefined) return this.isImagesChoiceMissing.set(true);
    } else {
      // A text of exactly `minChars` characters passes without a dialog. Declining the dialog ends
      // the attempt, so the question about documents isn't asked.
      if (this.text().length < this.minChars && !(await this.confirmShortAnswer())) return;
      if (!this.files.uploads.items().length && !(await this.confirmMissingDocuments())) return;
    }
    const note = this.element.querySelector<HTMLElement>('question-changes > *');
    // If the question changed after the click and the note about changes is on the page, the focus
    // moves to the note and nothing is sent. The doctor has to press the button again, and the
    // comparison then starts from the newer version.
    if (note && questionChanges(atClick, this.store.question())) return note.focus();
    await this.confirmDocAnswer();
  }

  /**
   * Resolves to true if the doctor wants to send the short text anyway. The length is a
   * recommendation and not a validation rule, so this dialog can be overruled.
   */
  private confirmShortAnswer(): Promise<boolean> {
    return this.confirm({
      title: 'Ești sigur că vrei să trimiți acest răspuns scurt?',
      isWarning: true,
      text: 'Utilizatorii sunt substanțial mai mulțumiți dacă răspunsurile sunt mai informative, motiv pentru care recomandăm ca răspunsul să aibă',
      strong: `minimum ${this.minChars} de caractere.`,
      yes: 'Da, trimite',
      no: this.store.question().isVideoMeeting ? 'Modifică scrisoarea medicală' : 'Modifică răspuns',
      isDiscouraged: true,
      yesFirst: true,
    });
  }

  private confirmMissingDocuments(): Promise<boolean> {
    return this.confirm({
      title: 'Ai încărcat toate documentele necesare?',
      isWarning: true,
      text: 'Dacă este necesar, nu uita că poți atașa documente precum:',
      list: ['Rețete', 'Trimiteri', 'Recomandări scrise'],
      yes: 'Da, trimite',
      yesId: 'confirm-documents-upload-button',
      no: 'Încarcă documente',
    });
  }

  /**
   * Reads all the values before the call, so that the event logged afterwards describes what was
   * sent, even if the store's panels have changed since. If the call fails, the two lines after it
   * don't run: the answer isn't marked as sent and no event is tracked.
   */
  protected readonly confirmDocAnswer = userAction(async () => {
    const [questionId, answer, isAskingBack] = [this.questionId, this.text(), this.isAskingBack()];
    const images = this.imagesInClarifications();
    const files = [...this.files.uploads.files()];
    await this.connection.call('answerQuestion', questionId, answer, isAskingBack, images, files);
    this.ownAnswer.hasJustAnswered.set(true);
    this.analytics.segmentTrack(isAskingBack ? 'Require Clarification' : 'Answer Question', { questionId });
  }, 'Răspunsul nu a putut fi trimis.');
}
