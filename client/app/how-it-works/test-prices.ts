import type { InterpretationType, MedicalTest } from '@model/records/medical-test';
import { toCents } from '@model/rules/prices';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';

/** Lei to a euro, for what is kept in lei alone. */
const LEI_TO_EURO = 5;

/**
 * What the catalogue offers for a test: an entry for each of `SupportedInterpretationTypes`, in their order, or
 * none at all.
 */
export function interpretationsOf({ interpretation }: MedicalTest): (InterpretationType | undefined)[] {
  // The catalogue may hold empty entries.
  const offered = interpretation?.filter(Boolean) ?? [];
  if (!offered.length) return [];
  return SupportedInterpretationTypes.map(({ name }) => offered.find((type) => type.name?.ro === name.ro));
}

/** A price that is kept in lei, and what is added to it, in the currency of the reader's language. */
export function priceText(lei: number, isInLei: boolean, added?: InterpretationType['price']): string {
  return isInLei
    ? `${toCents(lei + (added?.ro ?? 0))} lei`
    : `€${toCents(lei / LEI_TO_EURO + (added?.en ?? 0))}`;
}
