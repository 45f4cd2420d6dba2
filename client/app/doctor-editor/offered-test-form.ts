/*
 * Lets a doctor add a medical test to their offer or edit one that is already offered. The chosen
 * test determines both lists of choices: the form's value becomes a signal, the test is looked up
 * from it, and the interpretations and subtypes are computed from the test. Saving builds an entry
 * from the form, merges it with the stored entry, sends it and then asks the parent to close the
 * form. When a test is edited, the form is filled from it and the test itself can't be changed.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, output } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { followRecord, formValue } from '@app/kit/form/form-value';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import { userAction } from '@app/services/user-action';
import type { DoctorMedicalTest } from '@model/records/doctor-profile';
import type { MedicalTest } from '@model/records/medical-test';
import {
  interpretationsFor,
  interpretationWithFee,
  OfferedTest,
  variantFor,
} from '@model/rules/offered-tests';
import { mergeWhenSent } from '@model/rules/three-way-merge';
import { Choice, ChoicesField } from './choices-field';

/**
 * Creates a new control for each call, because the two lists must not share one.
 * Validators.required also rejects an empty array, so each list needs at least one id. With
 * nonNullable, reset() returns to [] instead of null.
 */
const choices = () =>
  new FormControl<readonly string[]>([], { nonNullable: true, validators: Validators.required });

/** Removes ids that can no longer be chosen. */
const stillOffered = (ids: readonly string[], choices: readonly Choice[]): string[] =>
  ids.filter((id) => choices.some(({ _id }) => _id === id));

@Component({
  selector: 'offered-test-form',
  template: `
    <form opensInPlace class="ui segment form" [formGroup]="form" (ngSubmit)="save()">
      <form-field label="Tipul investigației medicale">
        <select formControlName="testId" (change)="clearChoices()">
          <option [ngValue]="null">Alege o investigație medicală</option>
          @for (test of tests(); track test._id) {
            <option [ngValue]="test._id">{{ test.name?.ro }}</option>
          }
        </select>
      </form-field>
      <choices-field
        label="Tipul interpretării"
        placeholder="Alege tipul interpretării"
        [choices]="interpretations()"
        [control]="form.controls.interpretationTypeIds"
      />
      <choices-field
        label="Specificul investigației"
        placeholder="Alege specificul investigației medicale"
        [choices]="subtypes()"
        [control]="form.controls.medicalTestSubtypeIds"
      />
      <div class="form-actions">
        <button type="button" class="ui button" [disabled]="save.isBusy()" (click)="closed.emit()">
          <i class="remove icon" aria-hidden="true"></i>
          Anulează
        </button>
        <button class="ui primary button" [busy]="save" [disabled]="form.invalid">
          <i class="check icon" aria-hidden="true"></i>
          Salvează
        </button>
      </div>
    </form>
  `,
  imports: [BusyDirective, ChoicesField, FormField, OpensInPlace, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OfferedTestForm {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  /** The medical tests to choose from. While a test is edited, contains only this test. */
  readonly tests = input.required<readonly MedicalTest[]>();
  /**
   * Undefined when a test is added. Its presence decides which call is sent on saving and whether
   * the test can be changed.
   */
  readonly edited = input<OfferedTest>();
  readonly closed = output();

  protected readonly form = new FormGroup({
    testId: new FormControl<string | null>(null, Validators.required),
    interpretationTypeIds: choices(),
    medicalTestSubtypeIds: choices(),
  });
  private readonly value = formValue(this.form);
  /**
   * Undefined until a test is chosen, or if the chosen id isn't among the tests. Both lists of
   * choices are then empty.
   */
  private readonly test = computed(() => this.tests().find(({ _id }) => _id === this.value().testId));
  private readonly doctorId = computed(() => this.accounts.userId()!);

  protected readonly interpretations = computed(() => {
    const test = this.test();
    const types = test ? interpretationsFor(test, this.doctorId()) : [];
    return types.map((type) => ({ _id: type._id, label: interpretationWithFee(type) }));
  });
  protected readonly subtypes = computed(() =>
    (this.test()?.subtypes ?? []).map(({ _id, name }) => ({ _id, label: name?.ro ?? '' })),
  );

  protected readonly save = userAction(async () => {
    // The submit button is disabled while the form is invalid and testId is required, so a test is
    // expected here.
    const test = this.test()!;
    const { interpretationTypeIds, medicalTestSubtypeIds } = this.form.getRawValue();
    // The ids are checked against the current choices, which can have changed since the doctor
    // picked them. For example, ids a and b give only b if a is no longer offered. If there is no
    // variant for this doctor, null is saved.
    const edited: DoctorMedicalTest = {
      medicalTestTypeId: test._id,
      interpretationTypeIds: stillOffered(interpretationTypeIds, this.interpretations()),
      medicalTestSubtypeIds: stillOffered(medicalTestSubtypeIds, this.subtypes()),
      variant: variantFor(test, this.doctorId())?._id ?? null,
    };
    // The stored entry is passed as a function, so the merge can read it later than this line. For
    // an edit, callFromRecords supplies withEdits; for a new test, entry() is called once without
    // it.
    const entry = mergeWhenSent(edited, () => this.stored(test._id));
    const doctorId = this.doctorId();
    await (this.edited()
      ? this.connection.callFromRecords('editMedicalTest', (withEdits) => [doctorId, entry(withEdits)])
      : this.connection.call('addMedicalTest', doctorId, entry()));
    // Reached only if the call succeeds. After a failure the parent isn't asked to close the form.
    this.closed.emit();
  }, 'Analiza medicală nu a putut fi salvată.');

  constructor() {
    followRecord(this.form, () => {
      const edited = this.edited();
      if (!edited) return undefined;
      const ids = edited.interpretations.map(({ _id }) => _id);
      // The interpretations depend on the chosen test, so while testId is still null their list is
      // empty and stillOffered() drops each id.
      return {
        testId: edited.test._id,
        interpretationTypeIds: stillOffered(ids, this.interpretations()),
        medicalTestSubtypeIds: edited.subtypes.map(({ _id }) => _id),
      };
    });
    // This needs an effect because inputs don't have their values yet when the constructor runs.
    // The stored entry is found by the id of its test, so an edit must stay with the same test.
    effect(() => this.edited() && this.form.controls.testId.disable());
  }

  /**
   * The chosen ids belong to the previous test. This is bound to the change event of the select,
   * which fires only when the user picks an option, so filling the form from a record doesn't
   * clear the lists.
   */
  protected clearChoices(): void {
    this.form.controls.interpretationTypeIds.reset();
    this.form.controls.medicalTestSubtypeIds.reset();
  }

  /**
   * Finds the doctor's entry by the id of its test. Returns undefined if there is no user, no
   * profile or no such entry, for example when a test is offered for the first time.
   */
  private stored(testId: string): DoctorMedicalTest | undefined {
    const { medicalTests } = this.accounts.user()?.doctorProfile ?? {};
    return medicalTests?.find(({ medicalTestTypeId }) => medicalTestTypeId === testId);
  }
}
