import { inject, Injectable, signal } from '@angular/core';
import { ActivatedRouteSnapshot, NavigationEnd, Params, Router } from '@angular/router';

/** The parameters and query keys of the whole address, for what stands outside the routes. */
@Injectable({ providedIn: 'root' })
export class RouterParamSeervice {
  private readonly router = inject(Router);
  private readonly current = signal(this.paramsSnapshot());
  /** As of the last finished navigation. */
  readonly params = this.current.asReadonly();

  constructor() {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.current.set(this.paramsSnapshot());
    });
  }

  paramsSnapshot(): Params {
    return this.getParams(this.router.routerState.snapshot.root);
  }

  /** Of two values with one name the one nearer the root wins. */
  getParams(route: ActivatedRouteSnapshot): Params {
    return route.children.reduce((params, child) => ({ ...this.getParams(child), ...params }), {
      ...route.queryParams,
      ...route.params,
    });
  }
}
