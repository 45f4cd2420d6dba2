import { Location } from '@angular/common';
import { inject, Injector, signal, untracked } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { NavigationError, NavigationStart, Router } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { NewBuild } from '@app/data/new-build';
import { PlatformConnection } from '@app/data/platform-connection';
import { first } from 'rxjs';
import { endOpening } from './opening';

/** How browsers say that a part of the client could not be loaded. They may not try the same part again. */
const NOT_LOADED = /dynamically imported module|importing a module/i;

/** Whether anything stands in the frame: at first, and after a logout, the next screen is still on its way. */
export const screenState = signal<'coming' | 'there' | 'missing'>('coming');

/**
 * A screen's code could not be had: the network is gone, or the server has a newer build of the client. It is tried again
 * with the next connection, unless the user has gone elsewhere by then.
 */
export function recoverMissingScreen({ error, url }: NavigationError): void {
  if (!NOT_LOADED.test(String(error))) return;
  void loadAnew(inject(Injector), url);
}

async function loadAnew(injector: Injector, url: string): Promise<void> {
  const router = injector.get(Router);
  const { session } = injector.get(PlatformConnection);
  let isWanted = true;
  router.events.pipe(first((event) => event instanceof NavigationStart)).subscribe(() => (isWanted = false));
  if ((await injector.get(NewBuild).load(url, () => isWanted)) || !isWanted) return;

  const former = untracked(session);
  toObservable(session, { injector })
    .pipe(first((current) => !!current && current !== former))
    .subscribe(() => isWanted && void router.navigateByUrl(url));

  if (screenState() === 'there') {
    const text = 'Pagina nu a putut fi încărcată. Verifică conexiunea la internet.';
    return injector.get(Toasts).error(injector.get(TranslateService).instant(text));
  }
  screenState.set('missing');
  void endOpening();
  // The router goes back to where it was, which is nowhere.
  setTimeout(() => injector.get(Location).replaceState(url));
}
