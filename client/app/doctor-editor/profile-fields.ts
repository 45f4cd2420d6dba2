/*
 * Shows the fields of a doctor's profile form, which the parent creates and saves, and protects
 * the text "about me" against loss. The typed text is kept as a draft together with the stored
 * text it was based on. When a form arrives, an effect compares the draft with both the form and
 * the stored profile, and restores it only if it is still relevant. Saving and cancelling are
 * reported to the parent through outputs.
 */
import {
  ChangeDetectionStrategy,
  Component,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { matchesOption } from '@app/kit/form/matches-option';
import { TrimmedInputDirective } from '@app/kit/form/trimmed-input';
import { PictureEditorComponent } from '@app/kit/picture-editor/picture-editor';
import { Drafts, keepDraft } from '@app/services/drafts';
import { SUPPORT_EMAIL } from '@model/deployment';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { TitleCategories } from '@model/tables/prices';
import { DoctorCategories } from '@model/tables/specialties';
import { TitlePrefixes } from '@model/tables/title-prefixes';
import { NgSelectComponent } from '@ng-select/ng-select';
import { CareerEntries } from './career-entries';
import { careerLists } from './career-lists';
import type { ProfileForm } from './profile-form';

/**
 * Writing and reading the draft must use the same key, otherwise a kept text would never be found.
 */
export const ABOUT_DRAFT = 'about-me';

interface AboutDraft {
  about?: string;
  /** The stored text from which the form was filled. */
  before?: string;
}

@Component({
  selector: 'profile-fields',
  templateUrl: './profile-fields.html',
  styles: `
    .invalid {
      flex-basis: 100%;
      color: var(--danger);
      text-align: right;
    }
  `,
  imports: [
    BusyDirective,
    ReactiveFormsModule,
    NgSelectComponent,
    CareerEntries,
    FormField,
    PictureEditorComponent,
    TrimmedInputDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProfileFields {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly form = input.required<ProfileForm>();
  /** The stored profile from which the form was filled. */
  readonly filled = input.required<Partial<DoctorProfile>>();
  readonly email = input.required<string>();
  readonly isSaving = input.required<boolean>();
  readonly saved = output();
  readonly cancelled = output();

  protected readonly titlePrefixes = TitlePrefixes.map(({ id }) => id);
  protected readonly titleCategories = TitleCategories.map(({ id }) => id);
  protected readonly categories = DoctorCategories;
  protected readonly matchesOption = matchesOption;
  protected readonly careerLists = careerLists;

  /** True if the text "about me" was restored from a draft. */
  protected readonly isUnsaved = signal(false);
  /** The text "about me" as typed. Undefined until the user types. */
  protected readonly about = signal<string | undefined>(undefined);
  /**
   * No draft is given while the profile is being saved. The stored text is read untracked, so a
   * change of the stored profile alone doesn't pair the typed text with a newer "before".
   */
  private readonly kept = keepDraft(
    () => ABOUT_DRAFT,
    (): AboutDraft | undefined =>
      this.isSaving() ? undefined : { about: this.about(), before: untracked(this.filled).about },
  );

  constructor() {
    const drafts = inject(Drafts);
    // The form is tracked, so the draft is checked again for each new form.
    effect(() => {
      const { about } = this.form().controls;
      // Example: a draft has the text B, written when A was stored. If A is still stored, the form
      // gets B. If C has been stored meanwhile, the form keeps its own text.
      const { about: written, before } = drafts.read<AboutDraft>(ABOUT_DRAFT) ?? {};
      this.isUnsaved.set(false);
      // A draft without typed text, or with the text that the form already has, has nothing to
      // restore. An emptied text is still a string, so it can be restored too.
      if (typeof written !== 'string' || written === (about.value ?? '')) return;
      // Ignore the draft if the saved text has changed.
      if (before !== untracked(this.filled).about) return;
      // setValue() notifies the control's listeners at once. Without untracked(), signals read by
      // them would become dependencies of this effect.
      untracked(() => about.setValue(written));
      // setValue() doesn't mark the control as dirty, so the restored text has to be marked as an
      // edit here.
      about.markAsDirty();
      this.isUnsaved.set(true);
    });
  }

  discardDraft(): void {
    this.kept.discard();
  }

  /**
   * The draft is discarded before the parent is notified, so the text that the doctor gave up
   * isn't restored into the next form.
   */
  protected cancel(): void {
    this.discardDraft();
    this.cancelled.emit();
  }

  /** Returns a hint if only administrators can change the field, otherwise an empty text. */
  protected lockedNote(name: 'firstName' | 'lastName' | 'titleCategory' | 'category', what: string): string {
    // lockVerifiedFields() disables these controls for a verified doctor, so the state of the
    // control is enough to decide.
    const isLocked = this.form().controls[name].disabled;
    return isLocked ? `Pentru a schimba ${what}, contactează echipa de suport: ${SUPPORT_EMAIL}` : '';
  }

  protected showErrors(): void {
    showErrors(this.form(), this.element);
  }
}
