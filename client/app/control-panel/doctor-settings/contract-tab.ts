/*
 * Edits a doctor's identity card and contract in one form and saves both together. The controls
 * are derived from the values of an empty record, and `followRecord` connects them with the
 * doctor's profile. The copy methods carry values from the profile or from one part of the form to
 * another. On saving, the written values are merged with the latest profile, and an address stored
 * as a single text is put back unless a new one was entered.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, ValidatorFn, Validators } from '@angular/forms';
import { BusyDirective } from '@app/kit/busy';
import { DigitsOnlyDirective } from '@app/kit/form/digits-only';
import { FormField } from '@app/kit/form/form-field';
import { followRecord, markSaved } from '@app/kit/form/form-value';
import { IconButton } from '@app/kit/icon-button';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { userAction } from '@app/services/user-action';
import type { ContractData } from '@model/contract/doctor-settings';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { getContractValues, getIdentityCardValues } from './contract-data';
import { mergeWhenSent } from '@model/rules/three-way-merge';
import { pick } from '@model/rules/pick';
import { ContractAddressFields } from './contract-address';
import { DoctorPart } from './doctor-part';

/**
 * Mirrors the values in form types: a text or null becomes a control, a nested object becomes a
 * group.
 */
type Controls<Values> = {
  [Name in keyof Values]: Values[Name] extends string | null
    ? FormControl<string | null>
    : FormGroup<Controls<Values[Name]>>;
};

/**
 * Expects null in every text field, because any truthy value is taken for a nested group: `{
 * position: null, address: { street: null } }` gives one control and one group with a control.
 */
function formOf<Values extends object>(values: Values): FormGroup<Controls<Values>> {
  const controls = Object.entries(values).map(([name, value]) => [
    name,
    value ? formOf(value) : new FormControl(null),
  ]);
  return new FormGroup(Object.fromEntries(controls) as Controls<Values>);
}

/**
 * Fills only the controls that `target` has and ignores other names, so the source may have more
 * fields than the target.
 */
function copy(values: object, target: FormGroup): void {
  for (const [name, value] of Object.entries(values)) {
    const control = target.controls[name];
    if (control instanceof FormGroup) {
      // `Object` turns null into an empty object, so a missing part leaves the group unchanged.
      copy(Object(value), control);
    } else if (control) {
      control.setValue(value);
      // Angular marks a control as dirty on user input, but not on `setValue`. A copied value
      // should count as an edit like a typed one.
      control.markAsDirty();
    }
  }
}

/**
 * Has the same shape as the form, which both filling the form and merging rely on.
 */
const valuesIn = ({ identityCard, contract }: DoctorProfile) => ({
  identityCard: getIdentityCardValues(identityCard),
  contract: getContractValues(contract),
});

const INVALID = 'Camp invalid';

/**
 * `required` is needed as well, because Angular's `minLength` accepts an empty field.
 */
const exactly = (length: number): ValidatorFn[] => [
  Validators.required,
  Validators.minLength(length),
  Validators.maxLength(length),
];

@Component({
  selector: 'contract-tab',
  templateUrl: './contract-tab.html',
  styles: `
    :host {
      display: block;
    }
    h2 {
      margin-top: 2rem;
    }
    form > h2:first-child {
      margin-top: 0;
    }
    .two > .copied {
      display: grid;
      grid-template: auto / minmax(0, 1fr) auto;
      gap: 0.35rem;
      align-items: end;
    }
    .copied > * {
      margin: 0;
    }
    .save {
      position: sticky;
      bottom: 0;
      z-index: 1;
      padding: 0.75rem 0;
      background: var(--surface);
    }
    .copy {
      margin-bottom: 1rem;
    }
  `,
  imports: [
    BusyDirective,
    ContractAddressFields,
    DigitsOnlyDirective,
    FormField,
    IconButton,
    KvTooltipDirective,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContractTab extends DoctorPart {
  protected readonly form = formOf({
    identityCard: getIdentityCardValues(null),
    contract: getContractValues(null),
  });
  private readonly identityCard = this.form.controls.identityCard;
  private readonly contract = this.form.controls.contract;
  protected readonly errors = { required: INVALID, minlength: INVALID, maxlength: INVALID };

  /** Older records store the address as a single text. */
  protected readonly oldDoctorAddress = computed(() => {
    const address = this.profile().identityCard?.address;
    return typeof address === 'string' ? address : undefined;
  });

  constructor() {
    super();
    const { serie, nr, cnp } = this.identityCard.controls;
    // `formOf` creates controls without validators. New ones take effect at the next validation of
    // the control.
    serie.setValidators(exactly(2));
    nr.setValidators(exactly(6));
    cnp.setValidators(exactly(13));
    followRecord(this.form, () => valuesIn(this.profile()));
  }

  protected copyDoctorSpecialityFromProfile(): void {
    copy({ doctorSpeciality: this.profile().category ?? null }, this.contract);
  }

  /**
   * `pick` keeps only the address, so the names and numbers on the identity card stay as they are.
   */
  protected copyAddressFromLegalRepresentative(): void {
    copy(pick(this.contract.controls.legalRepresentative.getRawValue(), ['address']), this.identityCard);
  }

  protected copyAddressFromIdentityCard(): void {
    copy(pick(this.identityCard.getRawValue(), ['address']), this.contract.controls.legalPerson);
  }

  /**
   * The representative has no controls for the validity dates, so `copy` skips them. The identity
   * card has no `position`, so that field keeps its value.
   */
  protected copyDetailsFromIdentityCard(): void {
    copy(this.identityCard.getRawValue(), this.contract.controls.legalRepresentative);
  }

  readonly submitContractForm = userAction(
    async () => {
      // Taken once, before the call. The merge and `markSaved` then refer to the same values, even
      // if the user goes on typing while the call runs.
      const written = this.form.getRawValue();
      const wanted = mergeWhenSent(written, () => valuesIn(this.latestProfile()));
      await this.connection.callFromRecords('updateDoctorProfileContract', (withEdits) => [
        this.withOldAddress(wanted(withEdits)),
        this.doctor()._id,
      ]);
      markSaved(this.form, written);
      this.toasts.success(`S-a actualizat contractul pentru ${this.writtenName()}`);
    },
    () => this.toasts.error(`EROARE! Nu s-a putut actualiza contractul pentru ${this.writtenName()}`),
  );

  /**
   * The form shows an address stored as a single text as empty fields, so without this step saving
   * would replace it with nulls. If only 'Teilor' is entered as the street, the new address is
   * sent. If all fields are empty, the old text is sent.
   */
  private withOldAddress(data: ContractData): ContractData {
    const { identityCard, contract } = data;
    const hasNewAddress = Object.values(Object(identityCard.address)).some(Boolean);
    const address = hasNewAddress ? identityCard.address : (this.oldDoctorAddress() ?? identityCard.address);
    return { identityCard: { ...identityCard, address }, contract };
  }

  /**
   * Each name falls back to the profile separately, and missing ones are left out: with only 'Pop'
   * known, the result is 'Dr. Pop'.
   */
  private writtenName(): string {
    const { lastName, firstName } = this.identityCard.getRawValue();
    const profile = this.profile();
    const names = [lastName || profile.lastName, firstName || profile.firstName];
    return ['Dr.', ...names].filter(Boolean).join(' ');
  }
}
