/*
 * Maps the error keys of the practice form's validators, grouped by kind of field, to the Romanian
 * text for each. The numeric limits come from the same constants that the validators use, so rule
 * and message change together.
 */
import {
  MAX_PRACTICE_PRICE,
  MAX_CONSULTATION_MINUTES,
  MIN_CONSULTATION_MINUTES,
} from '@model/tables/practice';

const REQUIRED = 'Câmpul este obligatoriu';

export const practiceErrors = {
  username: {
    required: REQUIRED,
    pattern: 'Trebuie să conțină doar litere mici, numere, sau punct',
    minlength: 'Trebuie să conțină minim 3 caractere',
    usernametaken: 'Acest nume de utilizator este folosit deja de alt doctor',
  },
  description: { required: REQUIRED },
  price: {
    required: REQUIRED,
    min: 'Trebuie să conțină o valoare mai mare sau egală cu zero',
    max: `Trebuie să conțină o valoare mai mică sau egală cu ${MAX_PRACTICE_PRICE}`,
  },
  duration: {
    min: `Trebuie să conțină o valoare mai mare sau egală cu ${MIN_CONSULTATION_MINUTES}`,
    max: `Trebuie să conțină o valoare mai mică sau egală cu ${MAX_CONSULTATION_MINUTES}`,
  },
};
