/*
 * Prints documents to PDF and reads their text back through `printedText`, which skips text beyond
 * the page's edges, so a name or row that runs off the page fails the test.
 */
import { expect, test } from 'vitest';
import { DoctorDocumentsSettings } from '../../model/tables/documents';
import { prefilledAct } from './prefilled-act';
import { printedText } from './printed-text';
import { sheetsAsPdf } from './sheet';

const NAME = 'Societatea Civilă Medicală Profesională Doctor Alexandrina Constantinescu Brâncoveanu SRL';

test('a PDF shows long names and long lists in full', async () => {
  const settings = DoctorDocumentsSettings.additionalDocumenForContractSwitchV2ToV3;
  const profile = { firstName: 'Ana', lastName: 'Pop', contract: { legalPerson: { name: NAME } } };
  const [act] = await printedText(prefilledAct(settings, profile as never, new Date(2026, 0, 5, 12)));
  expect(act).toContain(NAME);
  expect(act).toContain('05.01.2026');

  const lines = Array.from({ length: 50 }, (_, index) => [`${index}.`, '#'.repeat(90)] as const);
  const pages = await printedText(sheetsAsPdf('', [{ heading: NAME, lines, note: 'La sfârșit' }]));
  expect(pages.length).toBeGreaterThan(1);
  // The 50 values hold 4500 signs, and their count over all pages shows that none is lost at a row
  // or page break.
  expect(pages.join('').match(/#/g)).toHaveLength(50 * 90);
  expect(pages.at(-1)).toContain('La sfârșit');
});
