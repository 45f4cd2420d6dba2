/*
 * Holds the state shared by the components of the medical test catalogue: the tests, the edit
 * mode, the single open form and the doctor move that waits for confirmation. Components open a
 * form by setting `openForm`, and the save methods close it once the server has answered. A save
 * without an index or id adds an entry, while one with it edits the stored entry. Edits build
 * their arguments inside a callback that reads the collections, so they can take in records that
 * changed while the form was open.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { liveQuery } from '@app/data/collection';
import { MedicalTests, Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import type { DoctorMedicalTest } from '@model/records/doctor-profile';
import type {
  BilingualText,
  InterpretationType,
  MedicalTest,
  MedicalTestVariant,
} from '@model/records/medical-test';
import type { User } from '@model/records/user';
import { mergeWhenSent } from '@model/rules/three-way-merge';
import { roundNumber } from '@model/rules/vat';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';
import { onlineDoctors } from '../shared/online-doctors';

/** The open form. `at` is the index of the edited entry. */
export type OpenForm =
  | { kind: 'test'; testId: string }
  | { kind: 'subtype'; testId: string; at?: number }
  /** Without `variantAt`, the interpretation belongs to the test itself. */
  | { kind: 'interpretation'; testId: string; variantAt?: number; at?: number }
  | { kind: 'variant'; testId: string; at?: number };

/**
 * A change of a doctor's variant that must be explained to the administrator first. Whoever sets
 * it supplies `confirm`, which the modal runs when the administrator agrees.
 */
interface DoctorMove {
  confirm: () => void;
  doctor: User;
  /**
   * The first scenario moves the doctor from the test's own interpretations to `variant`, and the
   * last one moves him back. In 'ALREADY_IN_VARIANT' nothing moves, and the modal offers no way to
   * confirm.
   */
  scenario: 'ALREADY_IN_DEFAULT' | 'ALREADY_IN_VARIANT' | 'REMOVED_FROM_VARIANT';
  test: MedicalTest;
  variant: MedicalTestVariant;
}

/**
 * Compares with `undefined` because 0 is a valid index: a check for truthiness would lose the
 * first entry.
 */
export const itemAt = <T>(items: readonly T[] | undefined, at: number | undefined): T | undefined =>
  at === undefined ? undefined : items?.[at];

@Injectable()
export class CatalogueStore {
  private readonly connection = inject(PlatformConnection);
  private readonly subscription = subscribeTo('medical-tests');
  private readonly tests = liveQuery(MedicalTests);

  /** Undefined while loading. */
  readonly medicalTests = computed(() => (this.subscription.ready() ? this.tests() : undefined));
  readonly doctors = onlineDoctors('assignDoctors');

  readonly isEditModeEnabled = signal(false);
  readonly openForm = signal<OpenForm | undefined>(undefined);
  /**
   * False while a form is open, so that a second one doesn't replace it and discard what was
   * typed.
   */
  readonly canOpen = computed(() => this.isEditModeEnabled() && !this.openForm());
  readonly moveToConfirm = signal<DoctorMove | undefined>(undefined);
  /** The latest change of each doctor's variants, by the doctor's id. */
  readonly latestChanges = new Map<string, Promise<unknown>>();

  toggleEditMode(): void {
    // A form left open would outlive the edit mode and keep `canOpen` false when the mode is
    // turned on again.
    this.openForm.set(undefined);
    this.isEditModeEnabled.update((isEnabled) => !isEnabled);
  }

  /** Returns a list for `@for`: the open form if it matches, otherwise nothing. */
  formsOf<Kind extends OpenForm['kind']>(kind: Kind, testId: string): Extract<OpenForm, { kind: Kind }>[] {
    const form = this.openForm();
    // The list holds the very object from the signal, not a copy. A template that tracks by this
    // object keeps its form while the object stays, and builds a new one when another is set.
    return form?.kind === kind && form.testId === testId ? [form as Extract<OpenForm, { kind: Kind }>] : [];
  }

  saveTest(name: BilingualText, testId?: string): Promise<void> {
    if (!testId) return this.save(this.connection.call('addMedicalTestType', name));
    // The stored name is passed as a function, so it can be read again later. The callback below
    // gets `withEdits`, which tells whether the arguments should contain the user's edits.
    const edited = mergeWhenSent(name, () => MedicalTests.get(testId)?.name);
    return this.save(
      this.connection.callFromRecords('editMedicalTestType', (withEdits) => [testId, edited(withEdits)]),
    );
  }

