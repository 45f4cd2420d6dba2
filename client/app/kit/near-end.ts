import { DestroyRef, Directive, ElementRef, inject, output } from '@angular/core';

/** Whoever has rested there for this long, in milliseconds, reads on. */
const SCROLL_PAUSE = 150;

/** Marks a place near the end of a list, and tells when the reader gets there: time for the next page. */
@Directive({ selector: '[nearEnd]' })
export class NearEndDirective {
  readonly nearEnd = output<void>();

  constructor() {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const observer = new IntersectionObserver((entries) => {
      clearTimeout(timer);
      if (entries.at(-1)!.isIntersecting) timer = setTimeout(() => this.nearEnd.emit(), SCROLL_PAUSE);
    });
    observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(timer);
      observer.disconnect();
    });
  }
}
