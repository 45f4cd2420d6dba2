/*
 * The form that adds an interpretation to a test or a variant, or edits the price and fee of an
 * existing one. The parent gives the target, the names to offer and, when editing, the stored
 * interpretation that fills the fields. Submitting checks the fields and hands the values to the
 * store, which picks the server method and closes the form on success.
 */
import { ChangeDetectionStrategy, Component, effect, ElementRef, inject, input } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { FormField } from '@app/kit/form/form-field';
import { showErrors } from '@app/kit/form/form-rules';
import { followRecord } from '@app/kit/form/form-value';
import { NumberFieldDirective } from '@app/kit/form/number-field';
import { userAction } from '@app/services/user-action';
import type { InterpretationType } from '@model/records/medical-test';
import { MAX_INTERPRETATION_PRICE, MIN_INTERPRETATION_PRICE } from '@model/tables/interpretations';
import { CatalogueStore, OpenForm } from './catalogue-store';
import { FormButtons } from './form-buttons';

const { required, min, max } = Validators;
/**
 * One message serves both the `min` and the `max` error, so it names both limits.
 */
const OUT_OF_BOUNDS = `Prețul trebuie să fie între ${MIN_INTERPRETATION_PRICE} și ${MAX_INTERPRETATION_PRICE} lei.`;

@Component({
  selector: 'interpretation-form',
  template: `
    <form class="ui form" [formGroup]="form" (ngSubmit)="submit()">
      <form-field label="Tip interpretare">
        <select formControlName="name">
          <option disabled [ngValue]="null">Alege tipul interpretării</option>
          @for (name of names(); track name) {
            <option>{{ name }}</option>
          }
        </select>
      </form-field>
      <form-field
        label="Preț interpretare"
        placeholder="Prețul interpretării în RON"
        [errors]="{ min: outOfBounds, max: outOfBounds }"
      >
        <input kvNumber="lei ron" inputmode="decimal" formControlName="lei" />
      </form-field>
      <form-field label="Onorariu doctor" placeholder="Onorariul doctorului în RON">
        <input kvNumber="lei ron" inputmode="decimal" formControlName="fee" />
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
  imports: [FormButtons, FormField, NumberFieldDirective, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InterpretationForm {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly store = inject(CatalogueStore);

  /**
   * Goes back to the store unchanged on saving. Its `at` decides there between adding and editing.
   */
  readonly target = input.required<Extract<OpenForm, { kind: 'interpretation' }>>();
  /** The interpretation to edit. Undefined for a new interpretation. */
  readonly edited = input<InterpretationType>();
  /**
   * Romanian names. The store finds the interpretation type by the chosen text, so each must match
   * the table exactly.
   */
  readonly names = input.required<readonly string[]>();

  protected readonly outOfBounds = OUT_OF_BOUNDS;
  /**
   * `null` means empty. A fee of 0 counts as filled in, since `required` rejects null but not
   * zero. The fee has no limits, unlike the price.
   */
  protected readonly form = new FormGroup({
    name: new FormControl<string | null>(null, required),
    lei: new FormControl<number | null>(null, [
      required,
      min(MIN_INTERPRETATION_PRICE),
      max(MAX_INTERPRETATION_PRICE),
    ]),
    fee: new FormControl<number | null>(null, required),
  });

  constructor() {
    // For a new interpretation the callback returns undefined, as there is no record to fill the
    // fields from. Missing values of a stored one become null, the empty state of the controls.
    followRecord(this.form, () => {
      const edited = this.edited();
      return (
        edited && { name: edited.name?.ro ?? null, lei: edited.price?.ro ?? null, fee: edited.fee ?? null }
      );
    });
    // The type of a stored interpretation can't be changed: the store sends only its price and fee
    // when editing.
    effect(() => this.edited() && this.form.controls.name.disable());
  }

  protected readonly submit = userAction(async () => {
    // Stops before the server call and shows the errors in the form's element. A disabled control
    // takes no part in validation, so the locked name can't block an edit.
    if (this.form.invalid) return showErrors(this.form, this.element);
    // `value` would leave out the disabled name, while the raw value includes it. The `!` on price
    // and fee rely on the `required` rules checked above.
    const { name, lei, fee } = this.form.getRawValue();
    await this.store.saveInterpretation(this.target(), name!, lei!, fee!);
  }, 'Interpretarea nu a putut fi salvată.');
}
