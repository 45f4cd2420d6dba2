/**
 * Pairs the Romanian texts about a user's profile, phone number and notification preferences with
 * their English. `TranslateService.instant` looks a text up by its whole Romanian wording, so a
 * key has to match to the letter, with case, diacritics and punctuation; a text that finds no key
 * stays Romanian on the screen. This table is not in the list of `start.ts`, so it takes no part
 * in the smaller dictionary that is loaded first. The entries after the blank line also stand in
 * `records.ts` with the same English, so a new wording has to be made in both places to stay the
 * same.
 */
export const profile = {
  '(estimat)': '(estimated)',
  Actualizează: 'Update',
  Activitate: 'Activity',
  'Am ajutat': "I've helped",
  Da: 'Yes',
  'E-mail': 'E-mail',
  'Editare profil': 'Edit profile',
  Engleză: 'English',
  'Este necesar să ai un numar de telefon setat în câmpul de sus dacă dorești să activezi opțiunea SMS.':
    'You need a phone number in the field above before you can turn on SMS.',
  'Formatul numărului de telefon nu este valid': 'The phone number is not valid',
  'Invită pacienți': 'Invite patients',
  Nu: 'No',
  'Număr de telefon actualizat': 'Phone number updated',
  'Numărul de telefon a fost actualizat cu succes': 'Your phone number has been updated',
  'Numărul de telefon personal': 'Your phone number',
  'Numărul de telefon nu a putut fi salvat.': 'The phone number could not be saved.',
  'Pentru notificări prin SMS': 'For SMS notifications',
  'Pentru notificări prin e-mail': 'For notifications by e-mail',
  Portofel: 'Wallet',
  'Preferințe notificări': 'Notification preferences',
  'Preferințele nu au putut fi salvate.': 'The preferences could not be saved.',
  'Profilul nu a putut fi salvat.': 'The profile could not be saved.',
  'Profilul tău Kelvora': 'Your Kelvora profile',
  Recomandat: 'Recommended',
  Română: 'Romanian',
  SMS: 'SMS',
  'Setări generale': 'General settings',
  Telefon: 'Phone',
  Testimoniale: 'Testimonials',
  'Timp de răspuns': 'Response time',
  'Toate notificările': 'All notifications',
  'Utilizatori mulțumiți': 'Satisfied users',
  'Vei beneficia de experiența completă Kelvora': 'You get the full Kelvora experience',
  invitați: 'invitees',
  om: 'person',
  'În plus față de notificările de tip push din aplicație, poți alege să primești notificări și prin e-mail sau SMS':
    'Besides the push notifications of the app, you can choose to be notified by e-mail or SMS too',

  'Notificări întrebări de tipul "Primul doctor disponibil"':
    'Notifications of "First available doctor" questions',
  'Vei fi anunțat atunci când ți se adresează o întrebare de tipul "Primul doctor disponibil"':
    'You will be notified when you are sent a "First available doctor" question',
  'Informații activitate cont': 'Account activity',
  'Vei fi anunțat atunci când doctorul îți răspunde la întrebare':
    'You will be notified when the doctor answers your question',
  'Vei fi anunțat atunci când ți se adresează o întrebare':
    'You will be notified when you are sent a question',
  'Informații utile, știri și promoții': 'Useful information, news and offers',
  'Te vom ține la curent cu informații utile, știri și promoții legate de platforma Kelvora':
    'We will keep you up to date with useful information, news and offers about the Kelvora platform',
};
