/*
 * Explains refused social logins in error toasts. A refusal is recognised either from an error
 * object, through `refusalOf`, or from a query parameter of the current page, through
 * `explainRefusedLogins`. The function built by `socialLoginErrorToast` turns it into a translated
 * text.
 */
import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import type { PlatformError } from '@model/ddp/messages';
import { SUPPORT_EMAIL } from '@model/deployment';

/** URL parameters of the login and sign-up pages, which explain why a social login was refused. */
export type Refusal = 'agreementError' | 'drServiceLoginError' | 'nameError';

const TIME_TO_READ = 20_000;

/**
 * The first two cases are recognised by `error`, the last by `reason`. Other errors give
 * undefined, so the caller needs a text of its own for them.
 */
export function refusalOf({ error, reason }: PlatformError): Refusal | undefined {
  if (error === 'Dr login forbidden') return 'drServiceLoginError';
  if (error === 'Missing name field') return 'nameError';
  return reason === 'Social Login. Terms Agreement Error.' ? 'agreementError' : undefined;
}

/**
 * Call it in an injection context; the function it returns can run later, outside one.
 */
export function socialLoginErrorToast(): (refusal: Refusal) => void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const textOf = (refusal: Refusal): string => {
    switch (refusal) {
      case 'agreementError':
        return translate.instant(
          'Pentru a te putea autentifica cu Google sau Facebook, trebuie ca mai întâi să accepți termenii și condițiile Kelvora.',
        );
      case 'drServiceLoginError':
        return translate.instant('Adresa de e-mail este deja folosită');
      case 'nameError':
        return `${translate.instant('A apărut o eroare la autentificare. Dacă eroarea persistă vă rugam să contactați echipa Kelvora la')} ${SUPPORT_EMAIL}`;
    }
  };
  return (refusal) =>
    toasts.error(textOf(refusal), translate.instant('Eroare autentificare'), { timeOut: TIME_TO_READ });
}

/**
 * Needs an injection context too. Only the presence of a parameter counts, so an empty
 * `?nameError=` also shows its toast.
 */
export function explainRefusedLogins(...refusals: Refusal[]): void {
  const showError = socialLoginErrorToast();
  inject(ActivatedRoute)
    .queryParamMap.pipe(takeUntilDestroyed())
    .subscribe((query) => refusals.filter((refusal) => query.has(refusal)).forEach(showError));
}
