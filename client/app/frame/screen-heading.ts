import { afterEveryRender, AfterRenderRef, inject, Injector } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationStart, Route, Router } from '@angular/router';

export function focusScreenHeading(
  injector: Injector,
  from: Element | null = document.activeElement,
  options?: FocusOptions,
): AfterRenderRef {
  const read = () => {
    const { activeElement: active, body } = document;
    const hasMoved = active !== body && active !== from && !active?.closest('main-menu');
    const heading = document.querySelector<HTMLElement>('main h1:not(dialog h1)');
    if (!hasMoved && !heading) return;
    awaited.destroy();
    if (hasMoved) return;
    heading!.tabIndex = -1;
    heading!.focus(options);
  };
  const awaited = afterEveryRender({ read }, { injector });
  return awaited;
}

/** Repeats a scroll until the page is long enough, or the user scrolls, clicks or types. */
function restoreScroll(position: number, injector: Injector): AfterRenderRef {
  const read = () => {
    scrollTo(0, position);
    if (scrollY > position - 1) scrolling.destroy();
  };
  const scrolling = afterEveryRender({ read }, { injector });
  for (const move of ['wheel', 'touchstart', 'keydown', 'pointerdown']) {
    addEventListener(move, () => scrolling.destroy(), { once: true, passive: true });
  }
  return scrolling;
}

/**
 * Shows each new screen from the top, or after "back" at its former scroll position. Also focuses the
 * heading, for keyboard and screen reader users.
 */
export function startScreensAtHeading(): void {
  const router = inject(Router);
  const injector = inject(Injector);
  let screen: Route | null | undefined;
  const positions = new Map<number | undefined, number>();
  let entry: number | undefined;
  let restored: number | undefined;
  let awaited: AfterRenderRef | undefined;
  let scrolling: AfterRenderRef | undefined;

  const start = () => {
    let { root: route } = router.routerState.snapshot;
    while (route.firstChild) route = route.firstChild;
    const isNew = screen && screen !== route.routeConfig;
    screen = route.routeConfig;
    // Ignore a changed URL of the same screen, for example a new page number.
    if (!isNew) return;

    awaited?.destroy();
    scrolling?.destroy();
    // The browser restores the scroll position too early, before the screen is drawn: restore it again.
    const position = restored && history.scrollRestoration === 'auto' ? positions.get(restored) : 0;
    if (!restored) scrollTo(0, 0);
    scrolling = position ? restoreScroll(position, injector) : undefined;
    awaited = focusScreenHeading(injector, null, { preventScroll: true });
  };
  router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
    if (event instanceof NavigationStart) {
      if (entry) positions.set(entry, scrollY);
      restored = event.restoredState?.navigationId;
    } else if (event instanceof NavigationEnd) {
      start();
      entry = history.state?.navigationId;
    }
  });
}
