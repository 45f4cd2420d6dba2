import type { InterpretationType, MedicalTest } from '@model/records/medical-test';
import { roundNumber } from '@model/rules/vat';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';

/** Converts prices that are stored only in lei. */
const LEI_PER_EURO = 5;

export function interpretationsOf({ interpretation }: MedicalTest): (InterpretationType | undefined)[] {
  const offered = interpretation?.filter(Boolean) ?? [];
  if (!offered.length) return [];
  return SupportedInterpretationTypes.map(({ name }) => offered.find((type) => type.name?.ro === name.ro));
}

/** Returns the price with an optional surcharge, as "80 lei" or "€16". */
export function priceText(lei: number, isInLei: boolean, added?: InterpretationType['price']): string {
  return isInLei
    ? `${roundNumber(lei + (added?.ro ?? 0))} lei`
    : `€${roundNumber(lei / LEI_PER_EURO + (added?.en ?? 0))}`;
}
