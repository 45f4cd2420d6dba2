/*
 * Shows a form with one text field that starts from a stored text and saves the edited one. The
 * parent supplies the saving and its messages as a `change` object, and can add a validation rule.
 * Submitting passes the current text to `change().save`, then marks the form as saved with that
 * text and shows the success message.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, effect, inject, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule, ValidatorFn } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { followRecord, markSaved, formValue } from '@app/kit/form/form-value';
import { IconButton } from '@app/kit/icon-button';
import { Toasts } from '@app/kit/toast/toasts';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { userAction } from './user-action';

export interface TextChange {
  /**
   * The resolved value is ignored: a save that failed must reject, or the success message appears.
   */
  save(text: string): Promise<unknown>;
  success(text: string): string;
  failure(): string;
}

@Component({
  selector: 'saved-field',
  template: `
    <form class="ui form" [formGroup]="form" (ngSubmit)="submit()">
      <form-field
        errorsAtOnce
        labelInside
        [label]="name()"
        [placeholder]="placeholder()"
        [hint]="hint()"
        [errors]="errors()"
      >
        <input formControlName="text" autocomplete="off" [type]="type()" />
      </form-field>
      <button
        type="submit"
        iconButton="check"
        [kvTooltip]="'Salvează' | i18n"
        [busy]="submit"
        [disabled]="isLocked() || (isStrict() && (form.invalid || !text()))"
      ></button>
    </form>
  `,
  styles: `
    form {
      display: grid;
      grid-template-columns: 1fr auto;
      gap: 0.35rem;
      align-items: start;
    }
    form > * {
      margin: 0;
    }
  `,
  imports: [BusyDirective, FormField, IconButton, KvTooltipDirective, ReactiveFormsModule, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SavedField {
  private readonly toasts = inject(Toasts);

  readonly name = input.required<string>();
  readonly placeholder = input.required<string>();
  readonly type = input('text');
  readonly hint = input('');
  readonly stored = input.required<string | undefined>();
  readonly change = input.required<TextChange>();
  readonly rule = input<ValidatorFn>();
  /** Error messages for the validator `rule`, by error key. */
  readonly errors = input<Readonly<Record<string, string>>>({});
  /** True to disable saving while the text is empty or invalid. */
  readonly isStrict = input(false, { transform: booleanAttribute });
  readonly isLocked = input(false);

  protected readonly form = new FormGroup({ text: textControl() });
  protected readonly text = formValue(this.form.controls.text);

  constructor() {
    const { text } = this.form.controls;
    effect(() => {
      // Replaces the control's validators, or removes them if there is no rule. That alone doesn't
      // check the current text again, so the next call does.
      text.setValidators(this.rule() ?? null);
      text.updateValueAndValidity();
    });
    // A disabled control isn't validated, so `form.invalid` is false while the field is locked.
    // The button therefore checks `isLocked()` itself.
    effect(() => (this.isLocked() ? text.disable() : text.enable()));
    // An undefined `stored` gives an empty field.
    followRecord(this.form, () => ({ text: this.stored() ?? '' }));
  }

  protected readonly submit = userAction(
    async () => {
      // Read once, so that text typed during the save is neither passed to `markSaved` nor named
      // in the message.
      const text = this.text();
      await this.change().save(text);
      markSaved(this.form, { text });
      this.toasts.success(this.change().success(text));
    },
    () => this.toasts.error(this.change().failure()),
  );
}
