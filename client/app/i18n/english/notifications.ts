export const notifications = {
  Acum: ' ',
  'Notificare nevizualizată': 'New',
  'Notificare vizualizată': 'Seen',
  'Notificări recente': 'Recent notifications',
  'Notificările tale': 'Your notifications',
  'Nu ai notificări': 'You have no notifications',
  'Vezi toate': 'See all',
  'vezi pe toate': 'see them all',
};
