import { computed, inject, Injectable, signal, untracked } from '@angular/core';
import { liveQuery } from '@app/data/collection';
import { MedicalTests, Users } from '@app/data/collections';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { isEqual } from '@model/ddp/ejson';
import type { DoctorMedicalTest } from '@model/records/doctor-profile';
import type {
  BilingualText,
  InterpretationType,
  MedicalTest,
  MedicalTestVariant,
} from '@model/records/medical-test';
import type { User } from '@model/records/user';
import { ownChangesTo } from '@model/rules/own-changes';
import { pick } from '@model/rules/pick';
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

/** Tells later whether the item at the place, or without one a new item, has become what was wanted. */
function hasBecome<T extends object>(
  items: () => readonly T[] | undefined,
  at: number | undefined,
  wanted: () => Partial<T>,
): () => boolean {
  const known = items()?.length ?? 0;
  const isMeant = (place: number) => (at === undefined ? place >= known : place === at);
  return () => !!items()?.some((item, place) => isMeant(place) && isEqual({ ...item, ...wanted() }, item));
}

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
    const own = ownChangesTo(name, () => MedicalTests.get(testId)?.name);
    return this.save(
      () =>
        testId
          ? this.connection.callFromRecords('editMedicalTestType', () => [testId, own()])
          : this.connection.call('addMedicalTestType', name),
      hasBecome(
        () => this.tests(),
        testId ? this.tests().findIndex(({ _id }) => _id === testId) : undefined,
        () => ({ name: own() }),
      ),
    );
  }

  saveSubtype(testId: string, name: BilingualText, at?: number): Promise<void> {
    const subtypes = () => MedicalTests.get(testId)?.subtypes;
    const own = ownChangesTo(name, () => itemAt(subtypes(), at)?.name);
    return this.save(
      () =>
        at === undefined
          ? this.connection.call('addMedicalTestSubtype', testId, name)
          : this.connection.callFromRecords('editMedicalTestSubtype', () => [testId, at, own()]),
      hasBecome(subtypes, at, () => ({ name: own() })),
    );
  }

  saveVariant(testId: string, name: string, at?: number): Promise<void> {
    return this.save(
      () =>
        at === undefined
          ? this.connection.call('addMedicalTestVariant', testId, name)
          : this.connection.call('editMedicalTestVariant', testId, at, name),
      hasBecome(
        () => MedicalTests.get(testId)?.variants,
        at,
        () => ({ name }),
      ),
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
    const types = (): InterpretationType[] | undefined => {
      const test = MedicalTests.get(testId);
      return (variantAt === undefined ? test : test?.variants?.[variantAt])?.interpretation;
    };
    const own = ownChangesTo<Pick<InterpretationType, 'price' | 'fee'>>({ price, fee }, () =>
      itemAt(types(), at),
    );
    const edited = () => [own().price!, own().fee!] as const;
    const { connection } = this;
    const change = () => {
      if (at === undefined) {
        return variantAt === undefined
          ? connection.call('addMedicalTestInterpretationType', testId, name!, price, fee)
          : connection.call(
              'addMedicalTestInterpretationTypeOnVariant',
              testId,
              variantAt,
              name!,
              price,
              fee,
            );
      }
      return variantAt === undefined
        ? connection.callFromRecords('editMedicalTestInterpretationType', () => [testId, at, ...edited()])
        : connection.callFromRecords('editMedicalTestInterpretationTypeOnVariant', () => [
            testId,
            variantAt,
            at,
            ...edited(),
          ]);
    };
    return this.save(
      change,
      hasBecome(types, at, () => pick(own(), ['price', 'fee'])),
    );
  }

  /** Changes the variant's list as it is when the call leaves: colleagues change it too. */
  changeDoctors(
    testId: string,
    variantAt: number,
    change: (doctorIds: readonly string[]) => readonly string[],
  ): Promise<void> {
    return this.connection.callFromRecords('setDoctorsOnMedicalTestVariant', () => {
      const { doctorsList = [] } = MedicalTests.get(testId)?.variants?.[variantAt] ?? {};
      return [testId, variantAt, change(doctorsList)];
    });
  }

  /** Puts another entry in the place of the doctor's own for a test, or takes it away. */
  async replaceEntry(doctorId: string, testId: string, entry: DoctorMedicalTest | undefined): Promise<void> {
    const stored = () =>
      Users.get(doctorId)?.doctorProfile?.medicalTests?.find((own) => own.medicalTestTypeId === testId);
    await createOnce(
      () =>
        entry
          ? this.connection.call('editMedicalTest', doctorId, entry)
          : this.connection.call('removeMedicalTest', doctorId, testId),
      () => isEqual(stored(), entry),
    );
  }

  /** Closes the form once its content is stored, unless another one has been opened in the meantime. */
  private async save(change: () => Promise<void>, isDone: () => boolean): Promise<void> {
    const form = untracked(this.openForm);
    await createOnce(change, isDone);
    if (untracked(this.openForm) === form) this.openForm.set(undefined);
  }
}
