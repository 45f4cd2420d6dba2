/*
 * A form for a name in Romanian and English. The parent supplies the labels, the stored name if
 * there is one, and the function that saves. With `addLabel` the form has a single button and no
 * way to cancel; otherwise it shows the save and cancel buttons tied to the store. After a
 * successful save, the fields are cleared for the next name.
 */
import { ChangeDetectionStrategy, Component, ElementRef, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { showErrors, textControl } from '@app/kit/form/form-rules';
import { followRecord } from '@app/kit/form/form-value';
import { userAction } from '@app/services/user-action';
import type { BilingualText } from '@model/records/medical-test';
import { MAX_TEST_NAME_LENGTH } from '@model/tables/interpretations';
import { FormButtons } from './form-buttons';

@Component({
  selector: 'name-form',
  template: `
    <form class="ui form" [formGroup]="form" (ngSubmit)="submit()">
      <div class="two fields">
        <form-field [label]="labels()[0]" [placeholder]="placeholders()[0]" [errors]="errors">
          <input formControlName="ro" [attr.maxlength]="longest" />
        </form-field>
        <form-field [label]="labels()[1]" [placeholder]="placeholders()[1]" [errors]="errors">
          <input formControlName="en" [attr.maxlength]="longest" />
        </form-field>
      </div>
      @if (addLabel()) {
        <button class="ui primary button" [busy]="submit">
          <i class="plus icon" aria-hidden="true"></i>
          {{ addLabel() }}
        </button>
      } @else {
        <form-buttons [isSaving]="submit.isBusy()" />
      }
    </form>
  `,
  imports: [BusyDirective, FormButtons, FormField, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NameForm {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly labels = input.required<readonly [string, string]>();
  readonly placeholders = input.required<readonly [string, string]>();
  /**
   * Left out for a new name, so there is no record to fill the fields from.
   */
  readonly stored = input<BilingualText>();
  /** If set, a single button with this label replaces the buttons to save and to cancel. */
  readonly addLabel = input<string>();
  /**
   * Must return a promise that settles when the server has answered: the busy state and the
   * clearing of the fields wait for it.
   */
  readonly save = input.required<(name: BilingualText) => Promise<void>>();

  /**
   * The same limit is used for the `maxlength` attribute, the validator and the error text, so the
   * three can't disagree.
   */
  protected readonly longest = MAX_TEST_NAME_LENGTH;
  protected readonly errors = { maxlength: `Cel mult ${MAX_TEST_NAME_LENGTH} de caractere` };
  /**
   * Both languages are required, and the two controls share these rules.
   */
  private readonly rules = [Validators.required, Validators.maxLength(MAX_TEST_NAME_LENGTH)];
  protected readonly form = new FormGroup({ ro: textControl(this.rules), en: textControl(this.rules) });

  constructor() {
    // Reads the input inside a function, so the fields can follow a stored name that changes
    // later.
    followRecord(this.form, () => this.stored());
  }

  protected readonly submit = userAction(async () => {
    if (this.form.invalid) return showErrors(this.form, this.element);
    // A snapshot of what is sent. It is needed again after the call, to tell whether the fields
    // still hold the same text.
    const name = this.form.getRawValue();
    // If saving fails, the error skips the lines below and the typed name stays in the fields.
    await this.save()(name);
    // During the server call, the user may have started to type the next name.
    const { ro, en } = this.form.controls;
    // Each field is checked on its own. If 'RMN' was sent and the field now holds 'CT', it stays,
    // while an untouched English field is still cleared.
    if (ro.value === name.ro) ro.reset();
    if (en.value === name.en) en.reset();
  }, 'Numele nu a putut fi salvat.');
}
