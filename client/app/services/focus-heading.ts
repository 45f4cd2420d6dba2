import { afterRenderEffect, DestroyRef, ElementRef, inject, untracked } from '@angular/core';
import { Router } from '@angular/router';

/**
 * Focuses a new heading. When the calling component is destroyed, the link that opened the heading gets the
 * focus back. Neither happens if the user has focused another element.
 */
export function focusHeading(heading: () => ElementRef<HTMLElement> | undefined): void {
  const router = inject(Router);
  let followed: HTMLElement | undefined;

  afterRenderEffect(() => {
    const target = heading()?.nativeElement;
    // Right after a page load, the focus stays at the top of the page.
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
