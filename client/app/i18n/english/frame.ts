/**
 * Covers the texts around the pages: menu entries, titles ending in '| Kelvora', the welcome, and
 * the notices for maintenance, lost connection and unknown pages. A title is an entry of its own
 * and isn't composed from the bare word, so 'Pagină invalidă' and 'Pagină invalidă | Kelvora' both
 * need a translation. The two long texts about notification preferences differ in their reader:
 * one speaks to a patient awaiting an answer, the other to a doctor awaiting a question. 'Închide'
 * also occurs in kit and 'Ajutor' in help, with the same English, so change them in both places.
 * The maintenance notice promises about 30 minutes in both languages.
 */
export const frame = {
  'Profil | Kelvora': 'Profile | Kelvora',
  Închide: 'Close',
  'Activează toate notificările': 'Turn on all notifications',
  Ajutor: 'Help',
  'Alege un doctor și scrie o întrebare': 'Pick a doctor and write a question',
  'Bine ai venit pe Kelvora': 'Welcome to Kelvora',
  Continuă: 'Continue',
  Conversații: 'Conversations',
  'Dacă dorești să fii anunțat atunci când doctorul îți răspunde la întrebare, te rugăm să îți actualizezi preferințele legate de modul în care primești notificări':
    'If you want to be told when the doctor answers your question, please update how you wish to receive notifications',
  'Dacă dorești să fii anunțat atunci când pacientul îți adresează o întrebare, te rugăm să îți actualizezi preferințele legate de modul în care primești notificări':
    'If you want to be told when a patient asks you a question, please update how you wish to receive notifications',
  Doctori: 'Doctors',
  'Doctorul meu': 'My doctor',
  'Invită oameni': 'Invite people',
  'Kelvora se află momentan în mentenanță tehnică': 'Kelvora is currently under maintenance',
  'Linkul nu mai este valabil': 'The link is no longer valid',
  Meniu: 'Menu',
  'Ne așteptăm să revenim în aproximativ 30 de minute, vă mulțumim pentru răbdare.':
    'We expect to be back in about 30 minutes. Thank you for your patience.',
  'Ne pare rău, pagina pe care o căutați nu a fost găsită.':
    'Sorry, the page you are looking for was not found.',
  Notificări: 'Notifications',
  'Notificări | Kelvora': 'Notifications | Kelvora',
  'Notificările nu au putut fi activate.': 'The notifications could not be turned on.',
  'Pagina nu a putut fi încărcată. Verifică conexiunea la internet.':
    'The page could not be loaded. Check your internet connection.',
  'Pagină invalidă': 'Invalid page',
  'Pagina următoare se deschide de îndată ce revine conexiunea.':
    'The next page opens as soon as the connection is back.',
  'Pagină invalidă | Kelvora': 'Invalid page | Kelvora',
  nou: 'new',
  'Platformă | Kelvora': 'Platform | Kelvora',
  'Preferințe notificări | Kelvora': 'Notification preferences | Kelvora',
  Profil: 'Profile',
  'Resetare parolă | Kelvora': 'Reset password | Kelvora',
  'Schimbare parolă | Kelvora': 'Change password | Kelvora',
  'Verificare email | Kelvora': 'E-mail verification | Kelvora',
  'Scrie o întrebare medicală pe platforma Kelvora și vei primi un răspuns în cel mai scurt timp':
    'Write a medical question on Kelvora and you will get an answer as soon as possible',
  'Sari la conținut': 'Skip to content',
  Setări: 'Settings',
  'Vă rugăm să verificați adresa URL și să încercați din nou.': 'Please check the URL and try again.',
  'Înapoi la Pagina Principală': 'Back to Homepage',
  'Schimbă limba': 'Change language',
};
