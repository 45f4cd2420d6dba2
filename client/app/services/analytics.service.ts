/*
 * Passes usage events on to Google, Meta, `window.analytics` and the server's log. Google and
 * `window.analytics` are reached through scripts on the page, and their events are dropped while
 * the script is absent. Meta events and log entries go through the platform connection instead.
 * The `logFb…` methods only build an event and leave the sending to `logToMeta`. Account signals
 * are read with `untracked`, so a calling effect doesn't run again when the account changes.
 */
import { inject, Injectable, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { safeLocalStorage, readCookie } from '@app/data/browser-storage';
import { PlatformConnection } from '@app/data/platform-connection';
import type { MetaEvent } from '@model/contract/core';
import { publicSettings } from '@model/deployment';
import type { User } from '@model/records/user';
import { MetaEventTypes } from '@model/tables/limits';
import { SOURCE } from './source-keeper';
import { AnalyticsAction, onlyAnalyticsFields, AnalyticsFields, analyticsPage } from './analytics-fields';

const { Standard, Custom } = MetaEventTypes;
const CURRENCY = 'RON';

@Injectable({ providedIn: 'root' })
export class AnalyticsService {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  /** Reports an event to web analytics and to the server's log. */
  log(category: string, action?: AnalyticsAction): void {
    this.logToGoogleAnalytics(category, action);
    this.logEvent(category, action);
  }

  logToGoogleAnalytics(category: string, action: AnalyticsAction | 'n/a' = 'n/a'): void {
    if (this.isImpersonating) return;
    // Each `?.` covers a stage of loading: no `ga` at all, a `ga` without `getAll`, or an empty
    // list of trackers. All of them end in the placeholder text.
    const clientId = window.ga?.getAll?.()[0]?.get('clientId') ?? 'ga-session-not-available';
    window.gtag?.('event', action, {
      event_category: category,
      event_label: `kvid: ${this.userId}, gaid: ${clientId}`,
    });
  }

  logEvent(category: string, action = 'n/a'): void {
    // `void` drops the result: callers neither wait for the log nor learn whether it was written.
    void this.connection.call('logEvent', category, action);
  }

  /** Reports an event to an advertiser's tracking pixel, through the server. */
  logToMeta(event: MetaEvent): void {
    if (untracked(this.accounts.role) === 'admin') return;
    // The server contacts Meta, so what Meta would otherwise see in the browser must be sent
    // along: the user agent and Meta's own cookies `_fbc` and `_fbp`.
    const visitor = { _id: this.userId, userAgent: navigator.userAgent };
    this.connection.callUnlessImpersonating(
      'logToMeta',
      event,
      visitor,
      readCookie('_fbc'),
      readCookie('_fbp'),
    );
  }

  logFbPageView(address: string): void {
    const { path, search } = analyticsPage(address);
    this.logToMeta({ event_name: Standard.PAGE_VIEW, page: path + search });
  }

  logFbSearch(content: unknown): void {
    this.logToMeta({ event_name: Standard.SEARCH, content });
  }

  logFbViewContent(doctorId: string): void {
    this.logToMeta({ event_name: Standard.VIEW_CONTENT, doctorId });
  }

  /**
   * Without an address, no lead is reported.
   */
  logFbLead(email: string | null | undefined): void {
    if (email) this.logToMeta({ event_name: Standard.LEAD, email });
  }

  logFbCompleteRegistration(): void {
    this.logToMeta({ event_name: Standard.COMPLETE_REGISTRATION });
  }

  logFbAddToCart(doctorId: string, isFollowUp: boolean, freeAnswer: boolean, freeQuestion: boolean): void {
    this.logToMeta({ event_name: Standard.ADD_TO_CART, doctorId, isFollowUp, freeAnswer, freeQuestion });
  }

  /**
   * `value` must be in lei, because the currency is fixed.
   */
  logFbInitCheckout(value: number): void {
    this.logToMeta({ event_name: Standard.INITIATE_CHECKOUT, currency: CURRENCY, value });
  }

  logFbVirtualPracticeVisit(doctorSpecialty: string, doctorId: string): void {
    this.logToMeta({ event_name: Custom.VISIT_VIRTUAL_PRACTICE, doctorId, doctorSpecialty });
  }

  logFbTestimonial(questionId: string, doctorId: string): void {
    this.logToMeta({ event_name: Custom.TESTIMONIAL, questionId, doctorId });
  }

  /** Reports a card payment. `value` is in lei. */
  logAdsConversion(transactionId: string, value: number): void {
    const { googleAdsId, googleAdsConversionLabel } = publicSettings;
    // Without an Ads id, only the Google event is skipped. The log entry below doesn't depend on
    // it.
    if (googleAdsId) {
      // Google Ads uses `transaction_id` to count a conversion once, even if it is reported again
      // for the same payment.
      window.gtag?.('event', 'conversion', {
        send_to: `${googleAdsId}/${googleAdsConversionLabel}`,
        value,
        currency: CURRENCY,
        transaction_id: transactionId,
      });
    }
    this.logForSource(
      `Conversion for user[${this.userId}] with transaction[${transactionId}] and value[${value}]`,
    );
  }

  logAdsPostQuestionConversion(title: string): void {
    this.logForSource(`Question[${title}] posted but not paid yet`);
  }

  segmentIdentify(user: User | null | undefined): void {
    if (!user || this.isImpersonating) return;
    // Only the first role counts. For example, `doctor` selects `user.doctorProfile`; without a
    // role or a profile, the traits start from an empty object.
    const role = user.roles?.[0];
    const traits = onlyAnalyticsFields((role && user[`${role}Profile` as const]) ?? {});
    // `role` comes after the spread, so it wins over a profile field of the same name.
    window.analytics?.identify(user._id, { ...traits, role }, { context: { page: analyticsPage() } });
  }

  segmentTrack(event: string, properties: AnalyticsFields): void {
    if (this.isImpersonating) return;
    window.analytics?.track(event, onlyAnalyticsFields(properties), { context: { page: analyticsPage() } });
  }

  /**
   * Logs only for visitors with a stored source. The source becomes part of the category: `x` is
   * logged under `Ads [x]`.
   */
  private logForSource(action: string): void {
    const source = safeLocalStorage.get(SOURCE);
    if (source) this.logEvent(`Ads [${source}]`, action);
  }

  // `untracked`, because the caller may be an effect.
  private get userId(): string | null {
    return untracked(this.accounts.userId);
  }

  private get isImpersonating(): boolean {
    return untracked(this.accounts.isImpersonating);
  }
}
