import type { DoctorMedicalTest } from '../records/doctor-profile';
import type { InterpretationType, MedicalTest, MedicalTestVariant } from '../records/medical-test';
import { chosenVariant } from './offered-tests';

type Types = readonly InterpretationType[];

const isIn = (types: Types, { name }: InterpretationType): boolean =>
  types.some((type) => type.name?.ro === name?.ro);

/** Whether a doctor who goes from one list of interpretations to the other may lose some. */
export const isDangerous = (from: Types = [], to: Types = []): boolean =>
  from.length > to.length || from.some((type) => !isIn(to, type));

/**
 * The doctor's entry with the interpretations of the same names from the variant's list, or from the test's own where
 * there is no variant. Undefined when none is left.
 */
export function movedEntry(
  entry: DoctorMedicalTest,
  test: MedicalTest,
  variant?: MedicalTestVariant,
): DoctorMedicalTest | undefined {
  const { interpretation: from = [] } = chosenVariant(entry, test) ?? test;
  const { interpretation: to = [] } = variant ?? test;
  const chosen = from.filter(({ _id }) => entry.interpretationTypeIds?.includes(_id));
  const interpretationTypeIds = to.filter((type) => isIn(chosen, type)).map(({ _id }) => _id);
  return interpretationTypeIds.length
    ? { ...entry, interpretationTypeIds, variant: variant?._id ?? '' }
    : undefined;
}
