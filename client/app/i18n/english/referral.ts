/**
 * Gives the English for the Romanian texts about a referral code, its invitation message and its
 * uses.
 */
export const referral = {
  'Codul tău': 'Your code',
  'Copiază mesaj': 'Copy message',
  'Data utilizării': 'Used on',
  'Eroare la initializare cod recomandare.': 'The referral code could not be prepared.',
  'Exemplu mesaj invitație': 'Example invitation',
  'Nicio utilizare a codului momentan ...': 'Nobody has used the code yet ...',
};
