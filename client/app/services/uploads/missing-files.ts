/*
 * Builds a function that shows a translated warning toast. The builder needs an injection context
 * for `inject`, but the function it returns can be called outside one.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';

export function missingFilesNotice(): () => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  return () =>
    toasts.warning(
      translate.instant(
        'Unele fișiere atașate nu au ajuns la noi sau nu mai există. Te rugăm să le încarci din nou.',
      ),
      undefined,
      { timeOut: 20_000 },
    );
}
