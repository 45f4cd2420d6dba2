/*
 * Form for the name of a variant, used both to add one and to rename one. The optional index
 * selects the mode: it fills the field from the existing variant, and the same index goes to the
 * store on saving. Validation runs before the store is called, so an invalid name never leaves the
 * form.
 */
import { ChangeDetectionStrategy, Component, computed, ElementRef, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { FormField } from '@app/kit/form/form-field';
import { showErrors, textControl } from '@app/kit/form/form-rules';
import { followRecord } from '@app/kit/form/form-value';
import { userAction } from '@app/services/user-action';
import type { MedicalTest } from '@model/records/medical-test';
import { MAX_TEST_NAME_LENGTH } from '@model/tables/interpretations';
import { CatalogueStore, itemAt } from './catalogue-store';
import { FormButtons } from './form-buttons';

@Component({
  selector: 'variant-form',
  template: `
    <form class="ui form" [formGroup]="form" (ngSubmit)="submit()">
      <form-field
        [label]="'Nume variație ' + testName() + ' (rol intern)'"
        [placeholder]="'Ex: ' + testName() + ' - Second Opinion'"
        [hint]="
          'Doctorului și pacientului le vor apărea tot un singur tip de analiză numită &quot;' +
          testName() +
          '&quot;.'
        "
      >
        <input formControlName="name" [attr.maxlength]="longest" />
      </form-field>
      <form-buttons [isSaving]="submit.isBusy()" />
    </form>
  `,
  styles: `
    :host {
      display: block;
      padding: 0.75rem;
    }
  `,
  imports: [FormButtons, FormField, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VariantForm {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly store = inject(CatalogueStore);

  readonly test = input.required<MedicalTest>();
  /** The index of the variant to rename. Undefined for a new variant. */
  readonly at = input<number>();

  protected readonly longest = MAX_TEST_NAME_LENGTH;
  /**
   * Shown in the label, the placeholder and the hint. A test without a Romanian name gives an
   * empty text there.
   */
  protected readonly testName = computed(() => this.test().name?.ro ?? '');
  /**
   * The maxlength attribute in the template uses the same limit but only restricts typing; the
   * validator also covers a name that code puts into the field.
   */
  protected readonly form = new FormGroup({
    name: textControl([Validators.required, Validators.maxLength(MAX_TEST_NAME_LENGTH)]),
  });

  constructor() {
    // For a new variant no item is found, so the name starts empty. The function reads the inputs
    // itself, because they are not yet set when the constructor runs.
    followRecord(this.form, () => ({ name: itemAt(this.test().variants, this.at())?.name ?? '' }));
  }

  protected readonly submit = userAction(async () => {
    // Returning here ends the action without an error, so no failure message is given for an
    // invalid name; the fields show the errors instead.
    if (this.form.invalid) return showErrors(this.form, this.element);
    // The index is read at this moment; undefined asks the store for a new variant.
    await this.store.saveVariant(this.test()._id, this.form.getRawValue().name, this.at());
  }, 'Varianta nu a putut fi salvată.');
}
