/*
 * Holds the state of the profile page and its two actions, choosing a language and logging out.
 * The `user` signal drives the page title and the referral count. The current path tells the
 * overview apart from the child routes, so that the title is set only on the overview. Logging out
 * depends on whether an administrator is impersonating the user.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import { Router, RouterLink, RouterOutlet } from '@angular/router';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { KvDropdownDirective } from '@app/kit/dropdown/dropdown';
import { Loader } from '@app/kit/loader';
import { displayName, DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import { SpecialtyLinePipe } from '@app/pipes/specialty-line.pipe';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { currentPath } from '@app/services/current-path';
import { cachedFlagState, cachedFlag } from '@app/services/feature-flag';
import { HelpersService } from '@app/services/helpers.service';
import { WebAppVersion } from '@app/services/web-app-version';
import { DoctorEntries } from './doctor-entries';
import { DoctorState } from './doctor-state';
import { ProfileEntry } from './profile-entry';

/** The profile page. Child routes, such as the password change, replace its content. */
@Component({
  selector: 'user-profile',
  templateUrl: './user-profile.html',
  styleUrls: ['./profile-groups.css', './user-profile.css'],
  imports: [
    DecimalPipe,
    RouterLink,
    RouterOutlet,
    TranslatePipe,
    DisplayNamePipe,
    ProfilePicturePipe,
    DoctorPortrait,
    SpecialtyLinePipe,
    KvDropdownDirective,
    Loader,
    DoctorEntries,
    DoctorState,
    ProfileEntry,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class UserProfileComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly helpers = inject(HelpersService);
  private readonly router = inject(Router);
  protected readonly translate = inject(TranslateService);

  protected readonly appVersion = WebAppVersion;
  private readonly path = currentPath();
  /**
   * An exact comparison: even a longer path that starts with `/profile/overview` counts as a child
   * route.
   */
  protected readonly isOverview = computed(() => this.path() === '/profile/overview');

  protected readonly user = this.accounts.user;

  protected readonly supportChatFlag = cachedFlag('supportChatFlag');
  protected readonly ambassadorReferrals = cachedFlagState('ambassadorReferralsFlag');
  /**
   * Only a user with a patient profile yields arguments for the call, namely the user's id. Others
   * yield null. `user` is also given as `reloadOn`, because a change in the user's record can
   * leave the id, and so the arguments, the same.
   */
  protected readonly ambassadorReferralsCount = methodResource(
    'getAmbassadorReferralsCount',
    () => (this.user()?.patientProfile ? [this.user()!._id] : null),
    { reloadOn: this.user },
  ).value;

  constructor() {
    // An effect instead of a single call, because the user may become known only after the page
    // has opened, and because returning from a child route has to set the title again.
    effect(() => {
      const user = this.user();
      // Child routes have their own titles.
      if (!this.isOverview() || (!user?.doctorProfile && !user?.patientProfile)) return;
      this.helpers.setMetaTags(`${displayName(user)} | Kelvora`, 'Profilul tău Kelvora');
    });
  }

  protected selectLang(code: string): void {
    // `void` marks promises that aren't awaited. Saving the user's environment starts without
    // waiting for the language change to finish.
    void this.translate.choose(code);
    void this.helpers.saveUserEnv();
  }

  protected logout(): void {
    // Opening the control panel ends only the impersonation. A logout would also log out the administrator in all tabs.
    if (this.accounts.isImpersonating()) return void this.router.navigate(['/control-panel']);
    // Reached only for a real logout, so the end of an impersonation isn't counted as one. Logged
    // first, while the user is still signed in.
    this.analytics.logToGoogleAnalytics('ProfileMenuClick', analyticsAction`itemName: Logout`);
    this.accounts.logout();
    // Leaves the profile, which has no user to show after the logout.
    void this.router.navigate(['/doctors/overview']);
  }
}
