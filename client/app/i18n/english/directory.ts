/**
 * Pairs Romanian texts with English ones for searching, browsing and reordering doctors, including
 * the messages for a failed load or a failed reorder. 'Niciun rezultat' and 'Niciun rezultat
 * pentru' are separate keys, since a property lookup takes the whole string and not its beginning.
 * The second stops at "for" and has no trailing space in either language, so both the search term
 * and the gap before it have to come from whoever shows it. The two failure messages end by
 * inviting another try, which suits actions that can be repeated.
 */
export const directory = {
  'Afișează mai multe': 'Show more',
  'Caută doctori după specializare sau nume': 'Search doctors by specialty or name',
  'Căutări recente': 'Recent searches',
  'Doctorii nu au putut fi încărcați. Încearcă din nou.':
    'The doctors could not be loaded. Please try again.',
  'Întreabă un doctor | Kelvora': 'Ask a doctor | Kelvora',
  'Încearcă din nou': 'Try again',
  Medici: 'Doctors',
  'Mută mai jos': 'Move down',
  'Mută mai sus': 'Move up',
  'Niciun rezultat': 'No results',
  'Niciun rezultat pentru': 'No results for',
  'Ordinea nu a putut fi schimbată. Încearcă din nou.': 'The order could not be changed. Please try again.',
  'Ordonează doctorii': 'Sort the doctors',
  'Specialități medicale': 'Medical specialties',
  'Vizualizează profilele doctorilor de pe platforma Kelvora': 'See the profiles of the doctors on Kelvora',
  'Șterge căutarea': 'Clear the search',
};
