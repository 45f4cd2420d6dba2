import { PDFDocument } from '@napi-rs/canvas';

/** A4, in points. */
const [WIDTH, HEIGHT, MARGIN] = [595, 842, 50];

export type SheetLine = readonly [label: string, value?: string];

/** A page in PDF: a heading, and under it what each label stands for. */
export function sheet(title: string, heading: string, lines: readonly SheetLine[]): Buffer {
  const pdf = new PDFDocument({ title });
  const page = pdf.beginPage(WIDTH, HEIGHT);
  page.font = '24px sans-serif';
  page.fillText(heading, MARGIN, MARGIN + 24, WIDTH - 2 * MARGIN);
  page.font = '12px sans-serif';
  lines.forEach(([label, value = ''], index) => {
    const y = MARGIN + 65 + index * 20;
    page.fillText(label, MARGIN, y);
    page.fillText(value, MARGIN + 130, y);
  });
  pdf.endPage();
  return pdf.close();
}
