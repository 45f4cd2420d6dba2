import type {
  BilingualText,
  InterpretationType,
  MedicalTest,
  MedicalTestSubtype,
  MedicalTestVariant,
} from '../records/medical-test';
import type { SupportedMedicalTest } from '../records/question-form';
import type { User } from '../records/user';

/** A medical test, and what of it the doctor interprets in which ways. */
export interface SupportedTest {
  name: BilingualText | undefined;
  subtypes: MedicalTestSubtype[];
  interpretations: InterpretationType[];
}

const byIndex = (a: { index?: number }, b: { index?: number }) => (a.index ?? 0) - (b.index ?? 0);

/** The variant whose ways of interpreting the doctor has in place of the test's; the last one counts. */
export const variantFor = ({ variants }: MedicalTest, doctorId: string): MedicalTestVariant | undefined =>
  variants?.findLast((variant) => variant.doctorsList?.includes(doctorId) && variant.interpretation?.length);

/** The ways in which a doctor may interpret the test. */
export const interpretationsFor = (test: MedicalTest, doctorId: string): InterpretationType[] =>
  (variantFor(test, doctorId) ?? test).interpretation ?? [];

/** The tests that the doctor interprets, in the catalogue's order. */
export function supportedTests(
  doctor: User | undefined,
  catalogue: readonly MedicalTest[] = [],
): SupportedTest[] {
  const chosen = doctor?.doctorProfile?.medicalTests ?? [];
  return catalogue.toSorted(byIndex).flatMap((test) => {
    const entry = chosen.find(({ medicalTestTypeId }) => medicalTestTypeId === test._id);
    if (!entry) return [];
    return {
      name: test.name,
      subtypes: (test.subtypes ?? [])
        .filter(({ _id }) => entry.medicalTestSubtypeIds?.includes(_id))
        .sort(byIndex),
      interpretations: interpretationsFor(test, doctor!._id).filter(({ _id }) =>
        entry.interpretationTypeIds?.includes(_id),
      ),
    };
  });
}

/** The whole catalogue, as a question through a pseudo-doctor may use it. */
export const allTests = (pseudoDoctorId: string, catalogue: readonly MedicalTest[] = []): SupportedTest[] =>
  catalogue.toSorted(byIndex).map((test) => ({
    name: test.name,
    subtypes: (test.subtypes ?? []).toSorted(byIndex),
    interpretations: interpretationsFor(test, pseudoDoctorId),
  }));

/** What a question can ask to have interpreted: an entry for each test and each way. */
export const interpretationOffer = (
  tests: readonly SupportedTest[],
  language: keyof BilingualText = 'ro',
): SupportedMedicalTest[] =>
  tests.flatMap(({ name, subtypes, interpretations }) =>
    interpretations
      .toSorted((a, b) => (a.name?.ro ?? '').localeCompare(b.name?.ro ?? '', 'ro'))
      .flatMap((interpretation) =>
        name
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
