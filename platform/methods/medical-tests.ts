/*
 * Maintains the catalogue of medical tests and the tests that each doctor offers from it.
 * Catalogue changes go through updateTest, which hands the stored test to a callback and saves the
 * fields it returns; changes to variants pass through updateVariant first. A doctor's entries are
 * kept in the doctor's profile and refer to the catalogue by id, so checkedEntry compares them
 * with the catalogue on each add or edit. Input is checked inside these callbacks, so a refused
 * value throws before there is a change to save.
 */
import type { MedicalTestMethods, MedicalTestPublications } from '../../model/contract/medical-tests';
import { PlatformError } from '../../model/ddp/messages';
import type { DoctorMedicalTest } from '../../model/records/doctor-profile';
import type { InterpretationType, MedicalTest, MedicalTestVariant } from '../../model/records/medical-test';
import { newId } from '../../model/rules/new-id';
import { chosenVariant, isVariantFor, variantFor } from '../../model/rules/offered-tests';
import {
  MAX_TEST_NAME_LENGTH,
  MAX_INTERPRETATION_PRICE,
  MIN_INTERPRETATION_PRICE,
  SupportedInterpretationTypes,
} from '../../model/tables/interpretations';
import { RequestContext, forAdministrators, Handlers, isAdmin, PublicationHandlers } from '../ddp/handlers';
import { list, number, optional, record, refused, text } from '../ddp/shapes';
import { changeDoctorProfile, requireDoctorProfile } from '../doctors/doctor-profile';

/**
 * An empty name is refused here, after the check by text.
 */
const shortName = (value: unknown): string => {
  const name = text(MAX_TEST_NAME_LENGTH)(value);
  if (!name) throw refused();
  return name;
};
const bilingual = record({ ro: shortName, en: shortName });
const price = record({ ro: number(MIN_INTERPRETATION_PRICE, MAX_INTERPRETATION_PRICE), en: number() });
/**
 * The explicit lower limit lets negative fees through, such as -1.
 */
const fee = number(-Number.MAX_SAFE_INTEGER);
const ids = list(text());

/**
 * Returns a copy of the list with one item replaced. With two items, index 2 is refused, and so is
 * -1, which the with method would otherwise take as the last item. A missing list counts as empty,
 * so each index is refused.
 */
function changedAt<T>(items: readonly T[] = [], index: number, change: (item: T) => T): T[] {
  if (!items[index]) throw refused();
  return items.with(index, change(items[index]));
}

function updateTest(
  call: RequestContext,
  testId: string,
  change: (test: MedicalTest) => Partial<MedicalTest>,
): void {
  // A falsy result from update means that no test has this id, and the caller gets a refusal.
  if (!call.medicalTests.update(testId, change)) throw refused();
}

/**
 * Lays the returned fields over the variant, so fields that the change doesn't mention are kept.
 * The change also receives the whole test, for rules that involve the other variants.
 */
const updateVariant = (
  call: RequestContext,
  testId: string,
  index: number,
  change: (variant: MedicalTestVariant, test: MedicalTest) => Partial<MedicalTestVariant>,
) =>
  updateTest(call, testId, (test) => ({
    variants: changedAt(test.variants, index, (variant) => ({ ...variant, ...change(variant, test) })),
  }));

function withInterpretation(
  interpretations: readonly InterpretationType[] = [],
  sentName: unknown,
  sentPrice: unknown,
  sentFee: unknown,
): InterpretationType[] {
  // Only the Romanian name is used to find the type. The stored name comes from the table of
  // supported types, so the English name sent by the caller has no effect.
  const { ro } = bilingual(sentName);
  const kind = SupportedInterpretationTypes.find(({ name }) => name.ro === ro);
  if (!kind) throw refused();
  // A type can appear once in each list. The normal prices and each variant have separate lists,
  // so the same type may occur in all of them.
  if (interpretations.some(({ name }) => name?.ro === ro)) {
    throw new PlatformError(400, 'Tipul de interpretare există deja.');
  }
  const added = { _id: newId(), name: kind.name, price: price(sentPrice), fee: fee(sentFee) };
  return [...interpretations, added];
}

