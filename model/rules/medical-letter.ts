/**
 * Provides the empty form of a medical letter, and recognizes a letter in which nothing but its
 * headings and white space is left.
 */
const headings = [
  'Motivele prezentării:',
  'Istoric medical:',
  'Examen clinic:',
  'Examen paraclinic:',
  'Diagnostic:',
  'Recomandări:',
];

export const medicalLetter = headings.map((heading) => `${heading}\n\n`).join('');

export const isBlankLetter = (text: string): boolean =>
  !headings.reduce((left, heading) => left.replace(heading, ''), text).trim();
