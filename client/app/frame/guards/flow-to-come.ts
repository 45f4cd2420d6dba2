import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';

/** Stands at the flows that can't be used yet: says so, and leaves the user on the page without the flow. */
export const flowToCome: CanActivateFn = ({ outlet }, { url }) => {
  const router = inject(Router);
  const text = inject(TranslateService).instant('Trimiterea întrebărilor nu este încă disponibilă.');
  inject(Toasts).info(text);
  if (router.navigated) return false;
  // The client starts at the flow's address: there is no page yet to stay on.
  const page = router.parseUrl(url);
  delete page.root.children[outlet];
  return page;
};
