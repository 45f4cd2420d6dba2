import type { DoctorMedicalTest } from '../records/doctor-profile';
import type { InterpretationType, MedicalTest, MedicalTestSubtype } from '../records/medical-test';

/** A test of the catalogue and what of it a doctor has chosen to interpret. */
export interface OfferedTest {
  test: MedicalTest;
  interpretations: InterpretationType[];
  subtypes: MedicalTestSubtype[];
}

const entryFor = (entries: readonly DoctorMedicalTest[], test: MedicalTest) =>
  entries.find(({ medicalTestTypeId }) => medicalTestTypeId === test._id);

/** What the doctor interprets, in the catalogue's order. What the catalogue no longer has is left out. */
export const offeredTests = (
  entries: readonly DoctorMedicalTest[] = [],
  catalogue: readonly MedicalTest[],
): OfferedTest[] =>
  catalogue.flatMap((test) => {
    const entry = entryFor(entries, test);
    if (!entry) return [];
    const variant = test.variants?.find(({ _id }) => _id === entry.variant);
    const { interpretation = [] } = variant ?? test;
    return {
      test,
      interpretations: interpretation.filter(({ _id }) => entry.interpretationTypeIds?.includes(_id)),
      subtypes: (test.subtypes ?? []).filter(({ _id }) => entry.medicalTestSubtypeIds?.includes(_id)),
    };
  });

/** The tests that the doctor may add: there is something to choose in each. */
export const testsToOffer = (
  doctorId: string,
  entries: readonly DoctorMedicalTest[] = [],
  catalogue: readonly MedicalTest[],
): MedicalTest[] =>
  catalogue.filter((test) => {
    const variants = test.variants?.filter(({ doctorsList }) => doctorsList?.includes(doctorId)) ?? [];
    const lists = variants.length ? variants : [test];
    return (
      !entryFor(entries, test) &&
      test.subtypes?.length &&
      lists.every(({ interpretation }) => interpretation?.length)
    );
  });

/** A way of interpreting a test, and what the doctor gets for it. */
export const interpretationWithFee = ({ name, fee }: InterpretationType): string =>
  `${name?.ro} - ${fee} lei`;
