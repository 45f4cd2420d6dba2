import { Location } from '@angular/common';
import { computed, inject, Signal } from '@angular/core';
import { PRIMARY_OUTLET, Router, UrlTree } from '@angular/router';

export function pathOf({ root }: UrlTree): string {
  const { [PRIMARY_OUTLET]: screen } = root.children;
  return `/${screen?.segments.map(({ path }) => path).join('/') ?? ''}`;
}

/** The address of the screen alone, without its query and without the flows that are open over it. */
export function currentPath(): Signal<string> {
  const router = inject(Router);
  // What stands until the first screen has opened.
  const typed = inject(Location).path();
  return computed(() => pathOf(router.parseUrl(router.lastSuccessfulNavigation() ? router.url : typed)));
}
