import { effect, inject, Injectable, Injector, signal, untracked } from '@angular/core';
import { NavigationBehaviorOptions, Router, UrlTree } from '@angular/router';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { currentPath } from './current-path';
import { navigateWhen } from './navigate-when';

interface Page {
  address: string | UrlTree;
  extras?: NavigationBehaviorOptions;
}

/**
 * Leads from a press to the page that shows what came of it. A line that breaks on the way leaves done what was done:
 * that is told at once, and the page opens as soon as the line is back, unless the user has gone elsewhere.
 *
 *     await this.connection.call('saveNote', this.note());
 *     await this.outcome.showAt('/notes');
 */
@Injectable({ providedIn: 'root' })
export class Outcome {
  private readonly injector = inject(Injector);
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly path = currentPath();
  /** What could not be had over the line of that session, and where the user was then. */
  private readonly missed = signal<(Page & { session?: string; path: string }) | undefined>(undefined);

  constructor() {
    navigateWhen(
      () => {
        const [missed, session] = [this.missed(), this.connection.session()];
        return !!session && session !== missed?.session && missed?.path === this.path() && missed;
      },
      ({ address, extras }) => {
        this.missed.set(undefined);
        void this.showAt(address, extras);
      },
    );
  }

  /** Resolves with whether the page is open, and never rejects: a page that can't be had is no refusal. */
  async showAt(address: string | UrlTree, extras?: NavigationBehaviorOptions): Promise<boolean> {
    const [path, session] = [this.path(), this.connection.session()];
    const watch = effect(() => this.connection.status() === 'waiting' && untracked(() => this.tell()), {
      injector: this.injector,
    });
    try {
      return await this.router.navigateByUrl(address, extras);
    } catch (error) {
      console.warn('Not opened', error);
      this.tell();
      this.missed.set({ address, extras, session, path });
      return false;
    } finally {
      watch.destroy();
    }
  }

  private tell(): void {
    this.toasts.success(
      this.translate.instant('Pagina următoare se deschide de îndată ce revine conexiunea.'),
      this.translate.instant('Gata!'),
    );
  }
}
