const headings = [
  'Motivele prezentării:',
  'Istoric medical:',
  'Examen clinic:',
  'Examen paraclinic:',
  'Diagnostic:',
  'Recomandări:',
];

/** The template of a medical letter: headings, each followed by an empty line. */
export const medicalLetter = headings.map((heading) => `${heading}\n\n`).join('');

/** Returns true if the text has nothing besides the template's headings. */
export const isBlankLetter = (text: string): boolean =>
  !headings.reduce((left, heading) => left.replace(heading, ''), text).trim();
