import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { SUPPORT_EMAIL } from '@model/deployment';

type Reason = 'agreementError' | 'drServiceLoginError' | 'nameError';

const TIME_TO_READ = 20_000;

/** Explains on a sign-in page why a social login was refused: the address brings the reason. */
export function explainRefusedLogins(...reasons: Reason[]): void {
  const toasts = inject(Toasts);
  const translate = inject(TranslateService);
  const textOf = (reason: Reason): string => {
    switch (reason) {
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

  inject(ActivatedRoute)
    .queryParamMap.pipe(takeUntilDestroyed())
    .subscribe((query) => {
      for (const reason of reasons) {
        if (!query.has(reason)) continue;
        toasts.error(textOf(reason), translate.instant('Eroare autentificare'), { timeOut: TIME_TO_READ });
      }
    });
}
