/*
 * Words a payment result code; a missing one becomes NaN, since 0 is itself a known code.
 */
import { Pipe, PipeTransform } from '@angular/core';
import { MobilpayErrorMessages } from '@model/tables/payment-messages';

@Pipe({ name: 'displayPaymentError' })
export class DisplayPaymenErrorPipe implements PipeTransform {
  transform(code: number | null | undefined): string {
    return MobilpayErrorMessages[code ?? NaN] ?? 'Eroare generică';
  }
}
