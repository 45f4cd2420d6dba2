/**
 * Translates the checkout, then the reasons a price changed before paying, then the reasons a card
 * payment failed. The price notice ends in 'You now pay' to take an amount, and its companion says
 * nothing was sent or paid, so it holds only if the submission stopped before any charge. Many
 * reasons come in opposite pairs, such as 'now free' and 'no longer free', and a swap would
 * misinform the payer. Discount, promo and referral codes are distinct terms to keep apart. The
 * '(2)' separates two otherwise identical declines: without it they would be one key.
 */
export const payment = {
  'a fost aplicat discount de': 'a discount was applied:',
  'a fost aplicată o reducere de': 'a reduction was applied:',
  Adresă: 'Address',
  'Ai folosit deja codul de discount.': 'You have already used the discount code.',
  'Ai un cod promoțional?': 'Got a promo code?',
  Aplică: 'Apply',
  'Aplică creditele': 'Apply the credits',
  'cardul salvat': 'the saved card',
  'Codul de discount a fost aplicat!': 'The discount code was applied!',
  'Codul introdus nu este activ! Contactează doctorul personal pentru mai multe detalii.':
    'This code is not active! Contact your doctor for details.',
  'Codul introdus nu este valid!': 'This code is not valid!',
  'Codul introdus nu este valid! Poti folosi doar coduri generate de doctorul tau!':
    'This code is not valid! You can only use codes made by your doctor!',
  'Procesatorul de plată nu ne-a răspuns încă.': 'The payment processor has not answered yet.',
  'Așteptăm rezultatul plății': 'Waiting for the result of your payment',
  'Codul nu a putut fi verificat.': 'The code could not be checked.',
  'Codul promoțional a fost aplicat!': 'The promo code was applied!',
  'Credite disponibile:': 'Credits available:',
  'Editează carduri salvate': 'Edit saved cards',
  folosind: 'using',
  instant: 'instantly',
  'Nu poti folosi codul de recomandare deoarece ai folosit deja un cod de discount.':
    'You cannot use the referral code, since you have already used a discount code.',
  'Nu poți să-ți folosești propriul cod. Dă-l unui prieten!':
    'You cannot use your own code. Give it to a friend!',
  'Plata se face în siguranță către': 'The payment goes safely to',
  'Plata se va efectua': 'The payment will be made',
  'Plătește cu cardul': 'Pay by card',
  Plătește: 'Pay',
  'Preț de bază întrebare': 'Base price of the question',
  'Preț total': 'Total price',
  'Prețul total al întrebării a fost redus cu': 'The total price of the question was reduced by',
  'Prețul total al întrebării a fost redus la': 'The total price of the question was reduced to',
  prin: 'via',
  Produs: 'Product',
  'Redirectăm către procesatorul de plată': 'We are taking you to the card processor',
  'Salvează detalii plată': 'Save the payment details',
  'Sumar întrebare': 'Question summary',
  Telefon: 'Phone',
  'Trimite gratuit': 'Send for free',
  'Vă rugăm să așteptați un minut ...': 'Please wait a minute ...',

  'Între timp s-a schimbat prețul. Acum ai de plătit': 'The price has changed meanwhile. You now pay',
  'Nu s-a trimis și nu s-a plătit nimic. Apasă din nou dacă ești de acord.':
    'Nothing was sent or paid. Press again if you agree.',
  'Tariful doctorului s-a schimbat.': "The doctor's price has changed.",
  'Prețul interpretării s-a schimbat.': 'The price of the interpretation has changed.',
  'Conversația a expirat, iar prețul redus nu mai este valabil.':
    'The conversation has expired, and the lower price with it.',
  'Extinderea limitei de caractere nu mai este gratuită.': 'The longer text is no longer free.',
  'Extinderea limitei de caractere este acum gratuită.': 'The longer text is now free.',
  'Doctorul răspunde acum gratuit.': 'The doctor now answers free of charge.',
  'Doctorul nu mai răspunde gratuit.': 'The doctor no longer answers free of charge.',
  'Prioritizarea este acum gratuită.': 'The priority is now free.',
  'Prioritizarea nu mai este gratuită.': 'The priority is no longer free.',
  'Prețul imaginilor s-a schimbat.': 'The price of the images has changed.',
  'Prețul videoclipului s-a schimbat.': 'The price of the video has changed.',
  'Doctorul nu mai primește videoclipuri.': 'The doctor takes no videos any more.',
  'Codul promoțional are altă valoare.': 'The promo code is worth something else.',
  'Codul promoțional nu mai este valabil.': 'The promo code is no longer valid.',
  'Codul de discount are altă valoare.': 'The discount code is worth something else.',
  'Codul de discount nu mai este valabil.': 'The discount code is no longer valid.',
  'Creditele tale s-au schimbat.': 'Your credits have changed.',

  // Why a card payment failed
  'Plată neefectuată': 'Not paid',
  'Cardul prezintă un risc': 'The card carries a risk',
  'Numărul cardului este incorect': 'The card number is incorrect',
  'Card blocat': 'Blocked card',
  'Cardul este expirat': 'The card has expired',
  'Fonduri insuficiente': 'Insufficient funds',
  'Număr CVV2 incorect': 'Incorrect CVV2 number',
  'Banca emitentă nu a putut fi contactată (posibil eroare temporară)':
    'The bank that issued the card could not be reached (this may pass)',
  'Suma este incorectă': 'The amount is incorrect',
  'Moneda este incorectă': 'The currency is incorrect',
  'Tranzacția nu este permisă (cardul nu poate fi folosit online)':
    'The transaction is not allowed (the card cannot be used online)',
  'Tranzacția a fost respinsă; nu sunt oferite informații suplimentare pe marginea motivației':
    'The transaction was declined; no further reason is given',
  'Tranzacția a fost respinsă de filtrele antifraudă':
    'The transaction was declined by the antifraud filters',
  'Tranzacția a fost respinsă (încălcare a legii)': 'The transaction was declined (breach of the law)',
  'Tranzacția a fost respinsă; nu sunt oferite informații suplimentare pe marginea motivației (2)':
    'The transaction was declined; no further reason is given (2)',
  'Tranzactia a fost respinsă; autentificare 3D Secure eșuată':
    'The transaction was declined; the 3D Secure authentication failed',
  'Cerere invalidă': 'Invalid request',
  'Nu se poate pre-autoriza decât o tranzacție nouă': 'Only a new transaction can be preauthorised',
  'Nu se poate autoriza decât o tranzacție nouă': 'Only a new transaction can be authorised',
  'Nu se poate anula decât o tranzacție preautorizată': 'Only a preauthorised transaction can be cancelled',
  'Nu se poate postautoriza decât o tranzacție preautorizată':
    'Only a preauthorised transaction can be confirmed',
  'Nu se poate credita decât o tranzacție finalizată': 'Only a completed transaction can be credited',
  'Suma de creditare este mai mică decât suma tranzacției autorizate sau post-autorizate':
    'The credited amount does not match that of the authorised or confirmed transaction',
  'Suma tranzacției de post-autorizare este mai mare decât suma pre-autorizată':
    'The confirmed amount is higher than the preauthorised one',
  'Cerere duplicată': 'Duplicate request',
  'Eroare generală': 'General error',
  'Eroare generică': 'Generic error',
};
