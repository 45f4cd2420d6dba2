/**
 * Supplies general-purpose texts: paging, copying, deleting, loading and the state of the
 * connection. The two messages on a broken connection must not be swapped. The first says nothing
 * was sent, so trying again can't do the work twice; the second leaves open whether the request
 * took effect, so it asks the reader to check the result first. The update notice puts saving
 * before reloading, since a reload can lose unsaved text. 'Înainte' is 'Next' here, as a paging
 * label beside 'Back', 'First' and 'Last'.
 */
export const kit = {
  'Conexiunea cu serverul a fost întreruptă și nu s-a trimis nimic. Încearcă din nou.':
    'The connection to the server was lost and nothing was sent. Please try again.',
  'Conexiunea s-a întrerupt înainte să vină răspunsul. Verifică rezultatul înainte să încerci din nou.':
    'The connection was lost before the answer came. Check the result before you try again.',
  Copiază: 'Copy',
  Înainte: 'Next',
  Înapoi: 'Back',
  Închide: 'Close',
  'Kelvora s-a actualizat între timp. Salvează ce ai scris, apoi reîncarcă pagina.':
    'Kelvora has been updated meanwhile. Save what you have written, then load the page again.',
  Pagini: 'Pages',
  Prima: 'First',
  'Se încarcă ...': 'Loading ...',
  Șterge: 'Delete',
  'Se restabilește conexiunea ...': 'Restoring the connection ...',
  'Fără conexiune. Încearcă altă rețea.': 'No connection. Try another network.',
  Ultima: 'Last',
  'Textul nu a putut fi copiat.': 'The text could not be copied.',
};
