import { afterNextRender, Injector } from '@angular/core';

/** Runs `change`, then scrolls so that the element keeps its position on the screen. */
export function keepInPlace(element: HTMLElement, injector: Injector, change: () => void): void {
  const { top } = element.getBoundingClientRect();
  change();
  const stay = () =>
    (element.closest('dialog') ?? window).scrollBy(0, element.getBoundingClientRect().top - top);
  afterNextRender({ read: stay }, { injector });
}
