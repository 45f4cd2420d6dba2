import { Location } from '@angular/common';
import {
  computed,
  effect,
  ErrorHandler,
  inject,
  Injectable,
  Injector,
  signal,
  untracked,
} from '@angular/core';
import { NavigationBehaviorOptions, NavigationError, Router } from '@angular/router';
import { whenLookupsEnd } from '@app/data/exactly-once';
import { PageReloader } from '@app/data/page-reloader';
import { PlatformConnection } from '@app/data/platform-connection';
import { isRefused } from '@app/data/connection-errors';
import { TranslateService } from '@app/i18n/translate.service';
import { Toasts } from '@app/kit/toast/toasts';
import { currentPath, pathOf } from '@app/services/current-path';
import { navigateWhen } from '@app/services/navigate-when';
import { removePrerenderedPage } from './prerendered-page';

/** How browsers say that a part of the client could not be loaded. They may not try the same part again. */
const NOT_LOADED = /dynamically imported module|importing a module/i;
/** How Angular says so of a `@defer` block, which doesn't ask again either. */
const BLOCK_NOT_LOADED = -750;
/** Before a page that doesn't open is spoken of, in milliseconds. */
const ERROR_NOTICE_DELAY_MS = 500;

/** Whether anything stands in the frame: at first, and after a logout, the next screen is still on its way. */
export const screenState = signal<'coming' | 'there' | 'missing'>('coming');

interface MissingPage {
  url: string;
  extras?: NavigationBehaviorOptions;
  /** Where the user was then, and over which line the page could not be had. */
  path: string;
  session?: string;
}

/**
 * Sees to what can't be had, since the network is gone or the server has a newer build of the client. A page opens as
 * soon as it can, unless the user has gone elsewhere. A part of a screen comes with a new page.
 */
@Injectable({ providedIn: 'root' })
export class LoadRecovery {
  private readonly injector = inject(Injector);
  private readonly location = inject(Location);
  private readonly newBuild = inject(PageReloader);
  private readonly router = inject(Router);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly connection = inject(PlatformConnection);
  private readonly path = currentPath();
  private readonly page = signal<MissingPage | undefined>(undefined);
  /** The page that the user still waits for. */
  private readonly awaited = computed(() => (this.page()?.path === this.path() ? this.page() : undefined));
  private isWatching = false;

  constructor() {
    navigateWhen(
      () => {
        const session = this.connection.session();
        return !!session && session !== this.awaited()?.session && this.awaited();
      },
      ({ url, extras }) => {
        this.page.set(undefined);
        void this.router.navigateByUrl(url, extras);
      },
    );
    // A page may wait for an answer of the platform's.
    const isHeldUp = computed(
      () => this.connection.status() !== 'connected' && this.router.currentNavigation(),
    );
    effect((onCleanup) => {
      if (!isHeldUp()) return;
      const timer = setTimeout(() => this.tellOfPage(), ERROR_NOTICE_DELAY_MS);
      onCleanup(() => clearTimeout(timer));
    });
  }

  async recoverPage({ error, url }: NavigationError): Promise<void> {
    const isNotLoaded = NOT_LOADED.test(String(error));
    if (!isNotLoaded && isRefused(error)) return this.injector.get(ErrorHandler).handleError(error);
    console.warn('Not opened', error);
    const extras = untracked(this.router.currentNavigation)?.extras;
    const page = { url, extras, path: untracked(this.path), session: untracked(this.connection.session) };
    this.page.set(page);
    if (isNotLoaded && (await this.newBuild.reload(url, () => this.isWanted(page)))) return;
    if (!this.isWanted(page)) return;
    if (screenState() === 'there') return this.tellOfPage();
    screenState.set('missing');
    void removePrerenderedPage();
    // The router goes back to where it was, which is nowhere.
    setTimeout(() => this.location.replaceState(url));
  }

  /** At once, and when the network is back. */
  recoverPart(): void {
    if (this.isWatching) return;
    this.isWatching = true;
    const { currentNavigation } = this.router;
    const loadAnew = async () => {
      // Nobody's words or call are to be lost by it.
      const isInUse = !!document.querySelector('form.ng-dirty, iframe');
      if (!isInUse && (await this.newBuild.reload(undefined, () => !untracked(currentNavigation)))) return;
      // That the network is gone is told anyway, and what is on its way comes first.
      if (untracked(currentNavigation) || !(await this.newBuild.isThere())) return;
      const text = 'Kelvora s-a actualizat între timp. Salvează ce ai scris, apoi reîncarcă pagina.';
      this.toasts.warning(this.translate.instant(text));
    };
    effect(
      () => {
        this.connection.status();
        if (!currentNavigation() && !this.awaited()) untracked(() => whenLookupsEnd(() => void loadAnew()));
      },
      { injector: this.injector },
    );
  }

  /** Whoever is on the way to another page gets there. */
  private isWanted({ path }: MissingPage): boolean {
    const next = untracked(this.router.currentNavigation)?.extractedUrl;
    return path === (next ? pathOf(next) : untracked(this.path));
  }

  /** What has led to it is done. */
  private tellOfPage(): void {
    if (screenState() !== 'there') return;
    const text = 'Pagina următoare se deschide de îndată ce revine conexiunea.';
    this.toasts.info(this.translate.instant(text));
  }
}

/** Every part of a screen that loads later is looked after here: none needs an `@error` of its own. */
export class AppErrorHandler extends ErrorHandler {
  private readonly injector = inject(Injector);

  override handleError(error: unknown): void {
    super.handleError(error);
    if ((error as { code?: number } | null)?.code === BLOCK_NOT_LOADED) {
      this.injector.get(LoadRecovery).recoverPart();
    }
  }
}
