/*
 * Lets a patient lower the price of an open order with a typed code or with available credits. The
 * component holds no state of its own: the code's form control, the credits and the busy states
 * live in the order that it gets as input. Submitting the form goes through `apply()`, while the
 * credits button calls the order's `reduction` directly.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import type { OpenOrder } from './open-order';

/**
 * The uppercase style changes only how the code looks, so the form control keeps the letters as
 * they were typed. While the order is busy, the disabled submit button also stops the Enter key
 * from submitting the form. The credits row is absent when the credits are 0, and shows two
 * decimals otherwise.
 */
@Component({
  selector: 'discount-code',
  template: `
    <form class="ui form" (submit)="$event.preventDefault(); apply()">
      <form-field
        icon="gift"
        labelInside
        [label]="'Ai un cod promoțional?' | i18n"
        [errors]="{
          unknown: 'Codul introdus nu este valid!' | i18n,
          unknownToPractice:
            'Codul introdus nu este valid! Poti folosi doar coduri generate de doctorul tau!' | i18n,
          inactive:
            'Codul introdus nu este activ! Contactează doctorul personal pentru mai multe detalii.' | i18n,
          own: 'Nu poți să-ți folosești propriul cod. Dă-l unui prieten!' | i18n,
          used: 'Ai folosit deja codul de discount.' | i18n,
          referral: 'Nu poti folosi codul de recomandare deoarece ai folosit deja un cod de discount.' | i18n,
        }"
      >
        <input
          type="text"
          autocomplete="off"
          autocapitalize="characters"
          [readonly]="order().reduction.applyCode.isBusy()"
          [formControl]="order().reduction.code"
        />
      </form-field>
      <button
        type="submit"
        class="ui button"
        [busy]="order().reduction.applyCode"
        [disabled]="order().isBusy()"
      >
        {{ 'Aplică' | i18n }}
      </button>
    </form>
    @if (order().reduction.credits()) {
      <p class="credits">
        <span>
          <i class="money bill alternate outline icon" aria-hidden="true"></i>
          {{ 'Credite disponibile:' | i18n }} <b>{{ order().reduction.credits() | number: '1.2-2' }} lei</b>
        </span>
        <button
          type="button"
          class="ui button"
          [disabled]="order().isBusy() || order().reduction.applyCode.isBusy()"
          [attr.aria-label]="'Aplică creditele' | i18n"
          (click)="order().reduction.applyCredits()"
        >
          {{ 'Aplică' | i18n }}
        </button>
      </p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 0.75rem;
    }
    form {
      display: grid;
      grid-template-columns: minmax(0, 1fr) auto;
      gap: 0.5rem;
      align-items: start;
    }
    .field,
    .button {
      margin: 0;
    }
    input::placeholder {
      font-size: var(--text-small);
    }
    input:not(:placeholder-shown) {
      text-transform: uppercase;
    }
    .credits {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 0.5rem;
      margin: 0;
    }
    b {
      white-space: nowrap;
    }
  `,
  imports: [BusyDirective, DecimalPipe, ReactiveFormsModule, TranslatePipe, FormField],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DiscountField {
  /**
   * Angular throws if a required input is read before it is set, so don't read it in the
   * constructor.
   */
  readonly order = input.required<OpenOrder>();

  /**
   * Clears only the `failed` obstacle. Another one, such as `doctorUnavailable`, stays, because a
   * new code doesn't resolve it.
   */
  protected apply(): void {
    const { obstacle, reduction } = this.order();
    // An old payment error would seem to be about the code.
    if (obstacle() === 'failed') obstacle.set(undefined);
    // Nothing here waits for the result: the template follows the progress through
    // `applyCode.isBusy()`.
    void reduction.applyCode();
  }
}
