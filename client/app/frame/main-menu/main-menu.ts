/*
 * Drives the main navigation: which entries a user gets, the counts beside them and what a click
 * does. Nearly all state is derived through signals from the signed-in user's record, the live
 * chats and the current path. The constructor opens the chat subscriptions and starts the effects
 * that write `virtualPracticeUsername`, from the address or from the server, which `practice` then
 * reads. Click handlers record the click or refresh the waiting count before they navigate or open
 * a popup.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  linkedSignal,
  untracked,
  viewChild,
} from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { KvDropdownDirective } from '@app/kit/dropdown/dropdown';
import { Loader } from '@app/kit/loader';
import { MenuEntryComponent } from '@app/kit/menu-entry';
import { KvPopupComponent } from '@app/kit/popup/popup';
import { NotificationListComponent } from '@app/notifications/notification-list';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { liveQuery } from '@app/data/collection';
import { Chats } from '@app/data/collections';
import { pageReturns } from '@app/data/page-visibility';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { currentPath } from '@app/services/current-path';
import { DataService } from '@app/services/data.service';
import { featureFlag, cachedFlag } from '@app/services/feature-flag';
import { FlowOutlets } from '@app/services/flow-outlets';
import { HelpersService } from '@app/services/helpers.service';
import { RouterParamSeervice } from '@app/services/router-param.service';
import { cachedForUser } from '@app/services/cached-for-user';
import { WaitingQuestions } from '@app/services/waiting-questions';
import type { User } from '@model/records/user';

/**
 * Limits only the popup's list; `notifications` keeps all entries.
 */
const NOTIFICATIONS_IN_POPUP = 30;

