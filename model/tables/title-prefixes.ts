/**
 * Pairs the abbreviation of each academic title, as `id`, with its full Romanian wording, as
 * `prefix`.
 */
export interface TitlePrefix {
  id: string;
  prefix: string;
}

export const TitlePrefixes: TitlePrefix[] = [
  { id: 'Acad.', prefix: 'Academician' },
  { id: 'Asist.univ.', prefix: 'Asistent universitar' },
  { id: 'Conf.', prefix: 'Conferențiar' },
  { id: 'Lect.', prefix: 'Lector' },
  { id: 'Dr.doc.', prefix: 'Doctor docent' },
];
