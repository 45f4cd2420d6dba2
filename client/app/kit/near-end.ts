import { DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';
import { nearViewport } from './near-screen';

/** The element must stay near the viewport for this long before `nearEnd` emits. */
const SCROLL_PAUSE_MS = 150;

/** Emits when the element comes near the viewport. Lists use this to load more rows. */
@Directive({ selector: '[nearEnd]' })
export class NearEndDirective {
  readonly nearEnd = output<void>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const observer = new IntersectionObserver((entries) => {
      clearTimeout(timer);
      if (entries.at(-1)!.isIntersecting) timer = setTimeout(emitNearEnd, SCROLL_PAUSE_MS);
    }, nearViewport);
    const emitNearEnd = () => {
      this.nearEnd.emit();
      // Observe again, to get another report if the element is still near.
      observer.unobserve(element);
      observer.observe(element);
    };
    observer.observe(element);
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(timer);
      observer.disconnect();
    });
  }
}
