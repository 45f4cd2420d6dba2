import { Location } from '@angular/common';
import { effect, inject, Injector, signal } from '@angular/core';
import { NavigationError, Router } from '@angular/router';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { NewBuild } from '@app/data/new-build';
import { PlatformConnection } from '@app/data/platform-connection';
import { endOpening } from './opening';

/** How browsers say that a part of the client could not be loaded. They may not try the same part again. */
const NOT_LOADED = /dynamically imported module|importing a module/i;

/** There is nothing on the screen yet, and won't be. */
export const isFirstScreenMissing = signal(false);

/** A screen's code could not be had: the network is gone, or the server has a newer build of the client. */
export function recoverMissingScreen({ error, url }: NavigationError): void {
  if (!NOT_LOADED.test(String(error))) return;
  void loadAnew(inject(Injector), url);
}

async function loadAnew(injector: Injector, url: string): Promise<void> {
  const newBuild = injector.get(NewBuild);
  if (await newBuild.load(url)) return;

  if (injector.get(Router).navigated) {
    const text = 'Pagina nu a putut fi încărcată. Verifică conexiunea la internet.';
    return injector.get(Toasts).error(injector.get(TranslateService).instant(text));
  }
  isFirstScreenMissing.set(true);
  void endOpening();
  // The router goes back to where it was, which is nowhere.
  setTimeout(() => injector.get(Location).replaceState(url));
  // It is tried again as soon as the connection is back.
  const { status } = injector.get(PlatformConnection);
  effect(() => void (status() === 'connected' && newBuild.load(url)), { injector });
}
