/*
 * Replaces one known English refusal with a Romanian text; other reasons pass through unchanged.
 */
import type { PlatformError } from '@model/ddp/messages';

export const duplicateEmailError = 'Adresa de e-mail este deja folosită';

export const reasonOf = ({ reason = '' }: Partial<PlatformError>): string =>
  reason === 'Email already exists.' ? duplicateEmailError : reason;
