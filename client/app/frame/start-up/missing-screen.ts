import { effect, inject, Injector } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { NewBuild } from '@app/data/new-build';
import { PlatformConnection } from '@app/data/platform-connection';

/** How browsers say that a part of the client could not be loaded. They may not try the same part again. */
const NOT_LOADED = /dynamically imported module|importing a module/i;

/** A screen's code could not be had: the network is gone, or the server has a newer build of the client. */
export function recoverMissingScreen({ error, url }: NavigationError): void {
  if (!NOT_LOADED.test(String(error))) return;
  const router = inject(Router);
  const { status } = inject(PlatformConnection);
  const newBuild = inject(NewBuild);
  if (newBuild.load(url)) return;

  const text = 'Pagina nu a putut fi încărcată. Verifică conexiunea la internet.';
  inject(Toasts).error(inject(TranslateService).instant(text));
  // While there is nothing on the screen, it is tried again as soon as the connection is back.
  const tryAgain = () => void (status() === 'connected' && !router.navigated && newBuild.load(url));
  effect(tryAgain, { injector: inject(Injector) });
}
