/**
 * Gives the English for a patient's own account: profile, saved card, and inviting people with a
 * referral code. The invitation is split around an amount: 'get a discount of', then the figure,
 * then 'at the first use.', so neither half can be reworded alone. The hint about the code states
 * its condition, at least one question sent to a doctor, and the note on the name promises use on
 * invoices only. Both have to keep agreeing with what the product does. 'Delete card' is quoted
 * word for word in an answer in help.
 */
export const patientAccount = {
  'Aici vei primi notificări pentru evenimente importante':
    'This is where you will receive notifications for important events',
  'Cardul nu a putut fi șters.': 'The card could not be deleted.',
  'Editare profil | Kelvora': 'Edit profile | Kelvora',
  Invitați: 'Invited people',
  'Invită oameni | Kelvora': 'Invite people | Kelvora',
  'Metoda de plată curentă': 'Current payment method',
  'Momentan nu ai niciun card salvat': 'You have no saved card at the moment',
  'Numele va fi folosit doar pentru facturare și NU va fi afișat public':
    'Your name is used on invoices only and is NOT shown publicly',
  'Pentru a genera un cod de recomandare trebuie să trimiți cel puțin o întrebare unui doctor':
    'To get a referral code you need to have sent at least one question to a doctor',
  'Portofel | Kelvora': 'Wallet | Kelvora',
  'Trimite codul de mai jos iar invitații tăi vor primi o reducere de':
    'Pass on the code below and the people you invite get a discount of',
  'la prima utilizare.': 'at the first use.',
  'Șterge card': 'Delete card',
};
