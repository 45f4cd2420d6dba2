/*
 * Tells a doctor why a conversation can't be answered, what changed in the question, and which
 * written text was never sent. The status messages follow the conversation store directly. The
 * unsent text is a copy instead: an effect reads it from `OwnAnswer` after a render, whenever the
 * set of unsent draft keys may have changed. New text is scrolled into view, except on the first
 * pass.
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
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { liveTime } from '@app/data/clock';
import { callAhead } from '@model/rules/calls';
import { doctorName } from '@model/rules/doctor-title';
import { ConversationStore } from '../conversation-store';
import { OwnAnswer } from './own-answer';
import { QuestionChanges } from './question-changes';
import { UnsentText } from '../unsent-text';

/**
 * The check `verified !== false` hides the notice only for a holder known to be unverified. A
 * profile that is missing or has no such field still shows it, with a general wording if there is
 * no name.
 */
@Component({
  selector: 'doctor-notices',
  template: `
    <div role="status">
      @if (store.shows('takenByOther') && holderProfile()?.verified !== false) {
        <div class="ui info message">
          @if (isMeetingAhead()) {
            <h2 class="header">
              Consultația este la {{ holderName() || 'un alt doctor' }}. Dacă o ții tu, apasă „Acceptă”.
            </h2>
          } @else {
            <h2 class="header">{{ holderName() || 'Un alt doctor' }} a preluat această întrebare</h2>
            <a routerLink="/conversations">Vezi întrebările în așteptare</a>
          }
        </div>
      }
      @if (store.shows('closedForDoctor')) {
        <div class="ui info message">
          <h2 class="header">Întrebarea nu mai așteaptă un răspuns</h2>
          <a routerLink="/conversations">Vezi întrebările în așteptare</a>
        </div>
      }
      @if (store.shows('awaitsVerification')) {
        <div class="ui info message">
          <h2 class="header">Vei putea răspunde după activarea profilului</h2>
          <a routerLink="/profile/overview">Vezi ce mai este necesar</a>
        </div>
      }
    </div>
    @if (ownAnswer.hasJustAnswered()) {
      <question-changes />
    }
    @if (unsentText(); as text) {
      <unsent-text heading="Textul tău nu a fost trimis" [text]="text">
        <button type="button" class="ui button" (click)="deleteText()">Șterge textul</button>
      </unsent-text>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .ui.info.message {
      margin-block: 1rem;
    }
  `,
  imports: [QuestionChanges, RouterLink, UnsentText],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorNotices {
  /**
   * `OwnAnswer` has no `providedIn`, so an ancestor must provide it. The nested `question-changes`
   * injects it too.
   */
  protected readonly ownAnswer = inject(OwnAnswer);
  protected readonly store = inject(ConversationStore);

  protected readonly holderProfile = computed(() => this.store.profileOf(this.store.holder()));
  protected readonly holderName = computed(() => doctorName(this.holderProfile()));
  private readonly now = liveTime();
  /**
   * Reads the live time, so the wording changes when the meeting is no longer ahead, even if the
   * question stays the same.
   */
  protected readonly isMeetingAhead = computed(() => {
    const question = this.store.question();
    return question.isVideoMeeting && !!callAhead(question, this.now());
  });
  protected readonly unsentText = signal('');

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const injector = inject(Injector);
    let isFirst = true;
    effect(() => {
      // Run the effect again when an answer form opens or closes, and when the previous questions have loaded.
      this.ownAnswer.unsentKeys();
      // Wait until the answer form has closed, because it saves its text then.
      const showText = () => {
        // Runs after the render, outside the effect's tracking, so reading and setting
        // `unsentText` here can't trigger the effect again.
        const [shown, text] = [this.unsentText(), this.ownAnswer.unsentText()];
        this.unsentText.set(text);
        // Scrolls only for text that wasn't on screen: going from "A" to "A, B" scrolls, from "A,
        // B" to "A" doesn't. An empty text never scrolls, because every string includes it. The
        // second `afterNextRender` waits until the new text is in the page.
        if (!isFirst && !shown.includes(text)) afterNextRender(() => element.scrollIntoView(), { injector });
        isFirst = false;
      };
      afterNextRender(showText, { injector });
    });
  }

  protected deleteText(): void {
    this.ownAnswer.removeUnsentDrafts();
    // Cleared by hand, because removing drafts changes none of the signals that the effect reads.
    this.unsentText.set('');
  }
}
