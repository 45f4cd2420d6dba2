import { expect, test } from 'vitest';
import { conflictingTranslations, textChecker } from './client-texts';

const english = new Map([
  ['Închide', 'Close'],
  ['Trimite gratuit', 'Send for free'],
  ['Acum', ' '],
  ['Copiază', ''],
]);
const check = textChecker(english, [
  { where: 'admin/', why: 'administrators work in Romanian' },
  { where: 'menu.html', text: 'Acasă', why: 'a name' },
]);

test.each([
  [`{{ 'Închide' | i18n }} {{ 'Acum' | i18n }}`, []],
  [`{{ 'Copiază' | i18n }}`, ['has no English: "Copiază"']],
  [`{{ 'Închide ' | i18n }}`, ['has no English: "Închide "']],
  [`{{ name + ('Vechi' | i18n) + '!' }}`, ['has no English: "Vechi"']],
  [`{{ (open ? 'Închide' : other || 'Deschide') | i18n }}`, ['has no English: "Deschide"']],
  [`{{ 'Trimite ' + 'acum' | i18n }}`, ['has no English: "Trimite acum"']],
  [`<b [title]="'Zi' | i18n"></b>`, ['has no English: "Zi"']],
  [
    `@if (a) { <i *ngIf="b">{{ 'Unu' | i18n }}</i> } @else { @for (x of y; track x) { {{ 'Doi' | i18n }} } }`,
    ['has no English: "Unu"', 'has no English: "Doi"'],
  ],
  ['<p>Preț: {{ price }}</p>', ['does not go through i18n: "Preț:"']],
  ['<p>Trimite</p><p>Kelvora</p><p>{{ 12 }} €</p>', ['does not go through i18n: "Trimite"']],
  [`<p>{{ open ? 'Ascunde întrebarea' : title }}</p>`, ['does not go through i18n: "Ascunde întrebarea"']],
  ['<kv-modal title="Trimite" class="trimite" />', ['does not go through i18n: "Trimite"']],
  ['<back-bar heading="Notificări" />', ['does not go through i18n: "Notificări"']],
])('the check reports exactly the untranslated texts in the template %s', (template, problems) => {
  expect(check('some.html', template)).toEqual(problems.map((problem) => `some.html:1 ${problem}`));
});

test('missing translations are found in inline templates and in code', () => {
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

test('in files that are always in Romanian, only texts passed to the i18n pipe need a translation', () => {
  const template = `<p>Acasă</p><p>Știri</p><p>{{ 'Zi' | i18n }}</p>`;
  expect(check('admin/some.html', template)).toEqual(['admin/some.html:1 has no English: "Zi"']);
  expect(check('menu.html', template)).toEqual([
    'menu.html:1 does not go through i18n: "Știri"',
    'menu.html:1 has no English: "Zi"',
  ]);
});

test('a text with different translations in two dictionaries is reported', () => {
  const dictionaries = [{ Preț: 'Price' }, { Preț: 'Price' }, { Preț: 'Cost' }];
  expect(conflictingTranslations(dictionaries)).toEqual(['"Preț" is both "Price" and "Cost" in English']);
});
