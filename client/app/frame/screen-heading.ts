import { afterEveryRender, AfterRenderRef, inject, Injector } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationStart, Route, Router } from '@angular/router';

/**
 * Takes the reader from an element to the heading of the screen. Where it comes with the screen's records, that waits
 * for it, unless the reader moves on in the meantime.
 */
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

/** Goes down as the screen's records come, until the place is there or the reader moves. */
function goBackTo(place: number, injector: Injector): AfterRenderRef {
  const read = () => {
    scrollTo(0, place);
    if (scrollY > place - 1) growing.destroy();
  };
  const growing = afterEveryRender({ read }, { injector });
  for (const move of ['wheel', 'touchstart', 'keydown', 'pointerdown']) {
    addEventListener(move, () => growing.destroy(), { once: true, passive: true });
  }
  return growing;
}

/**
 * Starts each new screen at its top, or after a step back where the reader left it, and takes those who listen or use
 * the keys to its heading: what they pressed is gone, or belongs to the menu. A screen that knows a better place for
 * them has taken them there.
 */
export function startScreensAtHeading(): void {
  const router = inject(Router);
  const injector = inject(Injector);
  let screen: Route | null | undefined;
  /** How far the entries of the history were scrolled when they were left, by the navigation that made them. */
  const places = new Map<number | undefined, number>();
  let entry: number | undefined;
  let restored: number | undefined;
  let awaited: AfterRenderRef | undefined;
  let growing: AfterRenderRef | undefined;

  const start = () => {
    let { root: route } = router.routerState.snapshot;
    while (route.firstChild) route = route.firstChild;
    const isNew = screen && screen !== route.routeConfig;
    screen = route.routeConfig;
    // When a list adds its page to the URL, its heading may still wait for the focus.
    if (!isNew) return;

    awaited?.destroy();
    growing?.destroy();
    // The browser itself has tried to go back to the place, but the screen wasn't there yet.
    const place = restored && history.scrollRestoration === 'auto' ? places.get(restored) : 0;
    if (!restored) scrollTo(0, 0);
    growing = place ? goBackTo(place, injector) : undefined;
    awaited = focusScreenHeading(injector, null, { preventScroll: true });
  };
  router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
    if (event instanceof NavigationStart) {
      if (entry) places.set(entry, scrollY);
      restored = event.restoredState?.navigationId;
    } else if (event instanceof NavigationEnd) {
      start();
      entry = history.state?.navigationId;
    }
  });
}
