import { computed, inject, Injectable, signal, untracked } from '@angular/core';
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
import { toCents } from '@model/rules/prices';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';
import { onlineDoctors } from '../shared/online-doctors';

/** What is being edited, by its place in its list, which nothing ever leaves; or what is added, where `at` is missing. */
export type OpenForm =
  | { kind: 'test'; testId: string }
  | { kind: 'subtype'; testId: string; at?: number }
  /** Of the test's own interpretations, or of a variant's. */
  | { kind: 'interpretation'; testId: string; variantAt?: number; at?: number }
  | { kind: 'variant'; testId: string; at?: number };

/** A doctor who is to join or leave a variant, against what the doctor has chosen. */
interface DoctorMove {
  confirm: () => void;
  doctor: User;
  /** Why the doctor's own choice stands in the way. */
  scenario: 'ALREADY_IN_DEFAULT' | 'ALREADY_IN_VARIANT' | 'REMOVED_FROM_VARIANT';
  test: MedicalTest;
  /** The one that the doctor is to join, or is in. */
  variant: MedicalTestVariant;
}

/** What a list has at the place, if one is named. */
export const itemAt = <T>(items: readonly T[] | undefined, at: number | undefined): T | undefined =>
  at === undefined ? undefined : items?.[at];

/** The catalogue of medical tests as its editor shows it, and every change of it. At most one form is open. */
@Injectable()
export class CatalogueStore {
  private readonly connection = inject(PlatformConnection);
  private readonly subscription = subscribeTo('medical-tests');
  private readonly tests = liveQuery(MedicalTests);

  /** Undefined until they are here. */
  readonly medicalTests = computed(() => (this.subscription.ready() ? this.tests() : undefined));
  readonly doctors = onlineDoctors('assignDoctors');

  readonly isEditModeEnabled = signal(false);
  readonly openForm = signal<OpenForm | undefined>(undefined);
  readonly canOpen = computed(() => this.isEditModeEnabled() && !this.openForm());
  /** Each one that is set opens the page's dialog. */
  readonly moveToConfirm = signal<DoctorMove | undefined>(undefined);

  toggleEditMode(): void {
    this.openForm.set(undefined);
    this.isEditModeEnabled.update((isEnabled) => !isEnabled);
  }

  /** The open form, if it is of this kind and belongs to the test: none or one, for a loop that makes each anew. */
  formsOf<Kind extends OpenForm['kind']>(kind: Kind, testId: string): Extract<OpenForm, { kind: Kind }>[] {
    const form = this.openForm();
    return form?.kind === kind && form.testId === testId ? [form as Extract<OpenForm, { kind: Kind }>] : [];
  }

  saveTest(name: BilingualText, testId?: string): Promise<void> {
    if (!testId) return this.save(this.connection.call('addMedicalTestType', name));
    const edited = mergeWhenSent(name, () => MedicalTests.get(testId)?.name);
    return this.save(this.connection.callFromRecords('editMedicalTestType', (own) => [testId, edited(own)]));
  }

  saveSubtype(testId: string, name: BilingualText, at?: number): Promise<void> {
    if (at === undefined) return this.save(this.connection.call('addMedicalTestSubtype', testId, name));
    const edited = mergeWhenSent(name, () => MedicalTests.get(testId)?.subtypes?.[at]?.name);
    return this.save(
      this.connection.callFromRecords('editMedicalTestSubtype', (own) => [testId, at, edited(own)]),
    );
  }

  saveVariant(testId: string, name: string, at?: number): Promise<void> {
    if (at === undefined) return this.save(this.connection.call('addMedicalTestVariant', testId, name));
    const edited = mergeWhenSent(name, () => MedicalTests.get(testId)?.variants?.[at]?.name);
    return this.save(
      this.connection.callFromRecords('editMedicalTestVariant', (own) => [testId, at, edited(own)]),
    );
  }

  saveInterpretation(
    { testId, variantAt, at }: Extract<OpenForm, { kind: 'interpretation' }>,
    kind: string,
    lei: number,
    fee: number,
  ): Promise<void> {
    const { name } = SupportedInterpretationTypes.find((type) => type.name.ro === kind) ?? {};
    const price = { ro: lei, en: toCents(lei / 5) };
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
    const merged = mergeWhenSent<Pick<InterpretationType, 'price' | 'fee'>>({ price, fee }, () => {
      const test = MedicalTests.get(testId);
      return (variantAt === undefined ? test : test?.variants?.[variantAt])?.interpretation?.[at];
    });
    const edited = (own: boolean) => [at, merged(own).price!, merged(own).fee!] as const;
    return this.save(
      variantAt === undefined
        ? connection.callFromRecords('editMedicalTestInterpretationType', (own) => [testId, ...edited(own)])
        : connection.callFromRecords('editMedicalTestInterpretationTypeOnVariant', (own) => [
            testId,
            variantAt,
            ...edited(own),
          ]),
    );
  }

  /** Changes the variant's list as it is when the call leaves: colleagues change it too. */
  changeDoctors(
    testId: string,
    variantAt: number,
    change: (doctorIds: readonly string[]) => readonly string[],
  ): Promise<void> {
    return this.connection.callFromRecords('setDoctorsOnMedicalTestVariant', (own) => {
      const { doctorsList = [] } = MedicalTests.get(testId)?.variants?.[variantAt] ?? {};
      return [testId, variantAt, own ? change(doctorsList) : doctorsList];
    });
  }

  /** Puts another entry in the place of the doctor's own for a test, or takes it away. */
  replaceEntry(doctorId: string, testId: string, entry: DoctorMedicalTest | undefined): Promise<void> {
    if (!entry) return this.connection.call('removeMedicalTest', doctorId, testId);
    const entries = () => Users.get(doctorId)?.doctorProfile?.medicalTests;
    const edited = mergeWhenSent(entry, () => entries()?.find((test) => test.medicalTestTypeId === testId));
    return this.connection.callFromRecords('editMedicalTest', (own) => [doctorId, edited(own)]);
  }

  /** Closes the form once its content is stored, unless another one has been opened in the meantime. */
  private async save(saving: Promise<void>): Promise<void> {
    const form = untracked(this.openForm);
    await saving;
    if (untracked(this.openForm) === form) this.openForm.set(undefined);
  }
}
