/*
 * Offers the price rows of the shared settings store to the template, along with the error texts
 * and the percentages that explain how a price is divided.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { HelpButton } from '@app/kit/help-button';
import { FormField } from '@app/kit/form/form-field';
import { NumberFieldDirective } from '@app/kit/form/number-field';
import { splitPrice } from '@model/rules/vat';
import { DOCTOR_SHARE_FROM_FINAL_PRICE, VAT } from '@model/tables/prices';
import { practiceErrors } from './practice-errors';
import { PracticeService, PracticeSettingsStore } from './practice-settings-store';

@Component({
  selector: 'practice-tariffs',
  templateUrl: './practice-tariffs.html',
  styleUrl: './practice-settings.css',
  imports: [DecimalPipe, ReactiveFormsModule, HelpButton, FormField, NumberFieldDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PracticeTariffs {
  protected readonly store = inject(PracticeSettingsStore);
  protected readonly isMobile = inject(BreakpointService).isMobile;
  protected readonly errors = practiceErrors;

  // Percentages.
  protected readonly share = DOCTOR_SHARE_FROM_FINAL_PRICE * 100;
  protected readonly vat = VAT * 100;
  /**
   * The share of VAT within a price that already includes it, which is smaller than the rate
   * itself. With a rate of 0.25, for example, a price of 125 contains 25 of VAT, and 0.25 / 1.25
   * gives 20 percent.
   */
  protected readonly vatPart = (VAT / (1 + VAT)) * 100;

  protected partsOf({ price }: PracticeService): ReturnType<typeof splitPrice> {
    // Read only to register a dependency: `price.value` isn't a signal, so without this call the
    // template wouldn't be refreshed when a price changes.
    this.store.value();
    return splitPrice(price.value);
  }
}
