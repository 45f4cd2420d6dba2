const headings = [
  'Motivele prezentării:',
  'Istoric medical:',
  'Examen clinic:',
  'Examen paraclinic:',
  'Diagnostic:',
  'Recomandări:',
];

/** The headings of a medical letter, with room for what comes under each. */
export const medicalLetter = headings.map((heading) => `${heading}\n\n`).join('');

/** Nothing stands under any of the headings, as far as they are there. */
export const isBlankLetter = (text: string): boolean =>
  !headings.reduce((left, heading) => left.replace(heading, ''), text).trim();
