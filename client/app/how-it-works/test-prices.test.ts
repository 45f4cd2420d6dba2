/*
 * Checks the two helpers behind the displayed prices with tables of cases, each row holding an
 * input and the expected result. One test covers how offered interpretations are sorted into fixed
 * slots, where a gap stays visible as undefined. The other covers how a surcharge is added in lei
 * and in euro. The names used for matching come from the real table of supported types, so the
 * tests follow its wording but depend on its order.
 */
import type { InterpretationType } from '@model/records/medical-test';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';
import { interpretationsOf, priceText } from './test-prices';

/**
 * Takes the names by position, so report must stay the first supported type and imaging the
 * second. The expected arrays below have two slots, which means that a third supported type would
 * make them fail.
 */
const [report, imaging] = SupportedInterpretationTypes.map(({ name }) => name);
/**
 * An entry counts as a report unless another name is passed, so entry('a') and entry('again')
 * compete for the same slot.
 */
const entry = (_id: string, name = report): InterpretationType => ({ _id, name });
/**
 * Reduces the result to ids so that the cases stay short. An empty slot becomes undefined through
 * the optional access, and the cast lets the cases pass null entries that the record type doesn't
 * allow.
 */
const idsOf = (interpretation?: (InterpretationType | null)[]) =>
  interpretationsOf({ _id: 'test', interpretation: interpretation as InterpretationType[] }).map(
    (type) => type?._id,
  );

// The order comes from the supported types and not from the record: one slot per supported type,
// filled by the first offered entry with the same Romanian name. A record that offers nothing
// gives an empty list instead of a list of gaps.
it('the prices for interpreting a medical test are listed in a fixed order', () => {
  // An interpretation whose Romanian name matches no supported type. It fills no slot, yet it
  // still counts as offered, so the expected result is two gaps and not an empty list.
  const other = { ro: 'raport medical', en: 'Medical report' };
  // In the first row the null is dropped, 'a' takes the report slot because it comes before
  // 'again', and 'b' moves behind it although it was listed first. In the second row the missing
  // report keeps its place as undefined, so position still tells the type. A list holding just
  // null behaves like no list at all.
  for (const [offered, shown] of [
    [
      [entry('b', imaging), null, entry('a'), entry('again')],
      ['a', 'b'],
    ],
    [[entry('b', imaging)], [undefined, 'b']],
    [[entry('other', other)], [undefined, undefined]],
    [[null], []],
    [undefined, []],
  ] as const) {
    // The spread turns the readonly tuple from "as const" into a mutable array, which idsOf
    // requires. The guard hands undefined through, since spreading it would throw.
    expect(idsOf(offered && [...offered])).toEqual(shown);
  }
});

// The base price is given in lei and converted for the euro display, while the surcharge carries
// its own amount for each currency and isn't converted.
it('the displayed price includes the extra cost of interpreting a medical test', () => {
  // First row: 60 + 20 gives 80 lei, and 60 / 5 + 4 gives €16. Second row: 12 + 1.4 shows that
  // decimals survive the rounding and that the euro surcharge is independent of the 50 lei. Third
  // row: a surcharge of 0 lei may still have a euro part, 12 + 1.12. Last row: without a surcharge
  // 25 lei stays as it is and becomes €5.
  for (const [base, added, inLei, inEuro] of [
    [60, { ro: 20, en: 4 }, '80 lei', '€16'],
    [60, { ro: 50, en: 1.4 }, '110 lei', '€13.4'],
    [60, { ro: 0, en: 1.12 }, '60 lei', '€13.12'],
    [25, undefined, '25 lei', '€5'],
  ] as const) {
    // With true, only the ro amount of the surcharge is used and the currency follows the number.
    expect(priceText(base, true, added)).toBe(inLei);
    // With false, the base is divided by 5 before the en amount is added, and the euro sign
    // precedes the number.
    expect(priceText(base, false, added)).toBe(inEuro);
  }
});
