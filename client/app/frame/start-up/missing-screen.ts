import { effect, inject, Injector, untracked } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { PlatformConnection } from '@app/data/platform-connection';

/** How browsers say that a part of the client could not be loaded. They may not try the same part again. */
const NOT_LOADED = /dynamically imported module|importing a module/i;

/** A screen's code could not be had: the network is gone, or the server has a newer build of the client. */
export function recoverMissingScreen({ error, url }: NavigationError): void {
  if (!NOT_LOADED.test(String(error))) return;
  const router = inject(Router);
  const { status } = inject(PlatformConnection);
  // A new page brings the new build along.
  if (router.navigated && untracked(status) === 'connected') return location.assign(url);

  const text = 'Pagina nu a putut fi încărcată. Verifică conexiunea la internet.';
  inject(Toasts).error(inject(TranslateService).instant(text));
  // While there is nothing on the screen, the page starts anew as soon as a lost connection is back.
  let wasLost = false;
  const startAnew = () => {
    wasLost ||= status() === 'waiting';
    if (wasLost && status() === 'connected' && !router.navigated) location.assign(url);
  };
  effect(startAnew, { injector: inject(Injector) });
}
