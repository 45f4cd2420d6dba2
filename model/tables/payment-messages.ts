/*
 * Translates the numeric result codes of a payment into Romanian messages for display. The codes
 * come from `MobilpayErrorCode`, apart from one that is written as a number, and a plain lookup by
 * code is all the table offers.
 */
import { MobilpayErrorCode } from './payment-results';

/**
 * `Partial` makes the compiler treat a lookup as possibly undefined, so callers need a fallback
 * for codes without an entry. Object keys are strings at runtime, yet a lookup by number works:
 * `MobilpayErrorMessages[39]` finds the 3D Secure text. `TRANSACTION_DECLINED_` and
 * `TRANSACTION_DECLINED` are two separate codes whose names differ only in the last underscore;
 * the "(2)" at the end of the second text is what tells them apart on screen.
 */
export const MobilpayErrorMessages: Partial<Record<number, string>> = {
  [MobilpayErrorCode.PENDING]: 'Plată neefectuată',
  [MobilpayErrorCode.APPROVED]: 'Plata a fost acceptată',
  [MobilpayErrorCode.CARD_HAS_A_RISK]: 'Cardul prezintă un risc',
  [MobilpayErrorCode.CARD_NUMBER_IS_INCORRECT]: 'Numărul cardului este incorect',
  [MobilpayErrorCode.CLOSED_CARD]: 'Card blocat',
  [MobilpayErrorCode.CARD_IS_EXPIRED]: 'Cardul este expirat',
  [MobilpayErrorCode.INSUFFICIENT_FUNDS]: 'Fonduri insuficiente',
  [MobilpayErrorCode.CVV2_CODE_INCORRECT]: 'Număr CVV2 incorect',
  [MobilpayErrorCode.ISSUER_IS_UNAVAILABLE]:
    'Banca emitentă nu a putut fi contactată (posibil eroare temporară)',
  [MobilpayErrorCode.AMOUNT_IS_INCORRECT]: 'Suma este incorectă',
  [MobilpayErrorCode.CURRENCY_IS_INCORRECT]: 'Moneda este incorectă',
  [MobilpayErrorCode.TRANSACTION_NOT_PERMITTED_TO_CARDHOLDER]:
    'Tranzacția nu este permisă (cardul nu poate fi folosit online)',
  [MobilpayErrorCode.TRANSACTION_DECLINED_]:
    'Tranzacția a fost respinsă; nu sunt oferite informații suplimentare pe marginea motivației',
  [MobilpayErrorCode.TRANSACTION_REJECTED_BY_ANTIFRAUD_FILTERS]:
    'Tranzacția a fost respinsă de filtrele antifraudă',
  [MobilpayErrorCode.TRANSACTION_DECLINED_BREAKING_THE_LAW]: 'Tranzacția a fost respinsă (încălcare a legii)',
  [MobilpayErrorCode.TRANSACTION_DECLINED]:
    'Tranzacția a fost respinsă; nu sunt oferite informații suplimentare pe marginea motivației (2)',
  39: 'Tranzactia a fost respinsă; autentificare 3D Secure eșuată',
  [MobilpayErrorCode.INVALID_REQUEST]: 'Cerere invalidă',
  [MobilpayErrorCode.DUPLICATE_PREAUTH]: 'Nu se poate pre-autoriza decât o tranzacție nouă',
  [MobilpayErrorCode.DUPLICATE_AUTH]: 'Nu se poate autoriza decât o tranzacție nouă',
  [MobilpayErrorCode.YOU_CAN_ONLY_CANCEL_A_PREAUTH_ORDER]:
    'Nu se poate anula decât o tranzacție preautorizată',
  [MobilpayErrorCode.YOU_CAN_ONLY_CONFIRM_A_PREAUTH_ORDER]:
    'Nu se poate postautoriza decât o tranzacție preautorizată',
  [MobilpayErrorCode.YOU_CAN_ONLY_CREDIT_A_CONFIRMED_ORDER]:
    'Nu se poate credita decât o tranzacție finalizată',
  [MobilpayErrorCode.CREDIT_AMOUNT_IS_HIGHER_THAN_AUTH_AMOUNT]:
    'Suma de creditare este mai mică decât suma tranzacției autorizate sau post-autorizate',
  [MobilpayErrorCode.CAPTURE_AMOUNT_IS_HIGHER_THAN_PREAUTH_AMOUNT]:
    'Suma tranzacției de post-autorizare este mai mare decât suma pre-autorizată',
  [MobilpayErrorCode.DUPLICATE_REQUEST]: 'Cerere duplicată',
  [MobilpayErrorCode.GENERIC_ERROR]: 'Eroare generală',
  [MobilpayErrorCode.MANUAL_PAYMENT]: 'Plată manuală',
  [MobilpayErrorCode.PAYMENT_REFUNDED]: 'Plată returnată',
};
