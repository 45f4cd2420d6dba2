/*
 * Looks after what surrounds a user's session: the cookie for the login screen, searches made
 * before the login, the record of the device, push tags, the app's badge, and the page's title and
 * description. A user's record is reduced to a few details, compared with the cookie and written
 * only if they differ; the login screen reads them back through a check of their shape. While an
 * administrator acts as another user, the cookie, the device record and new push tags are left
 * alone. Failures to save the device record are reported to the staff through the platform.
 */
import { effect, inject, Injectable, signal } from '@angular/core';
import { Meta, Title } from '@angular/platform-browser';
import { TranslateService } from '@app/i18n/translate.service';
import { Accounts } from '@app/data/accounts';
import { safeLocalStorage, readCookie, writeCookie } from '@app/data/browser-storage';
import { cordovaReady } from '@app/data/cordova';
import { PlatformConnection } from '@app/data/platform-connection';
import { isRefused } from '@app/data/connection-errors';
import { isEqual } from '@model/ddp/ejson';
import { publicSettings } from '@model/deployment';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { PatientProfile, SearchHistoryEntry, User, UserEnv } from '@model/records/user';
import { pick } from '@model/rules/pick';
import type { Parser } from 'bowser';
import { decodeRecord, encodeRecord } from './base64-json';
import { leaveOlderDraftsTo } from './older-drafts';
import type { PushTagger } from './page-globals';
import { WebAppVersion } from './web-app-version';

/**
 * These lists decide what of a profile gets into the cookie; a field that is added here is stored
 * on the device.
 */
const patientFields = ['firstName', 'lastName', 'profilePicture'] as const;
const doctorFields = [...patientFields, 'prefix'] as const;
/** If an account has no password, its first login in this list becomes its `accountType`. */
const socialLogins = ['google', 'facebook', 'apple'] as const;

/** A user's details, as stored in a cookie for the login screen. */
export interface WelcomeBackCookie {
  emails?: User['emails'];
  roles?: User['roles'];
  patientProfile?: Pick<PatientProfile, (typeof patientFields)[number]>;
  doctorProfile?: Pick<DoctorProfile, (typeof doctorFields)[number]>;
  /**
   * `EMAIL` covers accounts with a password, and also those with none of the social logins.
   */
  accountType: Uppercase<(typeof socialLogins)[number]> | 'EMAIL';
}

export const WELCOME_BACK = 'welcomeBack';
/**
 * 400 days, or 34,560,000 seconds, which is also the longest lifetime that Chrome grants a cookie.
 */
const WELCOME_BACK_SECONDS = 400 * 24 * 60 * 60;
export const SEARCH_HISTORY = 'searchHistory';
/** The push tags need the user's record, which takes a moment to load after a login. */
const PUSH_TAGS_DELAY_MS = 2000;

async function parseUserAgent(userAgent: string): Promise<Parser.ParsedResult> {
  try {
    // The parser is loaded only when it is needed. The import may fail, and parsing throws on an
    // empty user agent.
    return (await import('bowser')).default.parse(userAgent);
  } catch {
    // Empty groups let the caller read `browser.name` and the like without checks, and each
    // missing detail becomes null.
    return { browser: {}, platform: {}, engine: {}, os: {} };
  }
}

const isPushConfigured = (): boolean =>
  !!(window.cordova ? publicSettings.oneSignalPhoneAppId : publicSettings.oneSignalWeb);

/** Resolves with false if the push service is missing. */
async function runPushCommand(command: (push: PushTagger) => void): Promise<boolean> {
  // Cordova's plugins exist only once the device is ready, so the service is looked up after the
  // wait.
  if (window.cordova) await cordovaReady();
  const push = window.cordova ? window.plugins?.OneSignal : window.OneSignal;
  // Read `window.OneSignal` again in the callback: the loaded script has replaced it.
  if (push && 'push' in push) push.push(() => command(window.OneSignal!));
  else if (push) command(push);
  // True means that the command was handed over; a queue may run it later.
  return !!push;
}

@Injectable({ providedIn: 'root' })
export class HelpersService {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly title = inject(Title);
  private readonly meta = inject(Meta);
  private readonly translate = inject(TranslateService);
  /**
   * Starts with what the page's HTML contains, so that those texts are translated too, before any
   * screen sets its own.
   */
  private readonly metaTags = signal({
    title: this.title.getTitle(),
    description: this.meta.getTag('name=description')?.content,
  });

  constructor() {
    effect(() => {
      const { title, description = '' } = this.metaTags();
      this.title.setTitle(this.translate.instant(title));
      // Without a description, the text is empty. `updateTag` adds the tag if the page has none.
      this.meta.updateTag({ name: 'description', content: this.translate.instant(description) });
    });
  }

  /** Sets the page's title and description. Expects Romanian texts, and translates them. */
  setMetaTags(title: string, description: string): void {
    this.metaTags.set({ title, description });
  }

  registerOneSignalTags(): void {
    if (!isPushConfigured() || this.accounts.isImpersonating()) return;
    if (!window.cordova && location.hostname.includes('localhost')) {
      console.info('Web push notifications are not active on localhost!');
      return;
    }
    setTimeout(async () => {
      // Read after the delay, so the tags belong to whoever is signed in by then. If the user has
      // signed out or the role is still unknown, nothing is sent.
      const userId = this.accounts.userId();
      const role = this.accounts.role();
      const isSent = userId && role && (await runPushCommand((push) => push.sendTags({ userId, role })));
      if (!isSent) console.info('Could not send OneSignal Tags for user', userId, role);
    }, PUSH_TAGS_DELAY_MS);
  }

  unregisterOneSignalTags(): void {
    if (isPushConfigured()) void runPushCommand((push) => push.deleteTags(['userId', 'role']));
  }

