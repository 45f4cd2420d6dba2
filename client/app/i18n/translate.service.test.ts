/*
 * Checks how `TranslateService` falls back, switches languages and settles competing switches, and
 * that texts taken from the model have an English translation. The tests of the service take it
 * from `TestBed` and await its promises, because dictionaries are imported on demand. The last
 * test needs no service: it gathers the texts from the tables and looks them up directly in
 * `ENGLISH`, the full dictionary.
 */
import { TestBed } from '@angular/core/testing';
import { calculateResponseTimeEstimate } from '@model/rules/response-time';
import { EmotionalStates } from '@model/tables/emotional-states';
import { SupportedInterpretationTypes } from '@model/tables/interpretations';
import { MarketingCommunicationOptions } from '@model/tables/notification-options';
import { TitleCategories } from '@model/tables/prices';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';
import { DoctorCategories, PLATFORM_MAIN_TYPES } from '@model/tables/specialties';
import { TitlePrefixes } from '@model/tables/title-prefixes';
import { ENGLISH } from './english/english';
import { TranslateService } from './translate.service';

describe('TranslateService', () => {
  it('a text without an exact translation stays unchanged', async () => {
    const translate = TestBed.inject(TranslateService);
    // The service starts in Romanian with an empty dictionary, so the key itself comes back.
    expect(translate.instant('Închide')).toBe('Închide');
    await translate.use('en');
    // `use('en')` alone loads just the tables of `start.ts`. `loadAll` then repeats the switch to
    // the wanted language, this time with the full dictionary.
    await translate.loadAll();
    expect(translate.isDefaultLang).toBe(false);
    // The four cases are an exact match, a key missed because of one trailing space, a translation
    // that is a single space and must not be taken for a missing one, and a value that is no text
    // and passes through unchanged.
    expect(['Închide', 'Închide ', 'Cu', undefined].map((text) => translate.instant(text))).toEqual([
      'Close',
      'Închide ',
      ' ',
      undefined,
    ]);
  });

  // Codes are compared whole, so `ro_RO` is not shortened to `ro`. The name `constructor` would be
  // found on any plain object, so it guards against looking codes up that way.
  it.each(['ro_RO', 'de', 'constructor', ''])(
    'the unsupported language "%s" is replaced by Romanian',
    async (code) => {
      const translate = TestBed.inject(TranslateService);
      // Starting from English makes the return to Romanian a real change; otherwise the initial
      // state would already satisfy the expectations.
      await translate.use('en');
      await translate.use(code);
      expect([translate.currentLang, document.documentElement.lang]).toEqual(['ro', 'ro']);
      expect(translate.instant('Închide')).toBe('Închide');
    },
  );

  it('the language chosen last is used, even if the earlier choice finishes loading later', async () => {
    const translate = TestBed.inject(TranslateService);
    // Both calls start before either finishes. The English one waits for an import while the
    // Romanian one needs none, so English arrives when `wanted` is already `ro`, and `use` returns
    // without applying it.
    await Promise.all([translate.use('en'), translate.use('ro')]);
    expect(translate.currentLang).toBe('ro');
  });
});

// A new entry in one of these tables fails here until its Romanian text gets an English one.
// Without this check it would show up in Romanian on an English screen, since `instant` reports
// nothing when a key is missing.
it('the texts that screens take from `model/tables` have English translations', () => {
  // Sample durations in hours, turned into milliseconds below: 0.5 becomes 1,800,000. They are
  // spread from half an hour to over nine days to reach different wordings of the estimate.
  const hours = [0.5, 2, 3, 5, 8, 12, 20, 24, 36, 72, 108, 168, 216, 217];
  const texts = [
    ...DoctorCategories,
    ...PLATFORM_MAIN_TYPES.map(({ type }) => type),
    ...TitleCategories.map(({ id }) => id),
    ...TitlePrefixes.map(({ prefix }) => prefix),
    ...EmotionalStates.map(({ state }) => state),
    ...SupportedInterpretationTypes.flatMap(({ patientExplanation }) => patientExplanation),
    ...MarketingCommunicationOptions.flatMap(({ mainText, secondaryText }) => [
      mainText,
      ...Object.values(secondaryText),
    ]),
    ...[autoDoctor, interpretMedicalTestDoctor, dynamicDoctor].flatMap(({ doctorProfile }) => [
      doctorProfile.firstName,
      doctorProfile.about ?? '',
    ]),
    ...hours.map((hour) => calculateResponseTimeEstimate(hour * 3_600_000, true).human),
  ];
  // Comparing the filtered list with an empty one makes a failure name the texts that lack a
  // translation. An empty translation counts as missing too, just as it does in `instant`.
  expect(texts.filter((text) => !ENGLISH.get(text))).toEqual([]);
});
