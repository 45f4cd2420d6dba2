/**
 * Maps Romanian interface text to English for app installation, permissions, notifications,
 * ratings and problem reports. The Romanian text itself is the key, so its spelling, diacritics,
 * punctuation and trailing spaces must match the place of use exactly; changing a key alone breaks
 * the match. Some entries are pieces of a longer sentence, such as 'Poți furniza numărul de
 * telefon dacă dorești să primești o' and 'notificare prin SMS', and have to read well when
 * joined. Many keys also occur in conversation.ts as separate entries, so an edit here doesn't
 * reach them, and wording may differ, as for 'luni-vineri 11:00-16:00'.
 */
export const companions = {
  'Dorești să instalezi aplicația?': 'Would you like to install the app?',
  'Pentru a accesa facil aplicația Kelvora, apasă pe butonul':
    'To have the Kelvora app close at hand, press the button',
  'ca în imaginea de mai jos. Aceasta se va salva lângă restul aplicațiilor de pe telefonul tău pentru acces facil.':
    'as in the picture below. It will be saved beside the other apps on your phone.',
  'Nu doresc instalare': 'No, thank you',
  'Da, adaugă': 'Yes, add it',
  'Intervalele propuse au trecut. Pentru a stabili altul, scrie-ne la':
    'The proposed times have passed. To agree on another one, write to us at',
  'Acest mesaj poate fi afișat public în profilul doctorului ca testimonial':
    "This message may be shown publicly on the doctor's profile",
  'Alege unul dintre intervalele propuse de către doctor':
    'Pick one of the time slots suggested by the doctor',
  'Alternativ, ne poți contacta pe email/telefon': 'You can also reach us by e-mail or phone',
  'Aprecierea ta': 'Your rating',
  'Access permisiuni': 'Permissions',
  'Ce te-a nemulțumit?': 'What were you not happy with?',
  Confirmă: 'Confirm',
  'Confirmă data pentru consultație': 'Confirm the time of the consultation',
  'Confirmă mesaj de mulțumire': 'Confirm your thank-you message',
  'Contactează asistență clienți': 'Contact customer support',
  'Da, notifică': 'Yes, notify',
  'Dacă ai o problemă cu Kelvora': 'If you have a problem with Kelvora,',
  'Dacă dorești să fii notificat, va trebui să confirmi apăsând pe butonul':
    'To be notified, you will have to confirm by pressing the button',
  'Dacă exista orice fel de problemă cu această întrebare trimite un mesaj către echipa Kelvora.':
    'If there is any problem with this question, send a message to the Kelvora team.',
  'Descrierea problemei': 'Description of the problem',
  'Doctorul nu va putea să îți răspundă, dar dacă dorești un răspuns, folosește butonul pentru întrebare suplimentară':
    'The doctor will not be able to reply; if you would like an answer, use the button for a follow-up question',
  'Dorești să primeşti notificare când doctorul răspunde la întrebare?':
    'Would you like to be notified when the doctor answers your question?',
  'Echipa Kelvora va investiga problema: ': 'The Kelvora team will look into the problem: ',
  'Eroare le trimitere!': 'Could not be sent!',
  'Mesajul a fost trimis': 'The message has been sent',
  'Te rugăm să încerci din nou.': 'Please try again.',
  'Ești mulțumit(ă) de răspuns?': 'Are you happy with the answer?',
  'Ești sigur că vrei să confirmi această dată': 'Are you sure you want to confirm this time',
  'Ex: Nu pot deschide fișierele atașate': 'E.g. I cannot open the attached files',
  Modific: 'Change it',
  'Nu doresc notificare': 'No notification, thank you',
  'Numărul de telefon a fost salvat cu succes. Vei primi un SMS atunci când doctorul va răspunde la întrebare.':
    'Your phone number has been saved. You will get an SMS when the doctor answers your question.',
  'Număr de telefon salvat': 'Phone number saved',
  'Ocazional, în funcție de disponibilitatea doctorului, acest timp poate fi mai lung.':
    "Occasionally it may take longer, depending on the doctor's availability.",
  'Oferă un mesaj de mulțumire doctorului': 'Write the doctor a thank-you message',
  "Pentru a acorda permisiunile necesare, vă rugăm să apăsați butonul 'Allow' ca în poza de mai jos.":
    "To give the necessary permissions, please press the button 'Allow' as in the picture below.",
  'Pentru a acorda permisiunile necesare, vă rugăm să mergeți la Setări (browser) -> Confidențialitate și Securitate -> Setări Site-uri ->':
    'To give the necessary permissions, please go to Settings (browser) -> Privacy and security -> Site settings ->',
  'Pentru a vă putea alătura unei consultații video, trebuie să acordați permisiunea aplicației de a folosi microfonul și camera video.':
    'To join a video consultation, you need to allow the application to use your microphone and camera.',
  'Poți face o sesizare către asistență clineți': 'You can write to customer support about it',
  'Poți furniza numărul de telefon dacă dorești să primești o':
    'You can leave your phone number if you would like an',
  Pseudonim: 'Nickname',
  'Raportează problemă': 'Report a problem',
  'Reîncarcă pagina cu noile permisiuni': 'Reload the page with the new permissions',
  'Te rugăm să NU incluzi detalii medicale sau alte întrebări către doctor':
    'Please do NOT include medical details or further questions to the doctor',
  'Te vom anunța pe email tău când primești răspuns': 'We will tell you by e-mail when you have an answer',
  'Timpul de răspuns estimat este': 'The estimated response time is',
  'asistență clienți': 'customer support',
  'atunci când doctorul va răspunde la': 'when the doctor answers your',
  'ca în imaginea de mai jos': 'as in the picture below',
  'cererea de consultație': 'request for a consultation',
  'lasă un mesaj echipei de': 'leave a message for the team of',
  'luni-vineri 11:00-16:00': 'Monday to Friday 11:00-16:00',
  'necunoscut, deoarece doctorul este ': 'unknown, since the doctor is ',
  'notificare prin SMS': 'SMS notification',
  'program extins': 'extended hours',
  "și să alegeți 'Allow' ca în poza de mai jos.": "and choose 'Allow' as in the picture below.",
  'Înainte să trimiți': 'Before you send it',
  întrebare: 'question',
};
