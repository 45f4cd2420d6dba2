import { DestroyRef, ElementRef, inject, Signal, signal } from '@angular/core';

/** Whether the calling component has come near the screen: time to load what is large. */
export function hasComeNear(): Signal<boolean> {
  const hasCome = signal(false);
  const observer = new IntersectionObserver(
    (entries) => {
      if (!entries.at(-1)!.isIntersecting) return;
      hasCome.set(true);
      observer.disconnect();
    },
    { rootMargin: '50%' },
  );
  observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
  inject(DestroyRef).onDestroy(() => observer.disconnect());
  return hasCome.asReadonly();
}
