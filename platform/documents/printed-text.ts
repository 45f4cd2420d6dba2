import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs';
import type { TextItem } from 'pdfjs-dist/types/src/display/api';

/** Returns the text on each page of a PDF document, without text beyond the page's edges. For tests only. */
export async function printedText(pdf: Buffer): Promise<string[]> {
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
