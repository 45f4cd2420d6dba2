import { afterRenderEffect, DestroyRef, ElementRef, inject, untracked } from '@angular/core';
import { Router } from '@angular/router';

/**
 * Takes the reader's focus from the link to this page to each heading that it opens, and back to the link when
 * the calling component goes. A reader who has moved on in the meantime is left alone.
 */
export function focusHeading(heading: () => ElementRef<HTMLElement> | undefined): void {
  const router = inject(Router);
  let followed: HTMLElement | undefined;

  afterRenderEffect(() => {
    const target = heading()?.nativeElement;
    // The first page of a visit is read from its top.
    if (!target || !untracked(router.lastSuccessfulNavigation)?.previousNavigation) return;
    const { activeElement: active, body } = document;
    if (active instanceof HTMLAnchorElement && active.pathname === location.pathname) followed = active;
    else if (active !== body) return;
    target.focus({ preventScroll: true });
  });
  inject(DestroyRef).onDestroy(() => {
    if (document.activeElement === document.body) followed?.focus({ preventScroll: true });
  });
}
