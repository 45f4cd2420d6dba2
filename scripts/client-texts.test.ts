/*
 * Tests the search for untranslated texts with a small dictionary and short sources written here,
 * so no client file is read. One checker, built with two exceptions, serves the tests of
 * templates, of TypeScript code and of Romanian screens. Expected problems are compared as whole
 * messages, so their line numbers, wording and order count too. The comparison of several
 * dictionaries has its own test at the end.
 */
import { expect, test } from 'vitest';
import { conflictingTranslations, textChecker } from './client-texts';

/**
 * The last two entries mark the border between present and missing: a single space counts as a
 * translation, an empty string doesn't. "Trimite gratuit" also teaches the checker that "trimite"
 * is a Romanian word, though it has no Romanian letter.
 */
const english = new Map([
  ['Închide', 'Close'],
  ['Trimite gratuit', 'Send for free'],
  ['Acum', ' '],
  ['Copiază', ''],
]);
/**
 * The first exception covers a whole folder, the second just one text in one file.
 */
const check = textChecker(english, [
  { where: 'admin/', why: 'administrators work in Romanian' },
  { where: 'menu.html', text: 'Acasă', why: 'a name' },
]);

// A row holds the end of the test's name, a template, and the expected problems without their file
// and line.
test.each([
  ['nothing if all texts have a translation', `{{ 'Închide' | i18n }} {{ 'Acum' | i18n }}`, []],
  ['a text whose translation is empty', `{{ 'Copiază' | i18n }}`, ['has no English: "Copiază"']],
  ['a text with an extra space at its end', `{{ 'Închide ' | i18n }}`, ['has no English: "Închide "']],
  ['an untranslated part of a text', `{{ name + ('Vechi' | i18n) + '!' }}`, ['has no English: "Vechi"']],
  [
    'an untranslated text that is shown only in some cases',
    `{{ (open ? 'Închide' : other || 'Deschide') | i18n }}`,
    ['has no English: "Deschide"'],
  ],
  [
    'untranslated text joined from parts',
    `{{ 'Trimite ' + 'acum' | i18n }}`,
    ['has no English: "Trimite acum"'],
  ],
  ['an untranslated text in an attribute', `<b [title]="'Zi' | i18n"></b>`, ['has no English: "Zi"']],
  [
    'untranslated texts inside conditions and loops',
    `@if (a) { <i *ngIf="b">{{ 'Unu' | i18n }}</i> } @else { @for (x of y; track x) { {{ 'Doi' | i18n }} } }`,
    ['has no English: "Unu"', 'has no English: "Doi"'],
  ],
  ['Romanian text without the i18n pipe', '<p>Preț: {{ price }}</p>', ['does not go through i18n: "Preț:"']],
  [
    'Romanian words without the i18n pipe, but no names or numbers',
    '<p>Trimite</p><p>Kelvora</p><p>{{ 12 }} €</p>',
    ['does not go through i18n: "Trimite"'],
  ],
  [
    'Romanian text without the i18n pipe in an expression',
    `<p>{{ open ? 'Ascunde întrebarea' : title }}</p>`,
    ['does not go through i18n: "Ascunde întrebarea"'],
  ],
  [
    'a Romanian title without the i18n pipe, but no CSS classes',
    '<kv-modal title="Trimite" class="trimite" />',
    ['does not go through i18n: "Trimite"'],
  ],
  ['Romanian in attributes', '<back-bar heading="Notificări" />', ['does not go through i18n: "Notificări"']],
])('the translation check reports %s', (_, template, problems) => {
  expect(check('some.html', template)).toEqual(problems.map((problem) => `some.html:1 ${problem}`));
});

test('the translation check finds untranslated texts in inline templates and in code', () => {
  const source = `
    @Component({
      template: \`
        <p>Ștearsă</p>
      \`,
    })
    class Some {
      title = this.translate.instant(this.isNew ? 'Nouă' : 'Închide');
      name = 'Întrebare';
      rules = { accepted: 'imagini și video', kind: 'document' };
      error = new PlatformError('too-late', 'Prea târziu');
      send = userAction(async () => this.call('x'), 'Întrebarea nu a plecat.');
      choice = optimisticValue(() => 1, this.isNew ? 'Nu s-a păstrat.' : 'Închide');
      constructor() {
        this.helpers.setMetaTags('Pagină | Kelvora', title);
      }
    }`;
  expect(check('some.ts', source)).toEqual([
    'some.ts:4 does not go through i18n: "Ștearsă"',
    'some.ts:8 has no English: "Nouă"',
    'some.ts:10 has no English: "imagini și video"',
    'some.ts:11 has no English: "Prea târziu"',
    'some.ts:12 has no English: "Întrebarea nu a plecat."',
    'some.ts:13 has no English: "Nu s-a păstrat."',
    'some.ts:15 has no English: "Pagină | Kelvora"',
  ]);
});

test('the translation check ignores plain Romanian text on screens that exist only in Romanian', () => {
  // "Știri" is recognised by its first letter, and "Zi" is checked because it goes through the
  // pipe. The folder's exception silences the two plain texts, but not the piped one.
  const template = `<p>Acasă</p><p>Știri</p><p>{{ 'Zi' | i18n }}</p>`;
  expect(check('admin/some.html', template)).toEqual(['admin/some.html:1 has no English: "Zi"']);
  expect(check('menu.html', template)).toEqual([
    'menu.html:1 does not go through i18n: "Știri"',
    'menu.html:1 has no English: "Zi"',
  ]);
});

test('a text with different translations in two dictionaries is reported', () => {
  // Repeating the same translation is allowed; just the third dictionary disagrees with the first.
  const dictionaries = [{ Preț: 'Price' }, { Preț: 'Price' }, { Preț: 'Cost' }];
  expect(conflictingTranslations(dictionaries)).toEqual(['"Preț" is both "Price" and "Cost" in English']);
});
