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

/** A test of the catalogue, and what of it a doctor interprets in which ways. */
export interface OfferedTest {
  test: MedicalTest;
  subtypes: MedicalTestSubtype[];
  interpretations: InterpretationType[];
}

type Entries = readonly DoctorMedicalTest[];

const byIndex = (a: { index?: number }, b: { index?: number }) => (a.index ?? 0) - (b.index ?? 0);

/** Orders ways of interpreting a test. */
export const byName = (a: InterpretationType, b: InterpretationType) =>
  (a.name?.ro ?? '').localeCompare(b.name?.ro ?? '', 'ro');

/** A way of interpreting a test, and what the doctor gets for it. */
export const interpretationWithFee = ({ name, fee }: InterpretationType): string =>
  `${name?.ro ?? ''} - ${fee ?? 0} lei`;

/** Whether the doctor's ways and prices are the variant's, in place of the test's own. */
export const isVariantFor =
  (doctorId: string) =>
  ({ doctorsList }: MedicalTestVariant): boolean =>
    !!doctorsList?.includes(doctorId);

/** The variant whose ways of interpreting the doctor has in place of the test's; the last one counts. */
export const variantFor = ({ variants }: MedicalTest, doctorId: string): MedicalTestVariant | undefined =>
  variants?.filter(isVariantFor(doctorId)).findLast(({ interpretation }) => interpretation?.length);

/** The variant that the doctor has chosen from; undefined for the test's own ways. */
export const chosenVariant = (
  entry: DoctorMedicalTest | undefined,
  { variants }: MedicalTest,
): MedicalTestVariant | undefined => variants?.find(({ _id }) => _id === entry?.variant);

/** The ways in which a doctor may interpret the test. */
export const interpretationsFor = (test: MedicalTest, doctorId: string): InterpretationType[] =>
  (variantFor(test, doctorId) ?? test).interpretation ?? [];

export const entryFor = (entries: Entries = [], { _id }: MedicalTest): DoctorMedicalTest | undefined =>
  entries.find(({ medicalTestTypeId }) => medicalTestTypeId === _id);

/** What the doctor has chosen, as far as the catalogue still has it. */
const offered = (
  test: MedicalTest,
  { interpretationTypeIds, medicalTestSubtypeIds }: DoctorMedicalTest,
  ways: readonly InterpretationType[] = [],
): OfferedTest => ({
  test,
  subtypes: (test.subtypes ?? []).filter(({ _id }) => medicalTestSubtypeIds?.includes(_id)),
  interpretations: ways.filter(({ _id }) => interpretationTypeIds?.includes(_id)),
});

/** The doctor's own choice, with the ways that were there to choose from. */
export const chosenTests = (entries: Entries | undefined, catalogue: readonly MedicalTest[]): OfferedTest[] =>
  catalogue.flatMap((test) => {
    const entry = entryFor(entries, test);
    return entry ? offered(test, entry, (chosenVariant(entry, test) ?? test).interpretation) : [];
  });

/** The tests that the doctor may add: there is something to choose in each. */
export const testsToChoose = (
  doctorId: string,
  entries: Entries | undefined,
  catalogue: readonly MedicalTest[],
): MedicalTest[] =>
  catalogue.filter((test) => {
    const variants = test.variants?.filter(isVariantFor(doctorId)) ?? [];
    const lists = variants.length ? variants : [test];
    return (
      !entryFor(entries, test) &&
      test.subtypes?.length &&
      lists.every(({ interpretation }) => interpretation?.length)
    );
  });

const inOrder = (tests: readonly OfferedTest[]): OfferedTest[] =>
  tests
    .map((offer) => ({ ...offer, subtypes: offer.subtypes.toSorted(byIndex) }))
    .sort((a, b) => byIndex(a.test, b.test));

/** What patients can ask the doctor to interpret, in the catalogue's order. */
export const offeredTests = (
  doctor: User | undefined,
  catalogue: readonly MedicalTest[] = [],
): OfferedTest[] =>
  inOrder(
    catalogue.flatMap((test) => {
      const entry = entryFor(doctor?.doctorProfile?.medicalTests, test);
      return entry ? offered(test, entry, interpretationsFor(test, doctor!._id)) : [];
    }),
  );

/** The whole catalogue, as a question through a pseudo-doctor may use it. */
export const allTests = (pseudoDoctorId: string, catalogue: readonly MedicalTest[] = []): OfferedTest[] =>
  inOrder(
    catalogue.map((test) => ({
      test,
      subtypes: test.subtypes ?? [],
      interpretations: interpretationsFor(test, pseudoDoctorId),
    })),
  );

/** What a question can ask to have interpreted: an entry for each test and each way, if there is a part to choose. */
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

/** Images that need a viewer of their own, as against written reports. */
export const isImaging = ({ interpretation }: SupportedMedicalTest): boolean =>
  interpretation.name?.ro === 'Imagistică';
