import { DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';
import { ahead } from './near-screen';

/** Whoever has rested there for this long, in milliseconds, reads on. */
const SCROLL_PAUSE = 150;

/** Marks the end of what a list shows, and tells when the reader comes near: time for more of it. */
@Directive({ selector: '[nearEnd]' })
export class NearEndDirective {
  readonly nearEnd = output<void>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const observer = new IntersectionObserver((entries) => {
      clearTimeout(timer);
      if (entries.at(-1)!.isIntersecting) timer = setTimeout(goOn, SCROLL_PAUSE);
    }, ahead);
    const goOn = () => {
      this.nearEnd.emit();
      // It tells anew, since the end may be near even then.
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
