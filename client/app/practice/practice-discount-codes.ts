/*
 * Edits the discount codes in the settings of a practice. The rows belong to the form of the
 * shared `PracticeSettingsStore`, so adding or switching a code changes the form, and a save has
 * to follow before it applies. The uses of a code are counted from the store's practice instead of
 * the form. Errors come from two places: the list reports a duplicate code, and the controls of a
 * row report their own.
 */
import { PercentPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { TrimmedInputDirective } from '@app/kit/form/trimmed-input';
import { HelpButton } from '@app/kit/help-button';
import { IconButton } from '@app/kit/icon-button';
import { KvSwitchDirective } from '@app/kit/switch';
import { Toasts } from '@app/kit/toast/toasts';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { MAX_DISCOUNT_CODE_LENGTH, PRACTICE_DISCOUNTS } from '@model/tables/practice';
import { DiscountCodeForm, discountCodeForm, toggleDiscountCode, usagesOf } from './practice-form';
import { PracticeSettingsStore } from './practice-settings-store';

/**
 * Keyed by control and then by the name that the validator gives its error, so a renamed rule
 * needs its key changed here too.
 */
const errorTexts = {
  discount: { required: 'Câmpul discount este obligatoriu' },
  code: {
    required: 'Câmpul cod este obligatoriu',
    minlength: 'Trebuie să conțină minim 3 caractere',
    pattern: 'Trebuie să conțină doar litere sau numere',
  },
};

/** The discount codes of a practice. Used codes can be switched off, but not deleted. */
@Component({
  selector: 'practice-discount-codes',
  templateUrl: './practice-discount-codes.html',
  styleUrls: ['./practice-settings.css', './practice-discount-codes.css'],
  imports: [
    IconButton,
    PercentPipe,
    ReactiveFormsModule,
    HelpButton,
    KvSwitchDirective,
    KvTooltipDirective,
    TrimmedInputDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PracticeDiscountCodes {
  private readonly store = inject(PracticeSettingsStore);
  private readonly toasts = inject(Toasts);
  protected readonly isMobile = inject(BreakpointService).isMobile;

  protected get codes() {
    // Track `value`, so that the template shows the new list after a save.
    this.store.value();
    return this.store.form.controls.discountCodes;
  }
  protected readonly availableDiscountOptions = PRACTICE_DISCOUNTS;
  protected readonly longestCode = MAX_DISCOUNT_CODE_LENGTH;

  /** Returns the current number of uses, which can grow while the doctor edits the form. */
  protected usesOf({ controls }: DiscountCodeForm): number {
    return usagesOf(controls.id.value, this.store.practice()).length;
  }

  protected alreadyExists({ controls }: DiscountCodeForm): boolean {
    // The error of the list carries the id of one row, so the message appears at that row and not
    // at the others.
    return this.codes.getError('codeExists') === controls.id.value;
  }

  protected errorsOf(row: DiscountCodeForm): string[] {
    // A duplicate is reported alone and at once, even if the row hasn't been touched.
    if (this.alreadyExists(row)) return ['Codul există deja'];
    const { controls } = row;
    // A row stays quiet until one of its controls is both touched and invalid. From then on the
    // errors of both are listed: if both are empty, leaving the code field also reports the
    // missing discount.
    if (![controls.discount, controls.code].some((control) => control.touched && control.invalid)) return [];
    return (['discount', 'code'] as const).flatMap((name) => {
      const texts: Record<string, string> = errorTexts[name];
      // Gives one text for each failed rule and leaves out rules without a text.
      return Object.keys(controls[name].errors ?? {}).flatMap((rule) => texts[rule] ?? []);
    });
  }

  protected addDiscountCode(): void {
    this.codes.push(discountCodeForm());
  }

  protected toggleDiscountCodeStatus(row: DiscountCodeForm): void {
    // This is the new state, the opposite of the present one. The raw value is read because
    // `value` omits disabled controls.
    const isActive = !row.getRawValue().active;
    // Mark the row first, because equal codes are refused only in an edited list.
    row.markAsDirty();
    toggleDiscountCode(row, isActive);
    this.toasts.success(
      `S-a ${isActive ? 'activat' : 'dezactivat'} codul de discount. Salvează ca să se aplice.`,
    );
  }
}
