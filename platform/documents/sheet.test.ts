import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import type { TextItem } from 'pdfjs-dist/types/src/display/api';
import { expect, test } from 'vitest';
import { DoctorDocumentsSettings } from '../../model/tables/documents';
import { prefilledAct } from './prefilled-act';
import { sheetsAsPdf } from './sheet';

const NAME = 'Societatea Civilă Medicală Profesională Doctor Alexandrina Constantinescu Brâncoveanu SRL';

async function printed(pdf: Buffer): Promise<string[]> {
  const document = await getDocument({ data: new Uint8Array(pdf), verbosity: 0 }).promise;
  const pages = [];
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number);
    const [, , width, height] = page.view as [number, number, number, number];
    const items = (await page.getTextContent()).items as TextItem[];
    const inside = items.filter(({ transform, width: long }) => {
      const [x, y] = transform.slice(4) as [number, number];
      return x >= 0 && x + long <= width && y >= 0 && y <= height;
    });
    pages.push(
      inside
        .map(({ str }) => str)
        .join(' ')
        .replace(/\s+/g, ' '),
    );
  }
  return pages;
}

test('a PDF shows long names and long lists in full', async () => {
  const settings = DoctorDocumentsSettings.additionalDocumenForContractSwitchV2ToV3;
  const profile = { firstName: 'Ana', lastName: 'Pop', contract: { legalPerson: { name: NAME } } };
  const [act] = await printed(prefilledAct(settings, profile as never, new Date(2026, 0, 5, 12)));
  expect(act).toContain(NAME);
  expect(act).toContain('05.01.2026');

  const lines = Array.from({ length: 50 }, (_, index) => [`${index}.`, '#'.repeat(90)] as const);
  const pages = await printed(sheetsAsPdf('', [{ heading: NAME, lines, note: 'La sfârșit' }]));
  expect(pages.length).toBeGreaterThan(1);
  expect(pages.join('').match(/#/g)).toHaveLength(50 * 90);
  expect(pages.at(-1)).toContain('La sfârșit');
});
