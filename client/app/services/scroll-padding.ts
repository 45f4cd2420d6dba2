import { afterEveryRender, DestroyRef, inject } from '@angular/core';

/**
 * What stays in sight at an edge while the page, a dialog or a list scrolls beneath it: the kit's own bars, and what its
 * screen has given the class.
 */
const BARS = '.stays-in-sight, .bottom-bar, .foot-bar, .form-actions, .modal > .header, .modal > .actions';
/** Between an edge or a bar and what has the focus, in pixels. */
const GAP = 8;

function scrollerOf(bar: Element): HTMLElement {
  let at = bar.parentElement;
  while (at && !/auto|scroll/.test(getComputedStyle(at).overflowY)) at = at.parentElement;
  return at ?? document.documentElement;
}

/** The room that a bar takes, in pixels, and where. Some are bars on phones only. */
function roomOf(bar: Element): { edge: 'top' | 'bottom'; size: number } | undefined {
  const { position, top, bottom } = getComputedStyle(bar);
  const { height } = bar.getBoundingClientRect();
  if (!height || !/sticky|fixed/.test(position)) return undefined;
  const [above, below] = [top, bottom].map((distance) =>
    distance === 'auto' ? Infinity : parseFloat(distance),
  );
  return above! < below! ? { edge: 'top', size: above! + height } : { edge: 'bottom', size: below! + height };
}

/**
 * Whatever takes the focus, is written in or is scrolled to doesn't end up under a bar: the browser keeps as much room
 * free (`scroll-padding`) as the bars take at the moment.
 */
export function updateScrollPadding(): void {
  const observer = new ResizeObserver((changes) => {
    for (const scroller of new Set(changes.map(({ target }) => scrollerOf(target)))) {
      const room = { top: GAP, bottom: GAP };
      const bars = [...scroller.querySelectorAll(BARS)].filter((bar) => scrollerOf(bar) === scroller);
      // What stays in sight above it stands on it.
      const foot = bars.find((bar) => bar.matches('.foot-bar'));
      scroller.style.setProperty('--foot-bar', `${(foot && roomOf(foot)?.size) ?? 0}px`);
      for (const bar of bars) {
        const taken = roomOf(bar);
        if (taken) room[taken.edge] = Math.max(room[taken.edge], taken.size + GAP);
      }
      scroller.style.scrollPaddingBlock = `${room.top}px ${room.bottom}px`;
    }
  });
  afterEveryRender({ read: () => document.querySelectorAll(BARS).forEach((bar) => observer.observe(bar)) });
  inject(DestroyRef).onDestroy(() => observer.disconnect());
}