@Component({
  selector: 'main-menu',
  host: { class: 'not-printed' },
  templateUrl: './main-menu.html',
  styleUrl: './main-menu.css',
  imports: [
    RouterLink,
    TranslatePipe,
    DisplayNamePipe,
    ProfilePicturePipe,
    DoctorPortrait,
    KvDropdownDirective,
    KvPopupComponent,
    Loader,
    MenuEntryComponent,
    NotificationListComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MainMenuComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly conversationsList = inject(DataService);
  private readonly waitingQuestions = inject(WaitingQuestions);
  private readonly flows = inject(FlowOutlets);
  private readonly helpers = inject(HelpersService);
  private readonly router = inject(Router);
  private readonly notificationsPopup = viewChild(KvPopupComponent);
  private readonly bell = viewChild<unknown, ElementRef<HTMLButtonElement>>('bell', { read: ElementRef });
  protected readonly breakpoints = inject(BreakpointService);
  protected readonly translate = inject(TranslateService);
  protected readonly path = currentPath();

  protected readonly user = this.accounts.user;
  protected readonly role = this.accounts.role;
  /**
   * `|| undefined` keeps a missing record from counting as a no: it may simply not have loaded
   * yet.
   */
  protected readonly isSignedIn = cachedForUser('signed-in', () => !!this.user() || undefined);
  protected readonly isImpersonating = this.accounts.isImpersonating;
  protected readonly isAdmin = cachedForUser('admin', () => this.user() && !!this.user()!.adminProfile);

  protected readonly hasHelp = cachedFlag('supportChatFlag');
  private readonly ambassadorReferralsFlag = featureFlag('ambassadorReferralsFlag');
  private readonly doctorReferralsFlag = featureFlag('doctorReferralsFlag');
  /**
   * Without a record, the result is the missing user rather than false, so "not known" and
   * "doesn't invite" stay distinct. The flag is read only for ambassadors.
   */
  protected readonly invitesPeople = cachedForUser(
    'invites-people',
    () => this.user() && !!this.user()!.patientProfile?.isAmbassador && this.ambassadorReferralsFlag(),
  );
  protected readonly invitesPatients = cachedForUser(
    'invites-patients',
    () => this.user() && !!this.user()!.doctorProfile?.verified && this.doctorReferralsFlag(),
  );

  protected readonly notifications = computed(() => this.user()?.notifications?.notifications ?? []);
  protected readonly latestNotifications = computed(() =>
    this.notifications().slice(0, NOTIFICATIONS_IN_POPUP),
  );

  protected readonly assignedQuestionsCount = this.waitingQuestions.count;

  private readonly chats = liveQuery(Chats);
  /**
   * Counts messages by others in the user's own chats that the user hasn't closed. With three
   * unread messages, one of them written by the user, such a chat adds 2.
   */
  protected readonly unreadMessagesCount = computed(() => {
    const userId = this.accounts.userId();
    return this.chats()
      .filter(({ ownerId, ownerClosed }) => ownerId === userId && !ownerClosed)
      .flatMap(({ messages = [] }) => messages)
      .filter((message) => !message.read && message.userId !== userId).length;
  });
  /**
   * Counts chats instead of messages and ignores who owns them. Its `unreadChats` subscription
   * gets arguments only for administrators.
   */
  protected readonly unreadChatsCount = computed(
    () => this.chats().filter(({ closed, read }) => !closed && !read).length,
  );

  private readonly addressParams = inject(RouterParamSeervice).params;
  private readonly practiceInAddress = computed<string | undefined>(
    () => this.addressParams()['virtualPracticeUsername'],
  );
  protected readonly isAtPractice = computed(() => !!this.practiceInAddress() || this.isAt('/dr'));
  /**
   * The last doctor in the list counts; undefined if the list is empty or missing.
   */
  private readonly ownDoctorId = computed(() => this.user()?.patientProfile?.myDoctors?.at(-1));
  private readonly ownPractice = methodResource(
    'getVirtualPracticeUsernameByDoctorId',
    () => [this.ownDoctorId()],
    // The doctor may have changed the practice's link while the page was hidden.
    { reloadOn: computed(() => [this.user(), pageReturns()]) },
  );
  /**
   * Holds undefined while the practice is unknown, and an empty string once the server has
   * answered that there is none.
   */
  private readonly virtualPracticeUsername = linkedSignal<string | null, string | undefined>({
    source: this.accounts.userId,
    // A change from no user to `u1` keeps the value, so a practice visited before the login
    // survives it. A change from `u1` to `u2`, or a logout, clears it, so that no user inherits
    // another's practice.
    computation: (_userId, previous) => (previous?.source ? undefined : previous?.value),
  });
  protected readonly practice = cachedForUser('practice', () => {
    // While the role is unknown this passes on its empty value; any known role other than patient
    // gives an empty string, meaning no practice.
    if (this.role() !== 'patient') return this.role() && '';
    // If the stored name is undefined or empty, the address is tried next. If that has no name
    // either, the stored value is returned as it is, which keeps undefined and empty apart.
    const username = this.virtualPracticeUsername();
    return username || (this.practiceInAddress() ?? username);
  });

  constructor() {
    subscribeTo('currentChat', () => (this.isSignedIn() && !this.isAdmin() ? [] : null));
    subscribeTo('unreadChats', () => (this.isAdmin() ? [] : null));
    // `untracked` makes the user's record the only trigger: signals read inside `follow` don't run
    // the effect again.
    effect(() => {
      const user = this.user();
      if (user) untracked(() => this.follow(user));
    });
    // Writes only when the address contains a name, so leaving the practice's pages keeps the last
    // one.
    effect(() => {
      const username = this.practiceInAddress();
      if (username) this.virtualPracticeUsername.set(username);
    });
    effect(() => {
      const { value, isLoading, hasFailed } = this.ownPractice;
      // While the request is running or after it has failed, the earlier name stays, so the menu
      // entry doesn't vanish during a reload.
      if (!this.ownDoctorId() || isLoading() || hasFailed()) return;
      this.virtualPracticeUsername.set(value() ?? '');
    });
    // The effect above skips a missing user, so the badge would otherwise keep the old number
    // after a logout.
    this.accounts.onLogout(() => this.helpers.updateAppBadge(0));
  }

  /**
   * The added slashes compare whole path segments: `/dr` matches `/dr` and `/dr/anna`, but not
   * `/drafts`.
   */
  protected isAt(address: string): boolean {
    return `${this.path()}/`.startsWith(`${address}/`);
  }

  /**
   * Separates the entry's own page from pages below it that are listed in `others`. With
   * `/profile` and `/profile/wallet`, the path `/profile/wallet` gives `'within'`, `/profile`
   * gives true, and `/doctors` gives false.
   */
  protected isWithin(address: string, ...others: string[]): boolean | 'within' {
    return this.isAt(address) && (others.some((other) => this.isAt(other)) ? 'within' : true);
  }

  protected menuItemSelected(key: string): void {
    this.waitingQuestions.countAgain();
    this.analytics.logToGoogleAnalytics('MenuClick', analyticsAction`itemName: ${{ itemName: key }}`);
    this.analytics.segmentTrack('MenuClick', {});
  }

  protected openConversations({ ctrlKey, metaKey, shiftKey }: MouseEvent): void {
    this.menuItemSelected('Conversatii');
    // With these keys, the browser opens the link in another tab or window.
    if (ctrlKey || metaKey || shiftKey) return;
    this.conversationsList.reset();
    scrollTo(0, 0);
  }

  /**
   * The click is counted even if the user is already on the login or signup page, where nothing
   * else happens.
   */
  protected login(): void {
    this.menuItemSelected('Login');
    if (this.isAt('/login') || this.isAt('/signup')) return;
    if (this.breakpoints.isMobile()) void this.router.navigate(['/login']);
    else void this.flows.open('needToLogin', 'open-needToLogin-modal-main-menu');
  }

  protected clickNotificationButton(): void {
    this.waitingQuestions.countAgain();
    this.connection.callUnlessImpersonating('acknowledgeNotifications');
    if (this.breakpoints.isMobile()) void this.router.navigate(['/notifications']);
    else this.notificationsPopup()?.show(this.bell()!.nativeElement);
  }

  /** Opens the control panel, whose `adminGuard` ends the impersonation. */
  protected stopImpersonating(): void {
    void this.router.navigate(['/control-panel']);
  }

  private follow({ notifications }: User): void {
    // Reads the user again after the delay, so the record sent is the one current by then, not the
    // one passed in.
    setTimeout(() => this.analytics.segmentIdentify(this.user()), 1000);
    if (notifications) this.helpers.updateAppBadge(notifications.unAcknowledgedNotifications);
  }
}
