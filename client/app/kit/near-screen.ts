import { DestroyRef, ElementRef, inject, Signal, signal } from '@angular/core';

/** TypeScript's types lack the option `scrollMargin`, which scroll areas such as dialogs need. */
export const nearViewport: IntersectionObserverInit & { scrollMargin: string } = {
  rootMargin: '50%',
  scrollMargin: '50%',
};

/** Returns a signal that becomes true when the calling component comes near the viewport. */
export function hasComeNear(): Signal<boolean> {
  const hasCome = signal(false);
  const observer = new IntersectionObserver((entries) => {
    if (!entries.at(-1)!.isIntersecting) return;
    hasCome.set(true);
    observer.disconnect();
  }, nearViewport);
  observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
  inject(DestroyRef).onDestroy(() => observer.disconnect());
  return hasCome.asReadonly();
}
