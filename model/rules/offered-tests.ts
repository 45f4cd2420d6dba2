/*
 * Joins a doctor's entries with the catalogue of medical tests to work out which tests, subtypes
 * and interpretations can be offered. An entry holds only ids, so the lists start from the
 * catalogue and keep what the entry names, and ids that the catalogue no longer has drop out. The
 * price list comes from the variant that the entry names in `chosenTests`, but from the variant
 * that lists the doctor in `offeredTests` and `allTests`. `interpretationOffer` flattens such a
 * result into single choices.
 */
import type { DoctorMedicalTest } from '../records/doctor-profile';
import type {
  BilingualText,
  InterpretationType,
  MedicalTest,
  MedicalTestSubtype,
  MedicalTestVariant,
} from '../records/medical-test';
import type { SupportedMedicalTest } from '../records/question-form';
import type { User } from '../records/user';

export interface OfferedTest {
  test: MedicalTest;
  subtypes: MedicalTestSubtype[];
  interpretations: InterpretationType[];
}

type Entries = readonly DoctorMedicalTest[];

/**
 * A missing index counts as 0, so such records come before those with positive indexes.
 */
const byIndex = (a: { index?: number }, b: { index?: number }) => (a.index ?? 0) - (b.index ?? 0);

export const byName = (a: InterpretationType, b: InterpretationType) =>
  (a.name?.ro ?? '').localeCompare(b.name?.ro ?? '', 'ro');

/** Returns text like "Raport medical - 20 lei". */
export const interpretationWithFee = ({ name, fee }: InterpretationType): string =>
  `${name?.ro ?? ''} - ${fee ?? 0} lei`;

export const isVariantFor =
  (doctorId: string) =>
  ({ doctorsList }: MedicalTestVariant): boolean =>
    !!doctorsList?.includes(doctorId);

/**
 * Variants without interpretations are skipped, and of several filled ones the last wins.
 * Undefined means that the test's own list applies.
 */
export const variantFor = ({ variants }: MedicalTest, doctorId: string): MedicalTestVariant | undefined =>
  variants?.filter(isVariantFor(doctorId)).findLast(({ interpretation }) => interpretation?.length);

/**
 * Goes by the variant's id alone and doesn't check whether the variant lists the doctor.
 */
export const chosenVariant = (
  entry: DoctorMedicalTest | undefined,
  { variants }: MedicalTest,
): MedicalTestVariant | undefined => variants?.find(({ _id }) => _id === entry?.variant);

export const interpretationsFor = (test: MedicalTest, doctorId: string): InterpretationType[] =>
  (variantFor(test, doctorId) ?? test).interpretation ?? [];

/**
 * If a test has several entries, the first one counts.
 */
export const entryFor = (entries: Entries = [], { _id }: MedicalTest): DoctorMedicalTest | undefined =>
  entries.find(({ medicalTestTypeId }) => medicalTestTypeId === _id);

/**
 * Filters the catalogue's lists by the entry's ids, which keeps the catalogue's order. An entry
 * without ids yields empty lists, not full ones.
 */
const offered = (
  test: MedicalTest,
  { interpretationTypeIds, medicalTestSubtypeIds }: DoctorMedicalTest,
  ways: readonly InterpretationType[] = [],
): OfferedTest => ({
  test,
  subtypes: (test.subtypes ?? []).filter(({ _id }) => medicalTestSubtypeIds?.includes(_id)),
  interpretations: ways.filter(({ _id }) => interpretationTypeIds?.includes(_id)),
});

export const chosenTests = (entries: Entries | undefined, catalogue: readonly MedicalTest[]): OfferedTest[] =>
  catalogue.flatMap((test) => {
    const entry = entryFor(entries, test);
    // The fallback is for a missing variant only. A variant that exists without interpretations
    // gives an empty list, even if the test has its own.
    return entry ? offered(test, entry, (chosenVariant(entry, test) ?? test).interpretation) : [];
  });

/** Returns the medical tests that the doctor can add. Tests without subtypes or interpretations are left out. */
export const testsToChoose = (
  doctorId: string,
  entries: Entries | undefined,
  catalogue: readonly MedicalTest[],
): MedicalTest[] =>
  catalogue.filter((test) => {
    const variants = test.variants?.filter(isVariantFor(doctorId)) ?? [];
    // General interpretations count only for doctors without a variant. With variants, each must
    // be filled: one empty variant keeps the test out, even though `variantFor` would skip it.
    const lists = variants.length ? variants : [test];
    return (
      !entryFor(entries, test) &&
      test.subtypes?.length &&
      lists.every(({ interpretation }) => interpretation?.length)
    );
  });

/**
 * Subtypes are copied before sorting because `allTests` passes on the catalogue's own arrays. The
 * outer sort works in place, but on the new array from `map`.
 */
const inOrder = (tests: readonly OfferedTest[]): OfferedTest[] =>
  tests
    .map((offer) => ({ ...offer, subtypes: offer.subtypes.toSorted(byIndex) }))
    .sort((a, b) => byIndex(a.test, b.test));

export const offeredTests = (
  doctor: User | undefined,
  catalogue: readonly MedicalTest[] = [],
): OfferedTest[] =>
  inOrder(
    catalogue.flatMap((test) => {
      const entry = entryFor(doctor?.doctorProfile?.medicalTests, test);
      // An entry can only have come from a defined doctor, so the assertion on `doctor` holds
      // here.
      return entry ? offered(test, entry, interpretationsFor(test, doctor!._id)) : [];
    }),
  );

export const allTests = (pseudoDoctorId: string, catalogue: readonly MedicalTest[] = []): OfferedTest[] =>
  inOrder(
    catalogue.map((test) => ({
      test,
      subtypes: test.subtypes ?? [],
      interpretations: interpretationsFor(test, pseudoDoctorId),
    })),
  );

/**
 * Gives one element for each pair of test and interpretation: two tests with two interpretations
 * each give four. Tests without a name or subtypes give none. A missing price is shown as 0 lei.
 */
export const interpretationOffer = (
  tests: readonly OfferedTest[],
  language: keyof BilingualText = 'ro',
): SupportedMedicalTest[] =>
  tests.flatMap(({ test: { name }, subtypes, interpretations }) =>
    interpretations.toSorted(byName).flatMap((interpretation) =>
      name && subtypes.length
        ? {
            name,
            subtypes,
            interpretation,
            fullName: `${name[language]} - ${interpretation.price?.ro ?? 0} lei`,
          }
        : [],
    ),
  );

/**
 * Compares the exact Romanian name, whatever language is displayed, so renaming this
 * interpretation in the catalogue changes the result.
 */
export const isImaging = ({ interpretation }: SupportedMedicalTest): boolean =>
  interpretation.name?.ro === 'Imagistică';
