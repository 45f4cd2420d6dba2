/**
 * Translates the texts of a list of notifications, its empty state and its seen and unseen marks.
 * The marks are shortened to 'New' and 'Seen' where the Romanian spells out the noun. 'Vezi toate'
 * and 'vezi pe toate' are two keys, and the lower-case one reads as the end of a longer sentence,
 * so its English stays lower-case too.
 */
export const notifications = {
  'Aici vei afla când primești un răspuns și ce mai e nou în contul tău.':
    'This is where you learn of answers and of what is new in your account.',
  'Notificare nevizualizată': 'New',
  'Notificare vizualizată': 'Seen',
  'Notificări recente': 'Recent notifications',
  'Notificările tale': 'Your notifications',
  'Nu ai notificări': 'You have no notifications',
  'Vezi toate': 'See all',
  'vezi pe toate': 'see them all',
};
