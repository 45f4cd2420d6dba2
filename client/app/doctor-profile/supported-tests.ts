import type { BilingualText, InterpretationType, MedicalTest } from '@model/records/medical-test';
import type { User } from '@model/records/user';

/** A medical test, and the ways in which the doctor interprets it. */
export interface SupportedTest {
  name: BilingualText | undefined;
  interpretations: InterpretationType[];
}

/** A variant that names the doctor brings its own ways in place of the test's; the last one counts. */
const offered = ({ interpretation, variants }: MedicalTest, doctorId: string): InterpretationType[] =>
  variants?.findLast((variant) => variant.doctorsList?.includes(doctorId) && variant.interpretation?.length)
    ?.interpretation ??
  interpretation ??
  [];

/** The tests that the doctor interprets, in the catalogue's order. */
export function supportedTests(
  doctor: User | undefined,
  catalogue: readonly MedicalTest[] = [],
): SupportedTest[] {
  const chosen = doctor?.doctorProfile?.medicalTests ?? [];
  return catalogue.flatMap((test) => {
    const entry = chosen.find(({ medicalTestTypeId }) => medicalTestTypeId === test._id);
    if (!entry) return [];
    const interpretations = offered(test, doctor!._id).filter(({ _id }) =>
      entry.interpretationTypeIds?.includes(_id),
    );
    return { name: test.name, interpretations };
  });
}
