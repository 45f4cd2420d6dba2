import type { DoctorMedicalTest } from '../records/doctor-profile';
import type { InterpretationType, MedicalTest, MedicalTestVariant } from '../records/medical-test';
import { chosenVariant } from './offered-tests';

type Types = readonly InterpretationType[];

const isIn = (types: Types, { name }: InterpretationType): boolean =>
  types.some((type) => type.name?.ro === name?.ro);

/** Returns true if replacing `from` with `to` could remove some of a doctor's test interpretations. */
export const isDangerous = (from: Types = [], to: Types = []): boolean =>
  from.length > to.length || from.some((type) => !isIn(to, type));

/** Moves the doctor to another variant of the test, and removes interpretations that the variant lacks. */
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