/**
 * Keeps the _id and name of the interpretation, so that doctors' entries which refer to it stay
 * valid after a price change.
 */
const repriced =
  (sentPrice: unknown, sentFee: unknown) =>
  (type: InterpretationType): InterpretationType => ({
    ...type,
    price: price(sentPrice),
    fee: fee(sentFee),
  });

const catalogueMethods = forAdministrators({
  addMedicalTestType({ medicalTests }, name) {
    // Gives one more than the highest index: 0 and 3 lead to 4. The -1 is for an empty catalogue,
    // which then starts at 0; without it Math.max would return -Infinity.
    const index = Math.max(-1, ...medicalTests.find().map((test) => test.index ?? 0)) + 1;
    medicalTests.insert({ index, name: bilingual(name), subtypes: [], interpretation: [] });
  },
  editMedicalTestType: (call, testId, name) => updateTest(call, testId, () => ({ name: bilingual(name) })),
  // The index of a new subtype is its position in the list, so with two subtypes the third gets 2.
  addMedicalTestSubtype: (call, testId, name) =>
    updateTest(call, testId, ({ subtypes = [] }) => ({
      subtypes: [...subtypes, { _id: newId(), index: subtypes.length, name: bilingual(name) }],
    })),
  editMedicalTestSubtype: (call, testId, index, name) =>
    updateTest(call, testId, ({ subtypes }) => ({
      subtypes: changedAt(subtypes, index, (subtype) => ({ ...subtype, name: bilingual(name) })),
    })),

  // Inside this method price and fee are the values sent by the caller and hide the shapes with
  // the same names. They are checked in withInterpretation.
  addMedicalTestInterpretationType: (call, testId, name, price, fee) =>
    updateTest(call, testId, ({ interpretation }) => ({
      interpretation: withInterpretation(interpretation, name, price, fee),
    })),
  editMedicalTestInterpretationType: (call, testId, index, price, fee) =>
    updateTest(call, testId, ({ interpretation }) => ({
      interpretation: changedAt(interpretation, index, repriced(price, fee)),
    })),

  // A new variant has no interpretations and no doctors. Both are added by later calls that refer
  // to the variant by its index.
  addMedicalTestVariant: (call, testId, name) =>
    updateTest(call, testId, ({ variants = [] }) => ({
      variants: [...variants, { _id: newId(), name: shortName(name), interpretation: [], doctorsList: [] }],
    })),
  editMedicalTestVariant: (call, testId, index, name) =>
    updateVariant(call, testId, index, () => ({ name: shortName(name) })),
  addMedicalTestInterpretationTypeOnVariant: (call, testId, index, name, price, fee) =>
    updateVariant(call, testId, index, ({ interpretation }) => ({
      interpretation: withInterpretation(interpretation, name, price, fee),
    })),
  editMedicalTestInterpretationTypeOnVariant: (call, testId, index, typeIndex, price, fee) =>
    updateVariant(call, testId, index, ({ interpretation }) => ({
      interpretation: changedAt(interpretation, typeIndex, repriced(price, fee)),
    })),
  setDoctorsOnMedicalTestVariant: (call, testId, index, doctorIds) =>
    updateVariant(call, testId, index, (variant, { variants = [] }) => {
      // The sent list replaces the old one, and duplicates are dropped: a, a, b becomes a, b.
      const doctorsList = [...new Set(ids(doctorIds))];
      // Leaves out the variant being changed, so doctors who are already in it don't count as a
      // conflict. Comparing by identity works because changedAt passes on the very object from the
      // test's list.
      const others = variants.filter((other) => other !== variant);
      // Each doctor may be in only one variant of a medical test.
      if (doctorsList.some((doctorId) => others.some(isVariantFor(doctorId)))) throw refused();
      return { doctorsList };
    }),
} satisfies Omit<Handlers<MedicalTestMethods>, 'addMedicalTest' | 'editMedicalTest' | 'removeMedicalTest'>);

