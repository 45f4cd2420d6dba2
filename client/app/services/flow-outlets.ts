import { inject, Injectable, Injector } from '@angular/core';
import { Params, Router } from '@angular/router';
import { onFirstValue } from '@app/data/on-first-value';
import { RouterParamSeervice } from './router-param.service';

export const NO_FLOWS = { modal: null, videoConsultation: null, needToLogin: null };
export type FlowOutlet = keyof typeof NO_FLOWS;

@Injectable({ providedIn: 'root' })
export class FlowOutlets {
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly pageParams = inject(RouterParamSeervice);

  /**
   * Opens a flow at the step `state`. `queryParams` are added to the URL's query, and null clears the query. Resolves
   * with true if the flow has opened. A form doesn't open if the page of another question or doctor has opened meanwhile.
   */
  async open(outlet: FlowOutlet, state: string, queryParams: Params | null = {}): Promise<boolean> {
    const target = () => {
      const { questionId, doctorId, myDoctor } = { ...this.pageParams.paramsSnapshot(), ...queryParams };
      return `${questionId} ${myDoctor ?? doctorId}`;
    };
    const targetAtClick = target();
    // Wait, because opening the flow would cancel the current navigation.
    while (this.router.currentNavigation()) await this.navigationEnd();
    // The first step of each form starts with `open-`. The login and the next steps don't depend on the page.
    const isNewForm = outlet !== 'needToLogin' && state.startsWith('open-');
    if (isNewForm && target() !== targetAtClick) return false;
    const queryParamsHandling = queryParams ? 'merge' : 'replace';
    const extras = { queryParams, queryParamsHandling, replaceUrl: true } as const;
    return this.router.navigate([{ outlets: { [outlet]: [state] } }], extras);
  }

  async close(outlet: FlowOutlet, isOpenAgain = () => false): Promise<void> {
    do {
      while (this.router.currentNavigation()) await this.navigationEnd();
      if (isOpenAgain() || !(outlet in this.router.parseUrl(this.router.url).root.children)) return;
      await this.router.navigate([{ outlets: { [outlet]: null } }], {
        queryParamsHandling: 'preserve',
        replaceUrl: true,
      });
    } while (this.router.currentNavigation());
  }

  navigationEnd(): Promise<void> {
    return new Promise((resolve) => {
      onFirstValue(
        () => !this.router.currentNavigation(),
        () => resolve(),
        this.injector,
      );
    });
  }
}
