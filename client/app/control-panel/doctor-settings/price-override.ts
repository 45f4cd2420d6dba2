/*
 * Lets administrators replace the standard prices and fees with a doctor's own. A switch shows
 * whether own prices exist: turning it off deletes them at once, while turning it on only prepares
 * the form until saveOverwritePrices sends it. Both ways use the same server method, with null
 * meaning no own prices. The form follows the stored prices, and `overwrite` returns to the stored
 * state after each deletion attempt.
 */
import { ChangeDetectionStrategy, Component, computed, linkedSignal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { money } from '@app/kit/form/form-rules';
import { followRecord, markSaved } from '@app/kit/form/form-value';
import { NumberFieldDirective } from '@app/kit/form/number-field';
import { IconButton } from '@app/kit/icon-button';
import { KvSwitchDirective } from '@app/kit/switch';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { userAction } from '@app/services/user-action';
import type { DoctorProfile, PriceSettings } from '@model/records/doctor-profile';
import { mergeWhenSent } from '@model/rules/three-way-merge';
import { getPriceSettingsForDoctor } from '@model/rules/prices';
import { DoctorPart } from './doctor-part';

/**
 * A field starts as null but needs a number of at least 1 to be valid, so a price of 0 is refused.
 */
const price = () => new FormControl<number | null>(null, [Validators.required, Validators.min(1), money]);

/**
 * Without own settings this stops before getPriceSettingsForDoctor(). A null from that function
 * becomes undefined, so callers have a single value for no own prices.
 */
const ownPricesOf = (profile: DoctorProfile) =>
  profile.priceSettings && (getPriceSettingsForDoctor(profile) ?? undefined);

/**
 * `price` and `fee` hold the names of controls in the form below, so the two must be renamed
 * together.
 */
const services = [
  { name: 'Prima întrebare', price: 'basePrice', fee: 'baseFee', hint: 'prima intrebare' },
  {
    name: 'Întrebare suplimentară',
    price: 'followupPrice',
    fee: 'followupFee',
    hint: 'intrebare suplimentara',
  },
  {
    name: 'Consultație Video',
    price: 'videoMeetingBasePrice',
    fee: 'videoMeetingFee',
    hint: 'consultatie video',
  },
  {
    name: 'Consultație Video Suplimentară',
    price: 'videoMeetingFollowupPrice',
    fee: 'videoMeetingFollowupFee',
    hint: 'consultatie video suplimentara',
  },
] as const;

@Component({
  selector: 'price-override',
  templateUrl: './price-override.html',
  styles: `
    .switch {
      display: flex;
      justify-content: space-between;
      align-items: center;
      gap: 0.75rem;
    }
    th:first-child {
      width: 40%;
    }
    input {
      text-overflow: ellipsis;
    }
    form-field {
      margin: 0;
    }
    @media (max-width: 767px) {
      th,
      td {
        padding: 0.5rem 0.35rem;
      }
      th {
        font-size: var(--text-small);
      }
    }
  `,
  imports: [
    BusyDirective,
    FormField,
    IconButton,
    KvSwitchDirective,
    KvTooltipDirective,
    NumberFieldDirective,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PriceOverride extends DoctorPart {
  protected readonly services = services;
  protected readonly form = new FormGroup({
    basePrice: price(),
    baseFee: price(),
    followupPrice: price(),
    followupFee: price(),
    videoMeetingBasePrice: price(),
    videoMeetingFee: price(),
    videoMeetingFollowupPrice: price(),
    videoMeetingFollowupFee: price(),
  });

  private readonly isStored = computed(() => !!this.profile().priceSettings);
  /**
   * Can be set ahead of the server by the switch, and takes the stored state again whenever that
   * changes.
   */
  protected readonly overwrite = linkedSignal(() => this.isStored());

  constructor() {
    super();
    followRecord(this.form, () => ownPricesOf(this.profile()));
  }

  protected toggleOverwritePrices(): void {
    // Ignores clicks during a deletion, whose last step sets the switch and would undo the new
    // choice.
    if (this.dropPrices.isBusy()) return;
    const isOn = !this.overwrite();
    this.overwrite.set(isOn);
    if (!isOn) return void this.dropPrices();
    // The form may still contain the deleted prices. Mark them as unsaved, so that closing the dialog asks first.
    const fields = Object.values(this.form.controls);
    // Empty fields stay clean, so switching on without any prices leaves nothing to ask about.
    fields.filter(({ value }) => value !== null).forEach((field) => field.markAsDirty());
  }

  private readonly dropPrices = userAction(
    async () => {
      try {
        const { _id } = this.doctor();
        // With edits, `!withEdits` is false and the argument becomes null, which deletes the
        // prices. Without edits, the stored prices are sent as they are, or null if there are
        // none.
        await this.connection.callFromRecords('updateDoctorPriceSettings', (withEdits) => [
          (!withEdits && ownPricesOf(this.latestProfile())) || null,
          _id,
        ]);
      } finally {
        // Runs after a failure too: the switch was already turned off, and this turns it back on
        // if the prices are still stored.
        this.overwrite.set(this.isStored());
      }
      this.toasts.success(this.withName('S-au dezactivat prețuri suprascrise pentru'));
    },
    () => this.toasts.error(this.withName('EROARE! Nu s-au putut dezactiva prețuri suprascrise pentru')),
  );

  protected readonly saveOverwritePrices = userAction(
    async () => {
      const prices = this.form.getRawValue() as PriceSettings;
      // Prepared before the call from the form's prices and a function that reads the stored ones,
      // so the latest record can be used when the arguments are built.
      const wanted = mergeWhenSent(prices, () => ownPricesOf(this.latestProfile()));
      const { _id } = this.doctor();
      await this.connection.callFromRecords('updateDoctorPriceSettings', (withEdits) => [
        wanted(withEdits),
        _id,
      ]);
      // Gets the prices read before the call, not the form's present content, which may have been
      // edited in the meantime.
      markSaved(this.form, prices);
      this.toasts.success(this.withName('Prețurile au fost suprascrise pentru'));
    },
    () => this.toasts.error(this.withName('EROARE! Prețurile NU au fost suprascrise pentru')),
  );
}
