import { inject, Injectable, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { onDevice, readCookie } from '@app/data/kept';
import { PlatformConnection } from '@app/data/platform-connection';
import type { MetaEvent } from '@model/contract/core';
import { publicSettings } from '@model/deployment';
import type { User } from '@model/records/user';
import { MetaEventTypes } from '@model/tables/limits';

const { Standard, Custom } = MetaEventTypes;
const CURRENCY = 'RON';

/** Fields of a profile that are no business of product analytics. */
const privateFields = ['profilePicture', 'mobilpay', 'identityCard', 'contract', 'documents', 'feeTransfers'];

/** What people write and attach stays between patient, doctor and platform, whichever record it comes with. */
const written = new Set([
  ...['title', 'description', 'patientDetails', 'files', 'video', 'uploadLink', 'uploadLinkInfo', 'note'],
  ...['answer', 'answers', 'reason', 'feedbackText', 'feedbackNickname', 'searchStr'],
]);
const isRecord = (value: unknown): value is object => Object.getPrototypeOf(value ?? 0) === Object.prototype;

function withoutTexts(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutTexts);
  if (!isRecord(value)) return value;
  const fields = Object.entries(value).filter(([field]) => !written.has(field));
  return Object.fromEntries(fields.map(([field, content]) => [field, withoutTexts(content)]));
}

/** The one way for every screen to report what users do. Nothing here answers, fails or holds anybody up. */
@Injectable({ providedIn: 'root' })
export class AnalyticsService {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  /** To web analytics and to the server's log. */
  log(category: string, action = 'n/a'): void {
    this.logToGoogleAnalytics(category, action);
    this.logEvent(category, action);
  }

  logToGoogleAnalytics(category: string, action = 'n/a'): void {
    if (this.isImpersonating) return;
    const clientId = window.ga?.getAll?.()[0]?.get('clientId') ?? 'ga-session-not-available';
    window.gtag?.('event', action, {
      event_category: category,
      event_label: `kvid: ${this.userId}, gaid: ${clientId}`,
    });
  }

  logEvent(category: string, action = 'n/a'): void {
    this.connection.notify('logEvent', category, action);
  }

  /** The server hands the event on to the advertising pixel, if there is one. */
  logToMeta(event: MetaEvent): void {
    if (!publicSettings.metaPixelId) return;
    if (this.isImpersonating || untracked(this.accounts.role) === 'admin') return;
    const visitor = { _id: this.userId, userAgent: navigator.userAgent };
    this.connection.notify('logToMeta', event, visitor, readCookie('_fbc'), readCookie('_fbp'));
  }

  logFbPageView(page: string): void {
    this.logToMeta({ event_name: Standard.PAGE_VIEW, page });
  }

  /** The content is what was chosen. */
  logFbSearch(content: unknown): void {
    this.logToMeta({ event_name: Standard.SEARCH, content });
  }

  logFbViewContent(doctorId: string): void {
    this.logToMeta({ event_name: Standard.VIEW_CONTENT, doctorId });
  }

  logFbLead(email: string | null | undefined): void {
    if (email) this.logToMeta({ event_name: Standard.LEAD, email });
  }

  logFbCompleteRegistration(): void {
    this.logToMeta({ event_name: Standard.COMPLETE_REGISTRATION });
  }

  logFbAddToCart(doctorId: string, isFollowUp: boolean, freeAnswer: boolean, freeQuestion: boolean): void {
    this.logToMeta({ event_name: Standard.ADD_TO_CART, doctorId, isFollowUp, freeAnswer, freeQuestion });
  }

  logFbInitCheckout(value: number): void {
    this.logToMeta({ event_name: Standard.INITIATE_CHECKOUT, currency: CURRENCY, value });
  }

  logFbVirtualPracticeVisit(doctorSpecialty: string, doctorId: string): void {
    this.logToMeta({ event_name: Custom.VISIT_VIRTUAL_PRACTICE, doctorId, doctorSpecialty });
  }

  logFbTestimonial(questionId: string, doctorId: string): void {
    this.logToMeta({ event_name: Custom.TESTIMONIAL, questionId, doctorId });
  }

  /** A card payment of so many lei. */
  logAdsConversion(transactionId: string, value: number): void {
    const { googleAdsId, googleAdsConversionLabel } = publicSettings;
    if (googleAdsId) {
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

  logAdsPostQuestionConversion(questionId: string): void {
    this.logForSource(`Question[${questionId}] posted but not paid yet`);
  }

  segmentIdentify(user: User | null | undefined): void {
    if (!user || this.isImpersonating) return;
    const role = user.roles?.[0];
    const profile = Object.entries((role && user[`${role}Profile` as const]) ?? {});
    const traits = Object.fromEntries(profile.filter(([field]) => !privateFields.includes(field)));
    window.analytics?.identify(user._id, { ...traits, role });
  }

  segmentTrack(event: string, properties: object): void {
    if (!this.isImpersonating) window.analytics?.track(event, withoutTexts(properties) as object);
  }

  /** Only for visitors of whom it is known where they came from. */
  private logForSource(action: string): void {
    const source = onDevice.get('source');
    if (source) this.logEvent(`Ads [${source}]`, action);
  }

  // Who reports from within an effect doesn't mean to follow the account.
  private get userId(): string | null {
    return untracked(this.accounts.userId);
  }

  private get isImpersonating(): boolean {
    return untracked(this.accounts.isImpersonating);
  }
}
