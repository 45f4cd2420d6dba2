import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import type { KvModalComponent } from '@app/kit/modal/modal';
import { filter } from 'rxjs';

/** Hides a dialog of the calling component when the browser goes back or forward. The navigation goes on. */
export function closeOnBack(dialog: () => KvModalComponent): void {
  inject(Router)
    .events.pipe(
      filter((event) => event instanceof NavigationStart && event.navigationTrigger === 'popstate'),
      takeUntilDestroyed(),
    )
    .subscribe(() => dialog().hide());
}
