import { PDFDocument } from '@napi-rs/canvas';

/** A4, in points. */
const [WIDTH, HEIGHT, MARGIN] = [595, 842, 50];

/** A page: a heading, and under it what each label stands for. */
export interface Sheet {
  heading: string;
  lines: readonly (readonly [label: string, value?: string])[];
}

export function sheetsAsPdf(title: string, sheets: readonly Sheet[]): Buffer {
  const pdf = new PDFDocument({ title });
  for (const { heading, lines } of sheets) {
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
  }
  return pdf.close();
}
