/*
 * Handles the title and description of the question and keeps the description within its character
 * limit. The form and the cut-off text live in `WizardStore`, from which the limit and the length
 * are derived. Text lost in a long paste, or by switching extra characters off, is kept in
 * `store.cutOff`. Switching extra characters on puts it back where it was cut, as far as there is
 * room.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, Injector } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslateService } from '@app/i18n/translate.service';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { AnalyticsService } from '@app/services/analytics.service';
import { keepInPlace } from './keep-in-place';
import { descriptionLimit, questionErrors } from '@app/services/question-rules';
import { freeUntil } from '@model/rules/price-lines';
import { SIMPLE_CHAR_COUNT_LIMIT, TITLE_MAX_CHARS } from '@model/tables/limits';
import { ExtraCheckbox } from './extra-checkbox';
import { extraPrice } from './extra-price';
import { FewDetails } from './few-details';
import { QuestionChecklistComponent } from './question-checklist';
import { WizardContext } from './wizard-context';
import { WizardStore } from './wizard-store';

@Component({
  selector: 'problem-fields',
  templateUrl: './problem-fields.html',
  styleUrl: './question-fields.css',
  imports: [
    ReactiveFormsModule,
    TranslatePipe,
    ExtraCheckbox,
    FewDetails,
    FormField,
    QuestionChecklistComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProblemFields {
  private readonly analytics = inject(AnalyticsService);
  private readonly injector = inject(Injector);
  private readonly translate = inject(TranslateService);
  protected readonly context = inject(WizardContext);
  protected readonly store = inject(WizardStore);

  /**
   * Read once while the component is created, so the context must already have its entry by then.
   */
  private readonly entry = this.context.entry!;
  protected readonly offersMoreCharacters =
    !this.entry.isVideoMeeting && !this.entry.isFreeClarification && !this.context.isPractice;
  protected readonly titleLimit = TITLE_MAX_CHARS;

  protected readonly limit = computed(() => descriptionLimit(this.store.fields().extendedChars));
  protected readonly length = computed(() => this.store.fields().description.length);
  protected readonly charactersPrice = extraPrice('characters');

  /**
   * A clarification of a question with medical images gets only the two messages on links and
   * email addresses. Other clarifications and practices get none for the description, and the rest
   * keep the standard ones.
   */
  protected readonly errors = computed((): Record<'title' | 'description', Record<string, string>> => {
    const errors = questionErrors(this.translate);
    const { clarified, isPractice } = this.context;
    const urlInside = this.translate.instant(
      'Nu puteți include linkuri în text. Pentru imagistică, bifați "Trimite imagistica din nou".',
    );
    const emailInside = this.translate.instant(
      'Nu puteți include adrese de email în text. Pentru datele de conectare la imagistică, bifați "Trimite imagistica din nou" și alegeți "Link".',
    );
    // Must come before the general test for a clarification, which would match here too and drop
    // both messages. An empty list of images has length 0 and falls through.
    if (clarified()?.medicalImagistics?.length) return { ...errors, description: { urlInside, emailInside } };
    // Omit the advice to select "Adaugă analize": clarifications and practices don't have this option.
    return clarified() || isPractice ? { ...errors, description: {} } : errors;
  });

  constructor() {
    // Runs again when the length or the limit changes, so each change of length at or above the
    // limit is tracked, not only the first.
    effect(() => {
      const limit = this.limit();
      if (this.length() >= limit) this.analytics.segmentTrack('Char Count Limit', { limit });
    });
  }

  /**
   * The clarification is tested first, so its label wins over that of a video meeting.
   */
  protected get descriptionLabel(): string {
    if (this.entry.isFreeClarification) return 'Clarificări';
    return this.entry.isVideoMeeting
      ? 'Explică problema în detaliu (opțional)'
      : 'Explică problema în detaliu';
  }

  protected get descriptionPlaceholder(): string {
    if (this.entry.isFreeClarification) return 'Scrie clarificările necesare aici...';
    return this.context.interpretsOnly()
      ? 'Scrie aici orice intrebări ai despre analize ...'
      : 'Include cât mai multe detalii și urmează instrucțiunile de mai sus ...';
  }

  /**
   * Does nothing once `isWriting` is true. The injector is passed along because an event handler
   * runs outside an injection context.
   */
  protected startWriting(field: HTMLElement): void {
    if (!this.store.isWriting()) keepInPlace(field, this.injector, () => this.store.isWriting.set(true));
  }

  /** Remembers the part of a pasted text that the browser cuts off at the limit. */
  protected keepPasted({ clipboardData }: ClipboardEvent, field: HTMLTextAreaElement): void {
    // A textarea's value has `\n` for each line break, so `\r\n` must shrink to one character or
    // the lengths below would be too high. A missing clipboard counts as empty text.
    const pasted = (clipboardData?.getData('text/plain') ?? '').replace(/\r\n?/g, '\n');
    const { value, selectionStart, selectionEnd } = field;
    // The selected text will be replaced, so its length counts as free. With a limit of 500, 480
    // characters written and 10 of them selected, there is room for 30.
    const room = this.limit() - value.length + selectionEnd - selectionStart;
    if (pasted.length <= room) return;
    // The paste event comes before the browser inserts anything, so `value` is still the old text.
    // If the selection starts at 100 and 50 characters are pasted into a room of 30, the cut is at
    // 130 and the last 20 are remembered.
    const text = value.slice(0, selectionStart) + pasted;
    this.rememberCutOff(text, selectionStart + room, value.slice(selectionEnd));
  }

  /**
   * Keeps up to 20 characters from before the cut to recognise the place later. `after` stays
   * empty when the cut is at the end of the text.
   */
  private rememberCutOff(text: string, at: number, after = ''): void {
    this.store.cutOff.set({ text: text.slice(at), before: text.slice(0, at).slice(-20), after });
  }

  /**
   * Only moves text between the description and `cutOff`; it doesn't set `extendedChars` itself.
   */
  protected toggleCharLimit(isExtended: boolean): void {
    this.analytics.segmentTrack('Toggle Extend Characters', { value: `${isExtended}` });
    const { description } = this.store.form.controls;
    const text = description.value;
    if (isExtended) {
      const { text: rest, before, after } = this.store.cutOff();
      // Leaves out the text that followed the cut, so that the remembered part can go between the
      // two.
      const start = text.slice(0, text.length - after.length);
      const room = descriptionLimit(true) - text.length;
      // Don't restore the rest of a text that was deleted meanwhile.
      if (text.endsWith(before + after)) description.setValue(start + rest.slice(0, room) + after);
      // Forgets the cut-off text even if it wasn't restored, so a later switch can't insert it
      // again.
      this.rememberCutOff('', 0);
    } else if (!freeUntil('characters', this.context.pricing())) {
      // Must run before `setValue`, while `text` still has its end. Nothing is cut while extra
      // characters are free.
      this.rememberCutOff(text, SIMPLE_CHAR_COUNT_LIMIT);
      description.setValue(text.slice(0, SIMPLE_CHAR_COUNT_LIMIT));
    }
  }
}
