/*
 * Guards the page of a single question: it waits for the data, then either shows the conversation
 * or sends the user elsewhere with an explanation. `destination` makes that decision, and both the
 * template, through `shownIds`, and the redirect in the constructor follow it. A doctor who loses
 * access while an answer is unsent isn't redirected, but stays on the page and gets the text back.
 * The decision is reactive, so it can also change while the conversation is open.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  Injector,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { Questions } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { TranslateService } from '@app/i18n/translate.service';
import { Loader } from '@app/kit/loader';
import { Toasts } from '@app/kit/toast/toasts';
import { firstEmail } from '@app/pipes/display-name.pipe';
import { Drafts } from '@app/services/drafts';
import { navigateWhen } from '@app/services/navigate-when';
import { isDoctorOf } from '@model/rules/question-doctors';
import { unsentText } from './doctor/answer-draft';
import { WithdrawnQuestion } from './doctor/withdrawn-question';
import { OpenQuestion } from './open-question';

/**
 * Twenty seconds, for the messages that name the current account. The short notice for other roles
 * keeps the default duration.
 */
const ACCOUNT_NOTICE_MS = 20_000;

@Component({
  selector: 'conversation',
  template: `
    @for (id of shownIds(); track id) {
      <open-question />
    } @empty {
      @if (unsentText(); as text) {
        <withdrawn-question [unsentText]="text" />
      } @else {
        <div class="ui active centered inline loader"></div>
      }
    }
  `,
  styles: `
    .loader {
      margin-top: 25vh;
    }
  `,
  imports: [Loader, OpenQuestion, WithdrawnQuestion],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class ConversationComponent {
  private readonly accounts = inject(Accounts);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  readonly questionId = input.required<string>();

  private readonly openQuestion = viewChild(OpenQuestion);
  private readonly subscription = subscribeTo('question', () => [this.questionId()]);
  private readonly question = computed(() => Questions.get(this.questionId()));
  /** `here` if the user may read the question, otherwise the URL to redirect to. Undefined while loading. */
  private readonly destination = computed(() => {
    const [question, userId, role] = [this.question(), this.accounts.userId(), this.accounts.role()];
    // A question already in the collection is enough to decide, even before the subscription is
    // ready. A missing question means something only after that, since until then it may still
    // arrive.
    if (!userId || !role || (!question && !this.subscription.ready())) return undefined;
    if (!question) return 'conversations';
    if (role === 'admin' || question.owner === userId) return 'here';
    if (role === 'doctor') {
      // `isRefusing` keeps the screen open for a doctor who stops being a doctor of the question
      // by refusing it. Without it, the refusal would look like lost access and trigger the
      // warning.
      return isDoctorOf(question, userId) || this.openQuestion()?.isRefusing() ? 'here' : 'conversations';
    }
    return 'doctors/overview';
  });
  /** A list with at most one id, so that `@for` creates a new screen for each question. */
  protected readonly shownIds = computed(() => (this.destination() === 'here' ? [this.questionId()] : []));

  /** The unsent answer of a doctor who can no longer open the question. */
  protected readonly unsentText = linkedSignal({
    source: () => [this.questionId(), this.destination()],
    computation: () => '',
  });

  constructor() {
    const drafts = inject(Drafts);
    const injector = inject(Injector);
    const router = inject(Router);
    // The order matters: the unsent text is looked up first, and if there is any, the function
    // stops without a message or navigation. The call to `unsentText` without `this` is the
    // imported function.
    const leave = (destination: string) => {
      // If an answer form was open, it has now saved its text as a draft.
      const isDoctor = this.accounts.role() === 'doctor';
      this.unsentText.set(isDoctor ? unsentText(drafts, this.questionId()) : '');
      if (this.unsentText()) return;
      if (destination === 'conversations') this.warnConversationEnded();
      else
        this.toasts.warning(
          this.accountEmail(),
          this.translate.instant('Linkul este pentru alt cont decât cel în care ești acum'),
          { timeOut: ACCOUNT_NOTICE_MS },
        );
      // Replaces the history entry, so that the back button doesn't return to a page that would
      // redirect again.
      void router.navigateByUrl(`/${destination}`, { replaceUrl: true });
    };
    navigateWhen(
      () => this.destination() !== 'here' && this.destination(),
      (destination) => afterNextRender(() => leave(destination), { injector }),
    );
  }

  private accountEmail(): string {
    return firstEmail(this.accounts.user()!);
  }

  /**
   * Users other than doctors get only the title. For doctors, the sentence is translated without
   * its final full stop, which is added here before the account is named.
   */
  private warnConversationEnded(): void {
    const title = this.translate.instant('Conversația nu mai este valabilă');
    if (this.accounts.role() !== 'doctor') return this.toasts.warning(title);
    const text =
      'Puteți să ignorați această întrebare. Conversațiile active le găsiți tot timpul în secțiunea "În așteptare"';
    const account = `Dacă linkul este pentru alt cont: acum ești în contul ${this.accountEmail()}.`;
    this.toasts.warning(`${this.translate.instant(text)}. ${account}`, title, { timeOut: ACCOUNT_NOTICE_MS });
  }
}
