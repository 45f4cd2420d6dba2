import { Location } from '@angular/common';
import { computed, inject, Signal } from '@angular/core';
import { PRIMARY_OUTLET, Router, UrlTree } from '@angular/router';

export function pathOf({ root }: UrlTree): string {
  const { [PRIMARY_OUTLET]: screen } = root.children;
  return `/${screen?.segments.map(({ path }) => path).join('/') ?? ''}`;
}

/** Creates a signal with the current path, without query parameters and secondary router outlets. */
export function currentPath(): Signal<string> {
  const router = inject(Router);
  // Until the first screen has opened, `router.url` is "/".
  const initialUrl = inject(Location).path();
  return computed(() => pathOf(router.parseUrl(router.lastSuccessfulNavigation() ? router.url : initialUrl)));
}
