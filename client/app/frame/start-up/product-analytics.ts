/*
 * Loads Segment if a write key is configured, and reports the user to it. Until the script
 * arrives, `window.analytics` is an array that records calls, so users can be identified without
 * waiting for the download.
 */
import { inject } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { loadScript } from '@app/services/load-script';
import type { ProductAnalytics } from '@app/services/page-globals';
import { analyticsPage } from '@app/services/analytics-fields';
import { publicSettings } from '@model/deployment';

export function loadProductAnalytics(): void {
  const { segmentWriteKey } = publicSettings;
  if (!segmentWriteKey) return;
  const calls: unknown[] = [];
  // Calling `track('x')` stores `['track', 'x']`, the form in which Segment replays the queue.
  const later = (method: string) => [
    method,
    (...details: unknown[]) => void calls.push([method, ...details]),
  ];
  const methods = Object.fromEntries(['identify', 'track', 'reset', 'ready'].map(later));
  window.analytics = Object.assign(calls, methods) as unknown as ProductAnalytics;
  loadScript(`https://cdn.segment.com/analytics.js/v1/${segmentWriteKey}/analytics.min.js`).catch(
    () => undefined,
  );
}

export function identifyAnalyticsUser(): void {
  const { isImpersonating, userId } = inject(Accounts);
  // An impersonated session must not be reported as the user's own.
  if (!userId() || isImpersonating()) return;
  window.analytics?.identify(userId()!, {}, { context: { page: analyticsPage() } });
}
