/*
 * Edits one phone number and saves it through one of two server methods, depending on whether the
 * user has a doctor profile. The stored number flows from the account through `stored` into the
 * form, and the typed one through `typed` into `save`. The button compares the two, so a valid
 * number can be saved if it differs from the stored one or if a save has already succeeded. The
 * parent supplies the texts and the callback that runs after a successful save.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { phoneNumber, textControl } from '@app/kit/form/form-rules';
import { followRecord, markSaved, formValue } from '@app/kit/form/form-value';
import { userAction } from '@app/services/user-action';
import { normalizePhone } from '@model/rules/normalize-phone';
import { phoneOf } from '@model/rules/phone-of';

/** The field for the phone number at which the signed-in user receives SMS. */
@Component({
  selector: 'phone-number',
  template: `
    <form class="ui form" [formGroup]="form">
      <form-field
        errorsAtOnce
        icon="phone"
        [label]="label()"
        [labelInside]="labelInside()"
        [placeholder]="'Numărul de telefon personal' | i18n"
        [hint]="hint()"
        [errors]="{ phone: 'Formatul numărului de telefon nu este valid' | i18n }"
      >
        <input type="tel" formControlName="phone" autocomplete="tel" />
      </form-field>
      <button
        type="button"
        class="ui primary button"
        [class.below-label]="!labelInside()"
        [busy]="save"
        [disabled]="!loadedUser() || (typed() === stored() && !wasSaved()) || form.invalid"
        (click)="save()"
      >
        {{ action() }}
      </button>
    </form>
  `,
  styles: `
    form {
      display: grid;
      gap: 0.75rem 0.5rem;
      align-items: start;
    }
    form > * {
      margin: 0;
    }
    @media (min-width: 768px) {
      form {
        grid-template-columns: 1fr auto;
      }
      form > .below-label {
        margin-top: 1.8rem;
      }
    }
  `,
  imports: [BusyDirective, ReactiveFormsModule, TranslatePipe, FormField],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PhoneNumber {
  private readonly connection = inject(PlatformConnection);
  private readonly user = inject(Accounts).user;
  /**
   * The button is disabled while this is empty. `save` relies on that, because it reads `user()!`
   * without a check.
   */
  protected readonly loadedUser = inject(Accounts).loadedUser;

  readonly label = input.required<string>();
  /**
   * Without a label inside the field, the button gets the class `below-label`. From a width of
   * 768px, this moves it down by 1.8rem, past the label and next to the input.
   */
  readonly labelInside = input(false, { transform: booleanAttribute });
  readonly hint = input('');
  readonly action = input.required<string>();
  /** True if a patient enters the number to be notified of an answer to a question. */
  readonly isForQuestion = input(false, { transform: booleanAttribute });
  /** Not an output: an emitted event could be lost if saving removes this field from the page. */
  readonly onSaved = input.required<() => void>();

  protected readonly form = new FormGroup({ phone: textControl(phoneNumber) });
  readonly typed = formValue(this.form.controls.phone);
  /**
   * Compared with the typed number as it is, while the form is filled with the normalized one. If
   * normalizing changes the number, the two differ before the user types anything.
   */
  protected readonly stored = computed(() => phoneOf(this.user()));
  /**
   * Keeps the button enabled when the typed number equals the stored one again, so that the user
   * can repeat the save and with it `onSaved`. Nothing sets it back to false.
   */
  protected readonly wasSaved = signal(false);

  constructor() {
    // Passed as a function, so that the number can be read again when the account changes.
    followRecord(this.form, () => ({ phone: normalizePhone(this.stored()) }));
  }

  protected readonly save = userAction(async () => {
    const phone = this.typed();
    const { _id, doctorProfile } = this.user()!;
    // A user with both profiles is treated as a doctor. For patients, the spread adds a last
    // argument `true` if the number belongs to a question, and otherwise adds no argument at all,
    // not `false`.
    await (doctorProfile
      ? this.connection.callWithLatestRecords('updateDoctorPhoneNumber', phone, _id)
      : this.connection.callWithLatestRecords(
          'updatePatientPhoneNumber',
          phone,
          _id,
          ...(this.isForQuestion() ? [true as const] : []),
        ));
    // Reached only if the server accepted the number, because a failed call throws above. Uses the
    // number that was sent, not one typed during the request.
    markSaved(this.form, { phone });
    this.wasSaved.set(true);
    // The first pair of parentheses reads the input, the second calls the function.
    this.onSaved()();
  }, 'Numărul de telefon nu a putut fi salvat.');
}
