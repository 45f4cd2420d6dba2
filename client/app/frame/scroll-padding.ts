import { afterEveryRender, DestroyRef, inject } from '@angular/core';

const BARS = '.stays-in-sight, .bottom-bar, .foot-bar, .form-actions, .modal > .header, .modal > .actions';
/** The smallest distance between a focused field and a bar, in pixels. */
const GAP = 8;

function scrollerOf(bar: Element): HTMLElement {
  let at = bar.parentElement;
  while (at && !/auto|scroll/.test(getComputedStyle(at).overflowY)) at = at.parentElement;
  return at ?? document.documentElement;
}

function roomOf(bar: Element): { edge: 'top' | 'bottom'; size: number } | undefined {
  const { position, top, bottom } = getComputedStyle(bar);
  const { height } = bar.getBoundingClientRect();
  if (!height || !/sticky|fixed/.test(position)) return undefined;
  const [above, below] = [top, bottom].map((distance) =>
    distance === 'auto' ? Infinity : parseFloat(distance),
  );
  return above! < below! ? { edge: 'top', size: above! + height } : { edge: 'bottom', size: below! + height };
}

/** Adapts `scroll-padding` to the sticky bars, so that focused fields don't scroll under a bar. */
export function updateScrollPadding(): void {
  const observer = new ResizeObserver((changes) => {
    for (const scroller of new Set(changes.map(({ target }) => scrollerOf(target)))) {
      const room = { top: GAP, bottom: GAP };
      const bars = [...scroller.querySelectorAll(BARS)].filter((bar) => scrollerOf(bar) === scroller);
      // Other sticky elements use the CSS variable `--foot-bar` to stay above the foot bar.
      const foot = bars.find((bar) => bar.matches('.foot-bar'));
      scroller.style.setProperty('--foot-bar', `${(foot && roomOf(foot)?.size) ?? 0}px`);
      for (const bar of bars) {
        const taken = roomOf(bar);
        if (taken) room[taken.edge] = Math.max(room[taken.edge], taken.size + GAP);
      }
      scroller.style.scrollPaddingBlock = `${room.top}px ${room.bottom}px`;
    }
  });
  const positions = new WeakMap<Element, string>();
  const observe = (bar: Element) => {
    const { position } = getComputedStyle(bar);
    // The observer ignores a bar that stops or starts being sticky, unless it is observed again.
    if (positions.get(bar) !== position) observer.unobserve(bar);
    positions.set(bar, position);
    observer.observe(bar);
  };
  afterEveryRender({ read: () => document.querySelectorAll(BARS).forEach(observe) });
  inject(DestroyRef).onDestroy(() => observer.disconnect());
}
