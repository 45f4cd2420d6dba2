import { DestroyRef, ElementRef, inject, Signal, signal } from '@angular/core';

/** Also in what scrolls by itself, such as a dialog. The types don't know of that margin yet. */
export const ahead: IntersectionObserverInit & { scrollMargin: string } = {
  rootMargin: '50%',
  scrollMargin: '50%',
};

/** Whether the calling component has come near the screen: time to load what is large. */
export function hasComeNear(): Signal<boolean> {
  const hasCome = signal(false);
  const observer = new IntersectionObserver((entries) => {
    if (!entries.at(-1)!.isIntersecting) return;
    hasCome.set(true);
    observer.disconnect();
  }, ahead);
  observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
  inject(DestroyRef).onDestroy(() => observer.disconnect());
  return hasCome.asReadonly();
}
