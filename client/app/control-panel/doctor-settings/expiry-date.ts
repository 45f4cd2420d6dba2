/*
 * Edits an expiry date as separate day, month and year fields and saves it without a button. The
 * stored date fills the form, and leaving the group or pressing Enter passes the written parts to
 * dateChange, which checks them and calls the `save` input. Two signals remember why a date wasn't
 * stored: isRefused for a date that fails the check, and notSaved for one whose save failed.
 */
import { ChangeDetectionStrategy, Component, computed, input, signal } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { currentTime } from '@app/data/clock';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { followRecord, markSaved, formValue } from '@app/kit/form/form-value';
import { userAction } from '@app/services/user-action';
import { expiryDateOf } from '@model/rules/documents';
import { homeDay } from '@model/rules/time-zones';

/** Returns undefined if the date is incomplete, doesn't exist or comes too soon. */
const dateOf = ({ day, month, year }: Record<'day' | 'month' | 'year', string>): Date | undefined =>
  expiryDateOf(Number(day), Number(month), Number(year), currentTime());

@Component({
  selector: 'expiry-date',
  template: `
    <div
      #group
      class="ui form"
      role="group"
      aria-label="Data expirare"
      [class.saved-on-leaving]="date() && parts() !== notSaved()"
      [formGroup]="form"
      (input)="form.markAllAsDirty()"
      (keydown.enter)="dateChange(parts())"
      (focusout)="saveOnLeaving($event, group)"
    >
      <b>Data expirare</b>
      <div class="parts">
        <form-field labelInside label="Ziua" placeholder="zz">
          <input formControlName="day" inputmode="numeric" autocomplete="off" maxlength="2" />
        </form-field>
        <form-field labelInside label="Luna" placeholder="ll">
          <input formControlName="month" inputmode="numeric" autocomplete="off" maxlength="2" />
        </form-field>
        <form-field labelInside label="Anul" placeholder="aaaa">
          <input formControlName="year" inputmode="numeric" autocomplete="off" maxlength="4" />
        </form-field>
      </div>
      <div role="status">
        @if (isRefused()) {
          <span class="field-error">
            Diferenta dintre data selectata si data curenta trebuie sa fie mai mare de 7 zile.
          </span>
        }
      </div>
    </div>
  `,
  styles: `
    .parts {
      display: grid;
      grid-template-columns: 1fr 1fr 1.5fr;
      gap: 0.35rem;
      margin: 0.25rem 0;
    }
    .parts > * {
      margin: 0;
    }
  `,
  imports: [FormField, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ExpiryDate {
  readonly stored = input.required<Date | undefined>();
  readonly save = input.required<(date: Date) => Promise<unknown>>();

  protected readonly form = new FormGroup({
    day: textControl(),
    month: textControl(),
    year: textControl(),
  });
  protected readonly parts = formValue(this.form);
  /**
   * Text in all three fields is enough here, and whether they form a real date is left to
   * dateOf().
   */
  private readonly isComplete = computed(() => Object.values(this.parts()).every(Boolean));
  protected readonly date = computed(() => dateOf(this.parts()));
  protected readonly isRefused = signal(false);
  /** The date whose save has failed. Only the Enter key sends it again. */
  protected readonly notSaved = signal<ReturnType<typeof this.parts> | undefined>(undefined);
  /**
   * True for a complete date until dateChange refuses it, so it doesn't mean that the date has
   * been saved.
   */
  readonly isValid = computed(() => this.isComplete() && !this.isRefused());

  constructor() {
    followRecord(this.form, () => {
      const date = this.stored();
      // Number() drops leading zeros: 05.03.2030 becomes 5, 3 and 2030, then '5', '3' and '2030'.
      // Without a stored date all three fields are empty.
      const [day = '', month = '', year = ''] = date ? homeDay(date).split('.').map(Number).map(String) : [];
      return { day, month, year };
    });
  }

  /** Saves when the focus leaves the group, but not when the user switches to another window. */
  protected saveOnLeaving({ relatedTarget }: FocusEvent, group: Element): void {
    // relatedTarget is null when the window loses focus, but the active element is then still a
    // field of this group, so nothing is saved. After a click on an empty part of the page it lies
    // outside the group, and the date is saved.
    const next = (relatedTarget as Element | null) ?? document.activeElement;
    // Compares objects, not texts. The parts remain the same object until the form changes, so a
    // failed date isn't sent again by leaving, but an edited one is.
    if (!group.contains(next) && this.parts() !== this.notSaved()) void this.dateChange(this.parts());
  }

  protected readonly dateChange = userAction(async (written: ReturnType<typeof this.parts>) => {
    // Untouched or incomplete fields end the action quietly, so passing through the group shows no
    // error.
    if (this.form.pristine || !Object.values(written).every(Boolean)) return;
    const date = dateOf(written);
    // Also clears an earlier refusal. Day 31 with month 2 gives no date, so it sets true, and
    // correcting the day to 28 can set it back to false.
    this.isRefused.set(!date);
    if (!date) return;
    // Remembers the failed parts, then throws again so that userAction still reports the failure
    // and markSaved() isn't reached.
    await this.save()(date).catch((error) => {
      this.notSaved.set(written);
      throw error;
    });
    // Gets the parts that were sent, as the fields may have changed during the save.
    markSaved(this.form, written);
  }, 'Data expirării nu a putut fi salvată.');
}
