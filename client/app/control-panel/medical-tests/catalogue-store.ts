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

/** What is being edited, or added where the last id is missing. */
export type OpenForm =
  | { kind: 'test'; testId: string }
  | { kind: 'subtype'; testId: string; subtypeId?: string }
  /** Of the test's own interpretations, or of a variant's. */
  | { kind: 'interpretation'; testId: string; variantId?: string; typeId?: string }
  | { kind: 'variant'; testId: string; variantId?: string };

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

interface Item {
  _id: string;
}

const placeOf = (items: readonly Item[] = [], id: string | undefined): number =>
  items.findIndex(({ _id }) => _id === id);

/** Tells later whether the item, or without an id a new one, has become what was wanted. */
function hasBecome<T extends Item>(
  items: () => readonly T[] | undefined,
  id: string | undefined,
  wanted: () => Partial<T>,
): () => boolean {
  const known = items() ?? [];
  const isMeant = (item: T) => (id ? item._id === id : placeOf(known, item._id) < 0);
  const isSo = (item: T) => isEqual({ ...item, ...wanted() }, item);
  return () => !!items()?.some((item) => isMeant(item) && isSo(item));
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
        testId,
        () => ({ name: own() }),
      ),
    );
  }

  saveSubtype(testId: string, name: BilingualText, subtypeId?: string): Promise<void> {
    const subtypes = () => MedicalTests.get(testId)?.subtypes;
    const own = ownChangesTo(name, () => subtypes()?.find(({ _id }) => _id === subtypeId)?.name);
    const edited = () => [testId, placeOf(subtypes(), subtypeId), own()] as const;
    return this.save(
      () =>
        subtypeId
          ? this.connection.callFromRecords('editMedicalTestSubtype', () => [...edited()])
          : this.connection.call('addMedicalTestSubtype', testId, name),
      hasBecome(subtypes, subtypeId, () => ({ name: own() })),
    );
  }

  saveVariant(testId: string, name: string, variantId?: string): Promise<void> {
    const variants = () => MedicalTests.get(testId)?.variants;
    return this.save(
      () =>
        variantId
          ? this.connection.call('editMedicalTestVariant', testId, placeOf(variants(), variantId), name)
          : this.connection.call('addMedicalTestVariant', testId, name),
      hasBecome(variants, variantId, () => ({ name })),
    );
  }

  saveInterpretation(
    { testId, variantId, typeId }: Extract<OpenForm, { kind: 'interpretation' }>,
    kind: string,
    lei: number,
    fee: number,
  ): Promise<void> {
    const { name } = SupportedInterpretationTypes.find((type) => type.name.ro === kind) ?? {};
    const price = { ro: lei, en: toCents(lei / 5) };
    const test = () => MedicalTests.get(testId);
    const variantAt = () => placeOf(test()?.variants, variantId);
    const types = (): InterpretationType[] | undefined =>
      (variantId ? test()?.variants?.[variantAt()] : test())?.interpretation;
    const own = ownChangesTo<Pick<InterpretationType, 'price' | 'fee'>>({ price, fee }, () =>
      types()?.find(({ _id }) => _id === typeId),
    );
    const edited = () => [placeOf(types(), typeId), own().price!, own().fee!] as const;
    const { connection } = this;
    const change = () => {
      if (variantId && typeId) {
        return connection.callFromRecords('editMedicalTestInterpretationTypeOnVariant', () => [
          testId,
          variantAt(),
          ...edited(),
        ]);
      }
      if (variantId) {
        const at = variantAt();
        return connection.call('addMedicalTestInterpretationTypeOnVariant', testId, at, name!, price, fee);
      }
      return typeId
        ? connection.callFromRecords('editMedicalTestInterpretationType', () => [testId, ...edited()])
        : connection.call('addMedicalTestInterpretationType', testId, name!, price, fee);
    };
    return this.save(
      change,
      hasBecome(types, typeId, () => pick(own(), ['price', 'fee'])),
    );
  }

  /** Changes the variant's list as it is when the call leaves: colleagues change it too. */
  changeDoctors(
    testId: string,
    variantId: string,
    change: (doctorIds: readonly string[]) => readonly string[],
  ): Promise<void> {
    return this.connection.callFromRecords('setDoctorsOnMedicalTestVariant', () => {
      const variants = MedicalTests.get(testId)?.variants;
      const variantAt = placeOf(variants, variantId);
      return [testId, variantAt, change(variants?.[variantAt]?.doctorsList ?? [])];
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
