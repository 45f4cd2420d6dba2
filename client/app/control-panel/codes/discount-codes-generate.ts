/*
 * Creates marketing discount codes from a form in a dialog. The code's text is checked against the
 * server twice: by an async validator after a pause in typing, and by `generate` just before
 * creation. `generate` waits for a running check, then either shows the errors or creates the
 * code, emits `resetCodesEvent` and reads the stored code back into `generatedCode`. The signals
 * `generatedCode` and `error` hold the outcome, and both are cleared when the dialog opens.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { AsyncValidatorFn, FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { retryUntilAnswered } from '@app/data/connection-errors';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { showErrors, textControl, wholeNumber } from '@app/kit/form/form-rules';
import { NumberFieldDirective } from '@app/kit/form/number-field';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import { IconButton } from '@app/kit/icon-button';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';
import { DiscountType, ValueType } from '@model/tables/codes';
import { QuestionType } from '@model/tables/question-kinds';
import { catchError, filter, firstValueFrom, from, map, of, switchMap, timer } from 'rxjs';

/**
 * Milliseconds without typing before the server is asked whether the code exists.
 */
const TYPING_PAUSE = 1000;
/**
 * The upper limit of `value` for each value type: 100 for a percentage, 120 for a flat amount.
 */
const MAX_VALUE = { [ValueType.PERCENTAGE]: 100, [ValueType.FLAT]: 120 };

@Component({
  selector: 'discount-codes-generate',
  templateUrl: './discount-codes-generate.html',
  styles: `
    .code {
      text-transform: uppercase;
    }
  `,
  imports: [
    BusyDirective,
    FormField,
    IconButton,
    NumberFieldDirective,
    OpensInPlace,
    ReactiveFormsModule,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DiscountCodesGenerateComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly modal = viewChild.required(KvModalComponent);

  readonly resetCodesEvent = output();

  protected readonly questionTypes = Object.values(QuestionType);
  protected readonly valueTypes = Object.values(ValueType);
  /**
   * Each `name` is also the name of a control in `discountCodeForm`, and `as const` keeps it as a
   * literal type.
   */
  protected readonly limits = [
    {
      name: 'usageLimitGlobal',
      label: 'Limita utilizari globală',
      hint: '(De cate ori poate fi folosit codul, inclusiv de aceeași persoană. Limita default este 1.)',
      units: '',
    },
    {
      name: 'noDaysAvailable',
      label: 'Număr de zile valabil',
      hint: '(In câte zile expiră codul. Default nu expiră.)',
      units: 'zile zi',
    },
  ] as const;
  /**
   * Undefined until the server has created a code, and cleared again by each submission that
   * passes validation.
   */
  protected readonly generatedCode = signal<string | undefined>(undefined);
  protected readonly error = signal(false);
  protected readonly invalidNumber = {
    required: 'Câmp invalid',
    number: 'Câmp invalid',
    min: 'Câmp invalid',
    max: 'Câmp invalid',
    wholeNumber: 'Câmp invalid',
  };

  /** Accepts the code if the server call fails, because `generate` checks the code again. */
  private readonly codeExists: AsyncValidatorFn = ({ value }) =>
    timer(TYPING_PAUSE).pipe(
      switchMap(() => from(this.connection.call('codeExists', value))),
      map((codeExists) => (codeExists ? { codeExists } : null)),
      catchError(() => of(null)),
    );
  private readonly code = textControl(Validators.required);
  /**
   * Must be declared before the form. Angular validates a control on construction, and the
   * validator of `value` already reads this one then.
   */
  private readonly valueType = new FormControl<ValueType>(ValueType.PERCENTAGE, { nonNullable: true });
  /**
   * The maximum of `value` is looked up at each validation, because it depends on `valueType`: 120
   * is valid as a flat amount but not as a percentage.
   */
  protected readonly discountCodeForm = new FormGroup({
    code: this.code,
    noDaysAvailable: new FormControl<number | null>(null, Validators.min(0)),
    /** With null or an empty text, the code is valid for all question types. */
    targetQuestionType: new FormControl<QuestionType | '' | null>(null),
    valueType: this.valueType,
    value: new FormControl<number | null>(100, [
      Validators.required,
      Validators.min(1),
      (control) => Validators.max(MAX_VALUE[this.valueType.value])(control),
    ]),
    usageLimitGlobal: new FormControl<number | null>(null, [Validators.min(1), wholeNumber(Infinity)]),
  });

  constructor() {
    // Angular runs async validators only if the synchronous ones pass, so an empty code causes no
    // call to the server.
    this.code.addAsyncValidators(this.codeExists);
    const { value } = this.discountCodeForm.controls;
    // Angular doesn't revalidate a control when a sibling changes. Without this, 120 entered as a
    // flat amount would still count as valid after switching to a percentage.
    this.valueType.valueChanges.subscribe(() => value.updateValueAndValidity());
  }

  /**
   * Clears the outcome of the previous run but leaves the values in the form.
   */
  showModal(): void {
    this.generatedCode.set(undefined);
    this.error.set(false);
    this.modal().show();
  }

  protected readonly generate = userAction(
    async () => {
      const form = this.discountCodeForm;
      // While the code is being checked, `form.invalid` is false even if another field is invalid.
      const isInvalid = () => Object.values(form.controls).some(({ invalid }) => invalid);
      // Waits for the running check, because a duplicate code only becomes an error when the check
      // ends. If another field is already invalid, the result can't change the outcome, so there
      // is no wait.
      if (form.pending && !isInvalid())
        await firstValueFrom(form.statusChanges.pipe(filter((status) => status !== 'PENDING')));
      if (isInvalid()) return showErrors(form, this.element);
      this.generatedCode.set(undefined);
      this.error.set(false);
      const chosen = form.getRawValue();
      const { code } = chosen;
      // Unlike in the validator, a failed call isn't swallowed here: it ends the action before a
      // code is created.
      if (await this.connection.call('codeExists', code)) {
        // Errors set by hand last until the control is validated again, for example when the user
        // edits the code.
        this.code.setErrors({ codeExists: true });
        return showErrors(form, this.element);
      }
      // The empty text and null both mean all question types, and both are sent as null.
      const codeId = await this.connection.call('generateMarketingCode', {
        ...chosen,
        targetQuestionType: chosen.targetQuestionType || null,
        discountType: DiscountType.MARKETING,
        ownerId: this.accounts.userId()!,
        usageLimitPerUser: null,
      });
      // Emitted before the code is read back, so listeners hear of the new code even if that read
      // fails.
      this.resetCodesEvent.emit();
      // The code just created is now a duplicate. Marking the field as untouched hides the error message.
      form.controls.code.updateValueAndValidity();
      form.controls.code.markAsUntouched();
      // The code exists by now, so a failed read must not count as a failed creation. The text
      // from the form is shown instead.
      const stored = await retryUntilAnswered(() => this.connection.call('getCodeById', codeId)).catch(
        () => undefined,
      );
      this.generatedCode.set(stored?.code ?? code);
    },
    () => this.error.set(true),
  );
}
