import type { InterpretationType } from '@model/records/medical-test';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';
import { AutoPriceSettings } from '@model/tables/prices';
import { interpretationPrice, interpretationsOf } from './test-prices';

const [report, imaging] = SupportedInterpretationTypes.map(({ name }) => name);
const entry = (_id: string, name = report, lei = 0, euro = 0): InterpretationType => ({
  _id,
  name,
  price: { ro: lei, en: euro },
});
const idsOf = (interpretation?: (InterpretationType | null)[]) =>
  interpretationsOf({ _id: 'test', interpretation: interpretation as InterpretationType[] }).map(
    (type) => type?._id,
  );

it('a test shows the first interpretation of each supported type, in the order of the types', () => {
  const other = { ro: 'raport medical', en: 'Medical report' };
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
    expect(idsOf(offered && [...offered])).toEqual(shown);
  }
});

it('an interpretation costs its own price and that of the question', () => {
  for (const [lei, euro, inLei, inEuro] of [
    [20, 4, '80 lei', '€16'],
    [50, 1.4, '110 lei', '€13.4'],
    [0, 1.12, '60 lei', '€13.12'],
  ] as const) {
    const type = entry('a', report, lei, euro);
    expect(interpretationPrice(type, AutoPriceSettings, true)).toBe(inLei);
    expect(interpretationPrice(type, AutoPriceSettings, false)).toBe(inEuro);
  }
});
