/**
 * Gives the English for texts around a list of conversations: its search, its empty states and the
 * status of a question, from waiting to answered or refunded. The Romanian text itself is the key,
 * and english.ts merges these pairs into one map, so an entry is found only by an exact match.
 * Spacing and dots count: one search text ends in a space and three dots, while 'Se caută...' has
 * no space. The minimum of 3 characters is written into both key and value, so a new minimum means
 * a new key as well as a new translation.
 */
export const conversations = {
  'Aici vei găsi întrebările tale și răspunsurile doctorilor.':
    "Your questions and the doctors' answers will be here.",
  'Ai primit răspuns': 'You have an answer',
  'Caută după nume sau subiect, cod de referință ...': 'Search by name or subject, reference code ...',
  'Cod referință': 'Reference code',
  'Conversație nouă': 'New conversation',
  'De la cabinetul virtual': 'From the virtual practice',
  'Eroare la plată': 'Payment error',
  'Introdu cel puțin 3 caractere pentru a căuta': 'Type at least 3 characters to search',
  'Invitat prin codul tău': 'Invited with your code',
  'Momentan nu ai conversații': 'You have no conversations yet',
  'Nu cunoști specialitatea': 'Specialty not known',
  'Nu s-a găsit nicio conversație': 'No conversation found',
  'Pe Kelvora poți pune întrebări text legate de sănătate.':
    'On Kelvora you can ask written questions about your health.',
  'Plată returnată': 'Payment refunded',
  'Răspuns necitit': 'Unread answer',
  'Răspuns rapid de la primul doctor disponibil': 'A quick answer from the first available doctor',
  'Răspunsul tău nu a fost trimis': 'Your answer has not been sent',
  'Se așteaptă răspuns': 'Waiting for an answer',
  'Se caută...': 'Searching...',
  'Vezi ultimul răspuns al doctorului': "See the doctor's last answer",
  'Îți căutăm noi medicul potrivit': 'We are finding the right doctor for you',
  'Încarcă mai multe': 'Load more',
  'Încearcă alt nume, alt subiect sau codul de referință.':
    'Try another name, another subject or the reference code.',
  'Întrebările mele | Kelvora': 'My questions | Kelvora',
};
