import type { PlatformError } from '@model/ddp/messages';

export const duplicateEmailError = 'Adresa de e-mail este deja folosită';

/** Why the server gave no account to an address, as users are told. */
export const reasonOf = ({ reason = '' }: Partial<PlatformError>): string =>
  reason === 'Email already exists.' ? duplicateEmailError : reason;
