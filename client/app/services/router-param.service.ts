import { inject, Injectable, signal } from '@angular/core';
import { ActivatedRouteSnapshot, NavigationEnd, Params, Router } from '@angular/router';

/** Provides the query parameters, and the parameters of all active routes. */
@Injectable({ providedIn: 'root' })
export class RouterParamSeervice {
  private readonly router = inject(Router);
  private readonly current = signal(this.paramsSnapshot());
  readonly params = this.current.asReadonly();

  constructor() {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.current.set(this.paramsSnapshot());
    });
  }

  paramsSnapshot(): Params {
    return this.getParams(this.router.routerState.snapshot.root);
  }

  /** If parameters have the same name, the one nearest the root route wins. */
  getParams(route: ActivatedRouteSnapshot): Params {
    return route.children.reduce((params, child) => ({ ...this.getParams(child), ...params }), {
      ...route.queryParams,
      ...route.params,
    });
  }
}