  /** Never resolves in a browser: only the phone app has a badge. */
  async updateAppBadge(count?: number): Promise<void> {
    const badge = (await cordovaReady()).plugins?.notification.badge;
    // Zero, a negative number and a missing count all clear the badge.
    if (count && count > 0) badge?.set(count);
    else badge?.clear();
  }

  async getUserEnv(): Promise<UserEnv> {
    // Read before the parser is awaited, so the record names the user for whom it was requested.
    const userId = this.accounts.userId();
    const { userAgent } = navigator;
    const { browser, platform, engine, os } = await parseUserAgent(userAgent);
    // Skips missing and empty texts, and gives null if none is left. `Safari`, `17.4` and `(iOS
    // 17.4)` become `Safari 17.4 (iOS 17.4)`.
    const join = (...texts: (string | undefined)[]) => texts.filter(Boolean).join(' ') || null;
    // The version's name goes before its number: without a name, `iOS` and `17.4` give `iOS 17.4`.
    const system = join(os.name, os.versionName ?? os.version);
    return {
      userId,
      date: new Date(),
      appVersion: WebAppVersion,
      isPhoneApp: !!window.cordova,
      screenWidth: screen.width,
      screenHeight: screen.height,
      name: browser.name || null,
      version: browser.version || null,
      product: platform.model || null,
      manufacturer: platform.vendor || null,
      layout: engine.name || null,
      os: system,
      description: join(browser.name, browser.version, system ? `(${system})` : ''),
      prerelease: null,
      userAgent,
    };
  }

  async saveUserEnv(): Promise<void> {
    if (this.accounts.isImpersonating()) return;
    const userId = this.accounts.userId();
    try {
      const env = await this.getUserEnv();
      // Loading the parser takes time. If another user has signed in or the user has signed out
      // meanwhile, the record is dropped.
      if (this.accounts.userId() !== userId) return;
      if (!userId) {
        this.reportError(
          `Nu s-a putut salva env deoarece avem null userId: [${userId}] sau env: [${JSON.stringify(env)}]`,
        );
        return;
      }
      await this.connection.call('updateUserEnv', userId, env).catch((error: unknown) => {
        // Only a refusal by the platform is worth a report; other failures of the call end here
        // silently.
        if (!isRefused(error)) return;
        this.reportError(
          `Nu s-a putut salva env pentru utilizatorul: [${userId}] datorita erorii: [${error}]`,
        );
      });
    } catch (error) {
      this.reportError(`Could not save user with id: [${userId}] env due to error: [${error}]`);
    }
  }

  saveUserLoginDetails(user: User): void {
    // Has to be read before the cookie is overwritten below. The getter returns details only if
    // they have a first address, which justifies the assertions.
    const former = this.getUserLoginDetailsFromCookies()?.emails![0]!.address;
    // Comes before the return for administrators, so that the former user's drafts are put aside
    // for them as well.
    if (former && former !== user.emails?.[0]?.address) leaveOlderDraftsTo(former);
    if (user.adminProfile || this.accounts.isImpersonating()) return;
    const details = this.extractWelcomeBackObjectFromUser(user);
    // Browsers ignore cookies that are too large.
    for (const profile of [details?.patientProfile, details?.doctorProfile]) {
      // A data URL contains the whole picture, whereas an ordinary address is short and can stay.
      if (profile?.profilePicture?.startsWith('data:')) profile.profilePicture = null;
    }
    // Compared after the pictures are dropped: otherwise a profile with a data URL would never
    // equal its cookie, and each call would write it again.
    if (!details?.emails?.[0]?.address || isEqual(details, decodeRecord(readCookie(WELCOME_BACK)))) return;
    writeCookie(WELCOME_BACK, encodeRecord(details), WELCOME_BACK_SECONDS);
  }

  getUserLoginDetailsFromCookies(): WelcomeBackCookie | null {
    // The cast checks nothing, and a cookie can hold anything. So the address and the account type
    // are tested before the details are used.
    const details = decodeRecord(readCookie(WELCOME_BACK)) as WelcomeBackCookie | undefined;
    return details?.emails?.[0]?.address && details.accountType ? details : null;
  }

  extractWelcomeBackObjectFromUser(user: Omit<User, '_id'> | null | undefined): WelcomeBackCookie | null {
    if (!user) return null;
    const { emails, roles, patientProfile, doctorProfile, services } = user;
    // A password wins over any social login. With `google` and `facebook` but no password, the
    // result is `google`.
    const socialLogin = services?.password ? undefined : socialLogins.find((login) => services?.[login]);
    return {
      emails,
      roles,
      patientProfile: patientProfile && pick(patientProfile, patientFields),
      doctorProfile: doctorProfile && pick(doctorProfile, doctorFields),
      accountType: socialLogin ? (socialLogin.toUpperCase() as Uppercase<typeof socialLogin>) : 'EMAIL',
    };
  }

  /** Moves the searches made before signing in from local storage to the user's account. */
  saveSearchHistory(): void {
    const history = decodeRecord(safeLocalStorage.get(SEARCH_HISTORY));
    // Nothing stored and unreadable content both end here, with local storage unchanged.
    if (!Array.isArray(history)) return;
    // Removed before the call, so that a second call can't send the same searches again.
    safeLocalStorage.remove(SEARCH_HISTORY);
    this.connection.callUnlessImpersonating(
      'saveSearchHistoryFromLocalStorage',
      history as SearchHistoryEntry[],
    );
  }

  private reportError(text: string): void {
    console.error(text);
    // Not awaited: the caller doesn't depend on whether the report arrives.
    void this.connection.call('logSlackMessage', text, 'errors');
  }
}
