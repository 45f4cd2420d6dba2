/**
 * Holds the English for messages about form input, for the question asked before unsaved text is
 * dropped, and for a clash with something saved meanwhile. The texts of that question depend on
 * each other: 'It has not been saved or sent' has no noun of its own and leans on 'Discard what
 * you have written?' before it. 'Înapoi la text' becomes 'Keep writing', so that the two choices
 * read as opposites. The limits are part of the wording: with two decimals at most, 12.34 fits and
 * 12.345 doesn't, and a password needs 6 characters.
 */
export const forms = {
  'Adresa de e-mail nu este validă': 'The e-mail address is not valid',
  'Ai atins limita de caractere': 'You have reached the character limit',
  'Câmp obligatoriu': 'Required field',
  'Textul este prea lung.': 'The text is too long.',
  'Lungimea parolei trebuie să fie de minim 6 caractere': 'Password should be at least 6 characters long',
  Modifică: 'Edit',
  'Renunți la ce ai scris?': 'Discard what you have written?',
  Renunță: 'Discard',
  'Înapoi la text': 'Keep writing',
  'Textul nu a fost salvat sau trimis, și se pierde dacă închizi fereastra.':
    'It has not been saved or sent, and will be lost if you close this window.',
  'Trebuie să fie un număr': 'It must be a number',
  'Cel mult două zecimale': 'Two decimals at most',
  'Între timp s-a salvat aici altceva:': 'Meanwhile something else was saved here:',
  'Contează ce scrii tu.': 'What you write is what counts.',
};
