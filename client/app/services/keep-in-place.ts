import { afterNextRender, Injector } from '@angular/core';

/** Changes what stands above an element, which stays where it is on the screen. */
export function keepInPlace(element: HTMLElement, injector: Injector, change: () => void): void {
  const { top } = element.getBoundingClientRect();
  change();
  const stay = () =>
    (element.closest('dialog') ?? window).scrollBy(0, element.getBoundingClientRect().top - top);
  afterNextRender({ read: stay }, { injector });
}