  saveSubtype(testId: string, name: BilingualText, at?: number): Promise<void> {
    // Index 0 is the first subtype, so only `undefined` may mean a new one.
    if (at === undefined) return this.save(this.connection.call('addMedicalTestSubtype', testId, name));
    const edited = mergeWhenSent(name, () => MedicalTests.get(testId)?.subtypes?.[at]?.name);
    return this.save(
      this.connection.callFromRecords('editMedicalTestSubtype', (withEdits) => [
        testId,
        at,
        edited(withEdits),
      ]),
    );
  }

  saveVariant(testId: string, name: string, at?: number): Promise<void> {
    if (at === undefined) return this.save(this.connection.call('addMedicalTestVariant', testId, name));
    // A variant's name is plain text, unlike the bilingual names of tests and subtypes, but it is
    // merged in the same way.
    const edited = mergeWhenSent(name, () => MedicalTests.get(testId)?.variants?.[at]?.name);
    return this.save(
      this.connection.callFromRecords('editMedicalTestVariant', (withEdits) => [
        testId,
        at,
        edited(withEdits),
      ]),
    );
  }

  saveInterpretation(
    { testId, variantAt, at }: Extract<OpenForm, { kind: 'interpretation' }>,
    kind: string,
    lei: number,
    fee: number,
  ): Promise<void> {
    // `kind` is the Romanian name chosen in the form. Adding sends the complete bilingual name
    // from the table, and editing sends no name at all, so the type of a stored interpretation
    // stays the same.
    const { name } = SupportedInterpretationTypes.find((type) => type.name.ro === kind) ?? {};
    // The form asks only for lei. The other price is a fifth of it, so 150 lei gives 30.
    const price = { ro: lei, en: roundNumber(lei / 5) };
    const { connection } = this;
    if (at === undefined) {
      return this.save(
        variantAt === undefined
          ? connection.call('addMedicalTestInterpretationType', testId, name!, price, fee)
          : connection.call(
              'addMedicalTestInterpretationTypeOnVariant',
              testId,
              variantAt,
              name!,
              price,
              fee,
            ),
      );
    }
    // Price and fee are merged together against the stored interpretation, which is looked up on
    // the test itself or on its variant, depending on `variantAt`.
    const merged = mergeWhenSent<Pick<InterpretationType, 'price' | 'fee'>>({ price, fee }, () => {
      const test = MedicalTests.get(testId);
      return (variantAt === undefined ? test : test?.variants?.[variantAt])?.interpretation?.[at];
    });
    // The part that both edit calls share. The call for a variant differs by the variant's index,
    // placed between the test's id and these three values.
    const edited = (withEdits: boolean) => [at, merged(withEdits).price!, merged(withEdits).fee!] as const;
    return this.save(
      variantAt === undefined
        ? connection.callFromRecords('editMedicalTestInterpretationType', (withEdits) => [
            testId,
            ...edited(withEdits),
          ])
        : connection.callFromRecords('editMedicalTestInterpretationTypeOnVariant', (withEdits) => [
            testId,
            variantAt,
            ...edited(withEdits),
          ]),
    );
  }

  /** Applies `change` to the stored list of doctors, which another administrator may have changed. */
  changeDoctors(
    testId: string,
    variantAt: number,
    change: (doctorIds: readonly string[]) => readonly string[],
  ): Promise<void> {
    // Without edits, the stored list is sent as it is; with them, `change` is applied to it.
    // `change` must therefore work on whatever list it receives and not on one remembered from the
    // screen. A missing list counts as empty.
    return this.connection.callFromRecords('setDoctorsOnMedicalTestVariant', (withEdits) => {
      const { doctorsList = [] } = MedicalTests.get(testId)?.variants?.[variantAt] ?? {};
      return [testId, variantAt, withEdits ? change(doctorsList) : doctorsList];
    });
  }

  /**
   * Without an entry, the test is removed from the doctor's profile. Otherwise the entry is merged
   * with the stored one that has the same test id. It doesn't go through `save`, so an open form
   * stays open.
   */
  replaceEntry(doctorId: string, testId: string, entry: DoctorMedicalTest | undefined): Promise<void> {
    if (!entry) return this.connection.call('removeMedicalTest', doctorId, testId);
    const entries = () => Users.get(doctorId)?.doctorProfile?.medicalTests;
    const edited = mergeWhenSent(entry, () => entries()?.find((test) => test.medicalTestTypeId === testId));
    return this.connection.callFromRecords('editMedicalTest', (withEdits) => [doctorId, edited(withEdits)]);
  }

  /** Closes the form after saving, unless another form was opened during the server call. */
  private async save(saving: Promise<void>): Promise<void> {
    // Remembered before the wait and compared by identity afterwards. If form A is being saved and
    // the user opens B, B stays open. If the call fails, the error leaves this method at the
    // `await`, so the form stays open with its input.
    const form = this.openForm();
    await saving;
    if (this.openForm() === form) this.openForm.set(undefined);
  }
}