const entryShape = record({
  medicalTestTypeId: text(),
  variant: optional(text()),
  interpretationTypeIds: ids,
  medicalTestSubtypeIds: ids,
});

/** Checks a medical test of the doctor's profile, and removes interpretations and subtypes that don't exist. */
function checkedEntry(call: RequestContext, doctorId: string, sent: unknown): DoctorMedicalTest {
  const entry = entryShape(sent);
  const test = call.medicalTests.get(entry.medicalTestTypeId);
  const variant = test && chosenVariant(entry, test);
  // Only administrators choose which price variant applies to a doctor.
  const isTheirs = isAdmin(call) || (test && variantFor(test, doctorId) === variant);
  // Refuses an unknown test, a variant id that the test doesn't have, and a variant other than the
  // doctor's own. A doctor without a variant who sends none passes, because both sides of the
  // comparison are undefined.
  if (!test || (entry.variant && !variant) || !isTheirs) throw refused();
  // Keeps only ids found in the given list: from a and x, with only a in the list, just a remains.
  const known = (chosen: string[], items: readonly { _id: string }[] = []) =>
    chosen.filter((id) => items.some(({ _id }) => _id === id));
  // A variant has interpretations of its own, so ids from the normal price list are dropped when a
  // variant is chosen.
  const interpretationTypeIds = known(
    entry.interpretationTypeIds,
    variant ? variant.interpretation : test.interpretation,
  );
  // An entry needs at least one interpretation that exists. Subtypes may end up empty.
  if (!interpretationTypeIds.length) throw refused();
  return {
    medicalTestTypeId: test._id,
    variant: variant?._id ?? '',
    interpretationTypeIds,
    medicalTestSubtypeIds: known(entry.medicalTestSubtypeIds, test.subtypes),
  };
}

/**
 * Gets the profile through requireDoctorProfile before the change runs. If the change throws, the
 * profile isn't written.
 */
function updateOffer(
  call: RequestContext,
  doctorId: string,
  change: (entries: readonly DoctorMedicalTest[]) => DoctorMedicalTest[],
): void {
  const { medicalTests = [] } = requireDoctorProfile(call, doctorId);
  changeDoctorProfile(call, doctorId, { medicalTests: change(medicalTests) });
}

export const medicalTestMethods = {
  ...catalogueMethods,
  addMedicalTest: (call, doctorId, sent) =>
    updateOffer(call, doctorId, (entries) => {
      const entry = checkedEntry(call, doctorId, sent);
      // The entries are found by test id alone in edits and removals, so a second entry for the
      // same test must not be added.
      const isThere = entries.some(({ medicalTestTypeId }) => medicalTestTypeId === entry.medicalTestTypeId);
      if (isThere) throw refused();
      return [...entries, entry];
    }),
  editMedicalTest: (call, doctorId, sent) =>
    updateOffer(call, doctorId, (entries) => {
      const entry = checkedEntry(call, doctorId, sent);
      const index = entries.findIndex(
        ({ medicalTestTypeId }) => medicalTestTypeId === entry.medicalTestTypeId,
      );
      // When the doctor has no entry for this test the index is -1, and changedAt refuses it.
      // Otherwise the new entry takes the old one's place in the list.
      return changedAt(entries, index, () => entry);
    }),
  // An id that isn't in the list changes nothing and gives no error. The catalogue isn't
  // consulted, so an entry can be removed even if its test no longer exists there.
  removeMedicalTest: (call, doctorId, testId) =>
    updateOffer(call, doctorId, (entries) =>
      entries.filter(({ medicalTestTypeId }) => medicalTestTypeId !== testId),
    ),
} satisfies Handlers<MedicalTestMethods>;

export const medicalTestPublications = {
  'medical-tests': ({ medicalTests }) => ({ medicalTests: medicalTests.find() }),
} satisfies PublicationHandlers<MedicalTestPublications>;
