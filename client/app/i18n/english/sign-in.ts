export const signIn = {
  'A apărut o eroare la autentificare. Dacă eroarea persistă vă rugam să contactați echipa Kelvora la':
    'There was an error while signing in. If it persists, please contact the Kelvora team at',
  'Acceptă și continuă': 'Accept and continue',
  'Aceste informații au fost furnizate de': 'This information was provided by',
  'Adresa de e-mail este deja folosită': 'The e-mail address is already in use',
  'Adresa de e-mail este obligatorie': 'The e-mail address is required',
  'Adresă de e-mail': 'E-mail address',
  'Asigură-te că se potrivește cu numele de pe actul tău de identitate.':
    'Make sure it matches the name on your identity card.',
  'Autentificarea a fost întreruptă. Încearcă din nou.': 'Signing in was interrupted. Please try again.',
  'Bine ai revenit': 'Welcome back',
  'Browserul a blocat fereastra de autentificare. Încearcă din nou.':
    'The browser blocked the sign-in window. Please try again.',
  'Conectează-te': 'Log in',
  'Conectează-te sau înscrie-te': 'Log in or sign up',
  Continuă: 'Continue',
  'Continuă cu Apple': 'Continue with Apple',
  'Continuă cu Facebook': 'Continue with Facebook',
  'Continuă cu Google': 'Continue with Google',
  'Creează un cont nou pe Kelvora': 'Create a new account on Kelvora',
  'Eroare autentificare': 'Sign-in error',
  'Există erori în formular': 'There are errors in the form',
  'Folosește un alt cont': 'Use another account',
  'Kelvora îți va trimite mesaje atunci când doctorul va răspunde la întrebări, oferte dedicate membrilor, e-mailuri de marketing și notificări push. Te poți dezabona oricând din preferințele de notificări.':
    'Kelvora will send you messages when the doctor answers your questions, offers for members, marketing e-mails and push notifications. You can unsubscribe at any time in the notification preferences.',
  'Login | Kelvora': 'Login | Kelvora',
  'NU doresc să fiu notificat atunci când doctorul îmi răspunde la întrebari și NU doresc să primesc oferte și noutăți.':
    'I do NOT want to be notified when the doctor answers my questions and I do NOT want to receive offers and news.',
  'Nu am putut verifica adresa de e-mail. Încearcă din nou.':
    'We could not check the e-mail address. Please try again.',
  'Nu ești tu?': 'Not you?',
  'Nume de familie': 'Last name',
  'Numele de familie este obligatoriu': 'The last name is required',
  'Numele nu a fost transmis': 'Your name was not provided',
  'Parola nu este corectă': 'The password is not correct',
  Parolă: 'Password',
  'Pentru a te putea autentifica cu Google sau Facebook, trebuie ca mai întâi să accepți termenii și condițiile Kelvora.':
    'To sign in with Google or Facebook, you first need to accept the Kelvora terms and conditions.',
  Prenume: 'First name',
  'Prenumele este obligatoriu': 'The first name is required',
  'Selectând butonul': 'By selecting the button',
  'Sesiunea a expirat! Trebuie să vă autentificați pentru a accesa pagina':
    'The session has expired! You need to log in to open the page',
  'Te poți autentifica pe Kelvora cu ajutorul credențialelor tale sau direct, prin Facebook sau Google':
    'Log in to Kelvora with your e-mail address and password, or directly with Facebook or Google',
  'Te-ai conectat la contul tău': 'You are now logged in to your account',
  'Trebuie să introduci adresa de e-mail': 'You need to enter the e-mail address',
  'Trebuie să introduci parola': 'You need to enter the password',
  'Utilizatorul nu are parola setată': 'The user has no password set',
  'Utilizatorul nu există': 'The user does not exist',
  sau: 'or',
  'sunt de acord cu': 'I agree with',
  'Înregistrare | Kelvora': 'Sign up | Kelvora',
  'Înregistrarea a expirat. Încearcă din nou': 'The sign-up has expired. Please try again',
  'Îți vom trimite prin e-mail confirmările și notificările.':
    'We will send you confirmations and notifications by e-mail.',
  'și confirm': 'and confirm',
};
