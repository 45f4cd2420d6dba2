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
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { PictureEditorComponent } from '@app/kit/picture-editor/picture-editor';
import { Drafts, keepDraft } from '@app/services/drafts';
import { SUPPORT_EMAIL } from '@model/deployment';
import { TitleCategories } from '@model/tables/prices';
import { DoctorCategories } from '@model/tables/specialties';
import { TitlePrefixes } from '@model/tables/title-prefixes';
import { NgSelectComponent } from '@ng-select/ng-select';
import { CareerEntries } from './career-entries';
import { careerLists } from './career-lists';
import type { ProfileForm } from './profile-form';

/** The key of what a doctor is writing about themself. */
export const ABOUT_DRAFT = 'about-me';

/** The form of a doctor's public profile. */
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
    TranslatePipe,
    CareerEntries,
    FormField,
    PictureEditorComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProfileFields {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly form = input.required<ProfileForm>();
  readonly email = input.required<string>();
  readonly isSaving = input.required<boolean>();
  readonly saved = output();
  readonly cancelled = output();

  protected readonly titlePrefixes = TitlePrefixes.map(({ id }) => id);
  protected readonly titleCategories = TitleCategories.map(({ id }) => id);
  protected readonly categories = DoctorCategories;
  protected readonly careerLists = careerLists;

  /** What has been typed here. */
  protected readonly about = signal<string | undefined>(undefined);
  private readonly kept = keepDraft(
    () => ABOUT_DRAFT,
    () => (this.isSaving() ? undefined : { about: this.about() }),
  );

  constructor() {
    const drafts = inject(Drafts);
    effect(() => {
      const { about } = this.form().controls;
      const written = drafts.read<{ about: string }>(ABOUT_DRAFT)?.about;
      if (typeof written !== 'string' || written === (about.value ?? '')) return;
      untracked(() => about.setValue(written));
      about.markAsDirty();
    });
  }

  protected cancel(): void {
    this.kept.discard();
    this.cancelled.emit();
  }

  /** Under a field that only the staff changes. */
  protected lockedNote(name: 'firstName' | 'lastName' | 'titleCategory' | 'category', what: string): string {
    const isLocked = this.form().controls[name].disabled;
    return isLocked ? `Pentru a schimba ${what}, contactează echipa de suport: ${SUPPORT_EMAIL}` : '';
  }

  protected showErrors(): void {
    showErrors(this.form(), this.element);
  }
}
