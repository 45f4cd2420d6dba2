/*
 * Starts the Angular application with its router, error handling, page titles and start-up work.
 * Angular calls the initializers in order, but doesn't wait for one's promise before calling the
 * next. The last one therefore can't rely on the language being loaded or the redirect login being
 * complete. The first render waits until all returned promises have resolved.
 */
import { LocationStrategy } from '@angular/common';
import {
  EnvironmentInjector,
  ErrorHandler,
  inject,
  provideAppInitializer,
  provideZonelessChangeDetection,
  runInInjectionContext,
} from '@angular/core';
import { bootstrapApplication } from '@angular/platform-browser';
import {
  provideRouter,
  Router,
  TitleStrategy,
  withComponentInputBinding,
  withNavigationErrorHandler,
  withRouterConfig,
} from '@angular/router';
import { storedLanguage, TranslateService } from '@app/i18n/translate.service';
import { Accounts } from '@app/data/accounts';
import { followPlatformClock } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { publicSettings } from '@model/deployment';
import { AppComponent } from './app';
import { DialogHistory } from './dialog-history';
import { guardOpenPage } from './guards/auth.guard';
import { ROUTES } from './routes';
import { refuseDroppedFiles } from './start-up/dropped-files';
import { keepInstallPrompt } from './start-up/install-prompt';
import { AppErrorHandler, LoadRecovery } from './start-up/load-recovery';
import { keepLoadedFilesOffline } from './start-up/offline-files';
import { forwardNetworkEvents, initPushNotifications, useInAppBrowser } from './start-up/phone';
import { identifyAnalyticsUser, loadProductAnalytics } from './start-up/product-analytics';
import { ScreenTitles } from './start-up/screen-titles';
import { trackConnection } from './start-up/track-connection';
import { initWebPush } from './start-up/web-push';

export function startClient(): void {
  void bootstrapApplication(AppComponent, {
    providers: [
      provideZonelessChangeDetection(),
      provideRouter(
        ROUTES,
        withComponentInputBinding(),
        withNavigationErrorHandler((error) => void inject(LoadRecovery).recoverPage(error)),
        // 'computed' restores the browser's history when a navigation is cancelled.
        withRouterConfig({ canceledNavigationResolution: 'computed', resolveNavigationPromiseOnError: true }),
      ),
      { provide: ErrorHandler, useClass: AppErrorHandler },
      { provide: TitleStrategy, useClass: ScreenTitles },
      { provide: LocationStrategy, useExisting: DialogHistory },
      provideAppInitializer(() => inject(TranslateService).use(storedLanguage())),
      provideAppInitializer(() => {
        const accounts = inject(Accounts);
        inject(PlatformConnection).open(accounts);
        // Returned so that Angular can wait for a promise before the first render. A rejection
        // would stop the start.
        return accounts.completeRedirectLogin();
      }),
      provideAppInitializer(() => {
        // The router itself depends on `DialogHistory` as its location strategy. Passing the
        // router in afterwards avoids a circular dependency between the two.
        inject(DialogHistory).follow(inject(Router));
        // Injecting the service creates it now, at the latest, rather than at the first navigation
        // error.
        inject(LoadRecovery);
        trackConnection();
        followPlatformClock(inject(PlatformConnection).session);
        guardOpenPage();
        keepInstallPrompt();
        refuseDroppedFiles();
        keepLoadedFilesOffline();
        loadProductAnalytics();
        // Must follow `loadProductAnalytics`, which creates `window.analytics`. In the reverse
        // order, the optional call would silently do nothing.
        identifyAnalyticsUser();
        initWebPush();
        initPushNotifications();
        forwardNetworkEvents();
        useInAppBrowser();
        const { googleAnalyticsId, metaPixelId } = publicSettings;
        // Taken now, because the injection context is gone by the time the import resolves, and
        // `injectTrackingTags` may need to inject the router. The import keeps the tracking code
        // out of the initial download, and nothing waits for it.
        const injector = inject(EnvironmentInjector);
        if (googleAnalyticsId || metaPixelId) {
          void import('./start-up/tracking-tags').then(({ injectTrackingTags }) =>
            runInInjectionContext(injector, injectTrackingTags),
          );
        }
      }),
    ],
  });
}
