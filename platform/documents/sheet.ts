/*
 * Lays out headings, labelled lines and notes as A4 pages of a PDF. `sheetsAsPdf` begins a new
 * page for each sheet, and its inner `write` splits the texts into rows with `wrapped` and draws
 * them below what is already there. The current page and the height `y` are shared by all calls of
 * `write`, so the calls must follow the order on paper.
 */
import { PDFDocument } from '@napi-rs/canvas';

/** Size and margin of an A4 page, in points. */
const [WIDTH, HEIGHT, MARGIN] = [595, 842, 50];
const LABEL_WIDTH = 130;

export interface Sheet {
  heading: string;
  lines: readonly (readonly [label: string, value?: string])[];
  note?: string;
}

/** Splits a text into rows that fit. A word that is longer than a row is broken. */
export function wrapped(text: string, fits: (row: string) => boolean): string[] {
  const rows = [''];
  for (const word of text.split(/\s+/)) {
    const longer = `${rows.at(-1)} ${word}`.trim();
    if (fits(longer)) {
      rows[rows.length - 1] = longer;
      continue;
    }
    if (rows.at(-1)) rows.push('');
    for (const sign of word) {
      // An empty row takes a sign even if it doesn't fit, so no row is left empty before a very
      // wide sign.
      if (rows.at(-1) && !fits(rows.at(-1) + sign)) rows.push('');
      rows[rows.length - 1] += sign;
    }
  }
  return rows;
}

export function sheetsAsPdf(title: string, sheets: readonly Sheet[]): Buffer {
  const pdf = new PDFDocument({ title });
  for (const { heading, lines, note = '' } of sheets) {
    let page = pdf.beginPage(WIDTH, HEIGHT);
    let y = MARGIN;
    const write = (size: number, texts: readonly [label: string, value?: string], gap: number) => {
      const font = `${size}px sans-serif`;
      page.font = font;
      const columns = texts.map((text = '', column) => {
        const width = WIDTH - 2 * MARGIN;
        // Of the 495 points between the margins, a label gets 120 and its value 365.
        const room = texts.length === 1 ? width : column ? width - LABEL_WIDTH : LABEL_WIDTH - 10;
        return wrapped(text, (row) => page.measureText(row).width <= room);
      });
      const count = Math.max(...columns.map((rows) => rows.length));
      for (let row = 0; row < count; row++) {
        // `y` is the baseline: a value of three rows in size 12 moves it by 20, 15 and 15 points.
        y += row ? size * 1.25 : gap;
        if (y > HEIGHT - MARGIN) {
          pdf.endPage();
          page = pdf.beginPage(WIDTH, HEIGHT);
          page.font = font;
          y = MARGIN + size;
        }
        columns.forEach((rows, column) => page.fillText(rows[row] ?? '', MARGIN + column * LABEL_WIDTH, y));
      }
    };
    write(24, [heading], 24);
    y += 21;
    lines.forEach(([label, value = '']) => write(12, [label, value], 20));
    if (note) write(10, [note], 40);
    pdf.endPage();
  }
  return pdf.close();
}
