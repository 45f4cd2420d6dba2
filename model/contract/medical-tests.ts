/*
 * Declares the calls that edit the catalogue of medical tests and the tests of a single doctor.
 * Tests are addressed by id, but their subtypes, variants and interpretation types by index. An
 * index is meaningful only for the list from which the caller took it.
 */
import type { DoctorMedicalTest } from '../records/doctor-profile';
import type { BilingualText, InterpretationType } from '../records/medical-test';

/**
 * `NonNullable` strips null and undefined, so the calls below can't leave the price out.
 */
type Price = NonNullable<InterpretationType['price']>;

export interface MedicalTestMethods {
  addMedicalTestType(name: BilingualText): void;
  editMedicalTestType(testId: string, name: BilingualText): void;
  addMedicalTestSubtype(testId: string, name: BilingualText): void;
  editMedicalTestSubtype(testId: string, subtypeIndex: number, name: BilingualText): void;

  addMedicalTestInterpretationType(testId: string, name: BilingualText, price: Price, fee: number): void;
  /**
   * Takes no name, unlike the call that adds the type: only price and fee are passed.
   */
  editMedicalTestInterpretationType(
    testId: string,
    interpretationIndex: number,
    price: Price,
    fee: number,
  ): void;

  addMedicalTestVariant(testId: string, name: string): void;
  editMedicalTestVariant(testId: string, variantIndex: number, name: string): void;
  addMedicalTestInterpretationTypeOnVariant(
    testId: string,
    variantIndex: number,
    name: BilingualText,
    price: Price,
    fee: number,
  ): void;
  /**
   * Needs two indexes, first that of the variant and then that of the interpretation type within
   * this variant.
   */
  editMedicalTestInterpretationTypeOnVariant(
    testId: string,
    variantIndex: number,
    interpretationIndex: number,
    price: Price,
    fee: number,
  ): void;
  setDoctorsOnMedicalTestVariant(testId: string, variantIndex: number, doctorIds: readonly string[]): void;

  addMedicalTest(doctorId: string, entry: DoctorMedicalTest): void;
  editMedicalTest(doctorId: string, entry: DoctorMedicalTest): void;
  /**
   * Identifies the entry by the test's id, not by its position.
   */
  removeMedicalTest(doctorId: string, testId: string): void;
}

export interface MedicalTestPublications {
  'medical-tests'(): void;
}
