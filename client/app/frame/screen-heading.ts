import { afterNextRender, inject, Injector } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Route, Router } from '@angular/router';
import { filter } from 'rxjs';

/** Takes the reader to the heading of the screen. */
export function readFromHeading(options?: FocusOptions): void {
  const heading = document.querySelector<HTMLElement>('main h1:not(dialog h1)');
  if (!heading) return;
  heading.tabIndex = -1;
  heading.focus(options);
}

/**
 * Starts each new screen at its top, and takes those who listen or use the keys to its heading: what they
 * pressed is gone, or belongs to the menu. A screen that knows a better place for them has taken them there.
 */
export function startScreensAtHeading(): void {
  const router = inject(Router);
  const injector = inject(Injector);
  let screen: Route | null | undefined;

  const start = () => {
    let { root: route } = router.routerState.snapshot;
    while (route.firstChild) route = route.firstChild;
    const isNew = screen && screen !== route.routeConfig;
    screen = route.routeConfig;
    if (!isNew) return;

    // The browser itself goes back to where the reader was.
    if (router.lastSuccessfulNavigation()?.trigger !== 'popstate') scrollTo(0, 0);
    const read = () => {
      const { activeElement: active, body } = document;
      if (active === body || active?.closest('main-menu')) readFromHeading({ preventScroll: true });
    };
    afterNextRender({ read }, { injector });
  };
  router.events
    .pipe(
      filter((event) => event instanceof NavigationEnd),
      takeUntilDestroyed(),
    )
    .subscribe(start);
}
