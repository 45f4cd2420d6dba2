import { inject, Injectable, Injector, untracked } from '@angular/core';
import { Params, Router } from '@angular/router';
import { onFirstValue } from '@app/data/on-first-value';

/** In a navigation, these take every flow from over the page. */
export const NO_FLOWS = { modal: null, videoConsultation: null, needToLogin: null };
export type FlowOutlet = keyof typeof NO_FLOWS;

/** Opens and closes the flows that stand over the current screen, each in an outlet of the frame. */
@Injectable({ providedIn: 'root' })
export class FlowOutlets {
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);

  /**
   * The state is the flow's entry or its current step. The query keys join those of the address; null drops these.
   * Resolves with whether the flow is open.
   */
  async open(outlet: FlowOutlet, state: string, queryParams: Params | null = {}): Promise<boolean> {
    // The page on its way opens first: the flow stands over it.
    while (this.isNavigating()) await this.navigationEnd();
    const queryParamsHandling = queryParams ? 'merge' : 'replace';
    const extras = { queryParams, queryParamsHandling, replaceUrl: true } as const;
    return this.router.navigate([{ outlets: { [outlet]: [state] } }], extras);
  }

  /**
   * A press that leads to another page meanwhile carries the flow on in its address: it closes there, unless its user has
   * come back to it.
   */
  async close(outlet: FlowOutlet, isOpenAgain = () => false): Promise<void> {
    do {
      while (this.isNavigating()) await this.navigationEnd();
      if (isOpenAgain() || !(outlet in this.router.parseUrl(this.router.url).root.children)) return;
      await this.router.navigate([{ outlets: { [outlet]: null } }], {
        queryParamsHandling: 'preserve',
        replaceUrl: true,
      });
    } while (this.isNavigating());
  }

  private isNavigating(): boolean {
    return !!untracked(this.router.currentNavigation);
  }

  /** Others who wait for it may begin the next one. */
  private navigationEnd(): Promise<void> {
    return new Promise((resolve) => {
      onFirstValue(
        () => !this.router.currentNavigation(),
        () => resolve(),
        this.injector,
      );
    });
  }
}
