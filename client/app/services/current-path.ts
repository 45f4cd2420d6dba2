import { Location } from '@angular/common';
import { computed, inject, Signal } from '@angular/core';
import { PRIMARY_OUTLET, Router } from '@angular/router';

/** The address of the screen alone, without its query and without the flows that are open over it. */
export function currentPath(): Signal<string> {
  const router = inject(Router);
  // What stands until the first screen has opened.
  const typed = inject(Location).path();
  return computed(() => {
    const url = router.lastSuccessfulNavigation() ? router.url : typed;
    const { [PRIMARY_OUTLET]: screen } = router.parseUrl(url).root.children;
    return `/${screen?.segments.map(({ path }) => path).join('/') ?? ''}`;
  });
}
