import { inject } from '@angular/core';
import { Router, RoutesRecognized } from '@angular/router';
import { loadScript } from '@app/services/load-script';
import { analyticsPage } from '@app/services/analytics-fields';
import { publicSettings } from '@model/deployment';

const OFF = 'Google Analytics and Facebook Pixel are disabled because we are';

const purposes = [
  'ad_storage',
  'ad_user_data',
  'ad_personalization',
  'analytics_storage',
  'functionality_storage',
  'personalization_storage',
  'security_storage',
];

/** Loads web analytics and the tracking pixel on the production site, but not in the iOS app. */
export function injectTrackingTags(): void {
  const { productionHost, googleAnalyticsId, googleAdsId, metaPixelId } = publicSettings;
  if (!googleAnalyticsId && !metaPixelId) return;
  if (location.hostname !== productionHost) {
    console.info(`${OFF} not in a production environment (${productionHost})!`);
  } else if (window.cordova?.platformId === 'ios') {
    console.info(`${OFF} in an iOS environment!`);
  } else {
    if (googleAnalyticsId) enableGoogleAnalytics(googleAnalyticsId, googleAdsId);
    if (metaPixelId) enableFacebookPixel(metaPixelId);
  }
}

function enableGoogleAnalytics(measurementId: string, adsId?: string): void {
  console.info('Enabling Google Analytics...');
  const commands: unknown[] = (window.dataLayer = []);
  window.gtag = function () {
    // The library recognises commands only by their type, an `arguments` object.
    // eslint-disable-next-line prefer-rest-params
    commands.push(arguments);
  };
  window.gtag('js', new Date());
  window.gtag('consent', 'update', Object.fromEntries(purposes.map((purpose) => [purpose, 'granted'])));
  reportPage();
  inject(Router).events.subscribe((event) => {
    if (event instanceof RoutesRecognized) reportPage(event.urlAfterRedirects);
  });
  // The tag replaces `push` when it loads, and then runs this function.
  commands.push(() => {
    const push = commands.push.bind(commands);
    commands.push = (...entries) => push(...entries.flatMap(withoutPrivateUrls));
  });
  window.gtag('config', measurementId);
  if (adsId) window.gtag('config', adsId);
  load(`https://www.googletagmanager.com/gtag/js?id=${measurementId}`, 'google-tag-manager-script');
}

/**
 * Removes private URLs, such as those with login tokens, from an event that the tag has created by itself. Returns an
 * empty list for clicks on links and for forms.
 */
function withoutPrivateUrls(entry: unknown): unknown[] {
  const details = Object(entry);
  if (/^gtm\.(link|form)/.test(details.event)) return [];
  for (const name of ['gtm.newUrl', 'gtm.oldUrl'])
    if (details[name]) details[name] = analyticsPage(details[name]).url;
  return [entry];
}

function reportPage(address?: string): void {
  const { title, url } = analyticsPage(address);
  window.gtag!('set', { page_title: title, page_location: url });
}

function enableFacebookPixel(pixelId: string): void {
  console.info('Enabling Facebook Pixel...');
  const queue: unknown[] = [];
  const pixel = Object.assign(
    (...call: unknown[]) => {
      if (pixel.callMethod) pixel.callMethod(...call);
      else queue.push(call);
    },
    {
      queue,
      loaded: true,
      disablePushState: true,
      version: '2.0',
      callMethod: undefined as ((...call: unknown[]) => void) | undefined,
    },
  );
  window.fbq = window._fbq = pixel;
  window.fbq('set', 'autoConfig', false, pixelId);
  window.fbq('init', pixelId);
  window.fbq('track', 'PageView');
  load('https://connect.facebook.net/en_US/fbevents.js', 'facebook-pixel-script');
}

/** Ignores errors, because the visitor may have blocked the script. */
const load = (src: string, id: string) => void loadScript(src, id).catch(() => undefined);
