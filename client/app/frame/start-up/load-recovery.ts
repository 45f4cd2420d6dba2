import { Location } from '@angular/common';
import {
  computed,
  effect,
  ErrorHandler,
  inject,
  Injectable,
  Injector,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { NavigationBehaviorOptions, NavigationError, NavigationStart, Router } from '@angular/router';
import { whenSavesEnd } from '@app/data/exactly-once';
import { PageReloader } from '@app/data/page-reloader';
import { PlatformConnection } from '@app/data/platform-connection';
import { isRefused } from '@app/data/connection-errors';
import { TranslateService } from '@app/i18n/translate.service';
import { OpenDialogs } from '@app/kit/modal/open-dialogs';
import { Toasts } from '@app/kit/toast/toasts';
import { currentPath, pathOf } from '@app/services/current-path';
import { navigateWhen } from '@app/services/navigate-when';
import { removePrerenderedPage } from './prerendered-page';

const NOT_LOADED = /dynamically imported module|importing a module/i;
/** Angular's error code for a `@defer` block that couldn't be loaded. */
const BLOCK_NOT_LOADED = -750;
const ERROR_NOTICE_DELAY_MS = 500;

export const screenState = signal<'coming' | 'there' | 'missing'>('coming');

interface MissingPage {
  url: string;
  extras?: NavigationBehaviorOptions;
  /** The dialog that was open when the user requested the page, for example the form of an order. */
  opener?: unknown;
}

/**
 * Handles screens and `@defer` blocks that can't be loaded, usually because the user is offline or the server has a new
 * build. Screens are loaded again when the connection works again and no new dialog is open, unless the user has
 * navigated elsewhere.
 */
@Injectable({ providedIn: 'root' })
export class LoadRecovery {
  private readonly injector = inject(Injector);
  private readonly location = inject(Location);
  private readonly openDialogs = inject(OpenDialogs);
  private readonly pageReloader = inject(PageReloader);
  private readonly router = inject(Router);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);
  private readonly connection = inject(PlatformConnection);
  private readonly path = currentPath();
  /** The page to load again. Cleared when another page opens. */
  private readonly awaited = linkedSignal<string, MissingPage | undefined>({
    source: this.path,
    computation: () => undefined,
  });
  /** The page to load again as soon as no new dialog is open. `untracked`, so that a page that fails later waits. */
  private readonly retried = linkedSignal(
    () => this.connection.status() === 'connected' && untracked(this.awaited),
  );
  private opener?: unknown;
  private isWatching = false;

  constructor() {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) this.opener = this.openDialogs.topmost();
    });
    navigateWhen(
      () => this.retried() === this.awaited() && this.canOpen(this.awaited()) && this.awaited(),
      ({ url, extras }) => {
        this.awaited.set(undefined);
        void this.router.navigateByUrl(url, extras);
      },
    );
    const isHeldUp = computed(
      () => this.connection.status() !== 'connected' && this.router.currentNavigation(),
    );
    effect((onCleanup) => {
      if (!isHeldUp()) return;
      const timer = setTimeout(() => this.announcePage(), ERROR_NOTICE_DELAY_MS);
      onCleanup(() => clearTimeout(timer));
    });
  }

  async recoverPage({ error, url }: NavigationError): Promise<void> {
    const isNotLoaded = NOT_LOADED.test(String(error));
    if (!isNotLoaded && isRefused(error)) return this.injector.get(ErrorHandler).handleError(error);
    console.warn('Not opened', error);
    const extras = this.router.currentNavigation()?.extras;
    const page = { url, extras, opener: this.opener };
    this.awaited.set(page);
    const canReload = () => this.isWanted(page) && this.canOpen(page);
    if (isNotLoaded && (await this.pageReloader.reload(url, canReload))) return;
    if (!this.isWanted(page)) return;
    if (!this.canOpen(page)) this.retried.set(page);
    if (screenState() === 'there') return this.announcePage();
    screenState.set('missing');
    void removePrerenderedPage();
    // After a failed first navigation, the router resets the URL: restore the requested URL.
    setTimeout(() => this.location.replaceState(url));
  }

  recoverPart(): void {
    if (this.isWatching) return;
    this.isWatching = true;
    const { currentNavigation } = this.router;
    const reload = async () => {
      // Don't reload automatically if unsent text would be lost, or a video call would end.
      const isInUse = !!document.querySelector('form.ng-dirty, iframe');
      if (!isInUse && (await this.pageReloader.reload(undefined, () => !currentNavigation()))) return;
      // Show no message while offline or during a navigation: this function runs again afterwards.
      if (currentNavigation() || !(await this.pageReloader.serverResponds())) return;
      const text = 'Kelvora s-a actualizat între timp. Salvează ce ai scris, apoi reîncarcă pagina.';
      this.toasts.warning(this.translate.instant(text));
    };
    effect(
      () => {
        this.connection.status();
        if (!currentNavigation() && !this.awaited()) untracked(() => whenSavesEnd(() => void reload()));
      },
      { injector: this.injector },
    );
  }

  /** Returns false while a dialog is open that the page would close together with its unsent text. */
  private canOpen(page?: MissingPage): boolean {
    return [undefined, page?.opener].includes(this.openDialogs.topmost());
  }

  private isWanted(page: MissingPage): boolean {
    const next = this.router.currentNavigation()?.extractedUrl;
    return page === this.awaited() && (!next || pathOf(next) === this.path());
  }

  private announcePage(): void {
    if (screenState() !== 'there') return;
    const text = 'Pagina următoare se deschide de îndată ce revine conexiunea.';
    this.toasts.info(this.translate.instant(text));
  }
}

export class AppErrorHandler extends ErrorHandler {
  private readonly injector = inject(Injector);

  override handleError(error: unknown): void {
    super.handleError(error);
    if ((error as { code?: number } | null)?.code === BLOCK_NOT_LOADED) {
      this.injector.get(LoadRecovery).recoverPart();
    }
  }
}
