import type { VirtualPracticeDiscountCode } from '../records/doctor-profile';

/** The codes of a practice with what tells them apart, since two may have one name. */
export const identified = <Code extends VirtualPracticeDiscountCode>(
  codes: readonly Code[] = [],
): (Code & { id: string })[] =>
  codes.map((code, at) => {
    const namesakes = codes.slice(0, at).filter((other) => other.code === code.code).length;
    // Those from before codes had ids go by their names.
    return { ...code, id: code.id ?? `${code.code}-${namesakes}` };
  });
