/*
 * Puts the login panel in a modal that works in two settings. In the `needToLogin` outlet it opens
 * by itself after the first render; elsewhere, other code calls `showNeedToLoginModal`, optionally
 * with an action to run after the login. When the modal hides, `endLogin` resets the panel and
 * calls `leaveOutlet`, which normally closes the outlet. Changing to the password recovery hides
 * the modal too, so `isRecoveringPassword` tells `leaveOutlet` that the flow goes on.
 */
import {
  afterNextRender,
  ApplicationRef,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { ActivatedRoute, PRIMARY_OUTLET } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Loader } from '@app/kit/loader';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Accounts } from '@app/data/accounts';
import { onFirstValue } from '@app/data/on-first-value';
import { AnalyticsService } from '@app/services/analytics.service';
import { currentPath } from '@app/services/current-path';
import { FlowOutlet, FlowOutlets } from '@app/services/flow-outlets';
import { WelcomeService } from '@app/services/welcome.service';
import { LoginPanelComponent } from './login-panel';
import { PasswordRecoveryComponent } from './password-recovery';
import { ReturnUrl } from './return-url';

const FROM_MAIN_MENU = 'open-needToLogin-modal-main-menu';
/**
 * Values of the `state` route parameter with which the dialog opens by itself in its outlet. The
 * one from the main menu also shows the button for creating a doctor account.
 */
const entryStates = ['open-needToLogin-modal', FROM_MAIN_MENU];

@Component({
  selector: 'need-to-login',
  template: `
    <kv-modal class="tiny" noActions [label]="'Conectează-te' | i18n" (onModalHide)="endLogin()">
      <modal-content>
        @defer (when wasShown(); prefetch on idle) {
          <login-panel
            #panel
            [class.from-menu]="isFromMainMenu"
            [selectedDoctor]="selectedDoctor()"
            [virtualPracticeUsername]="virtualPracticeUsername()"
            [showCreateDoctorAccountButton]="isFromMainMenu"
            (hideModalEvent)="leaveAfterLogin()"
            (showRecoverPasswordModalEvent)="showRecoverPasswordModal()"
          />
        } @placeholder {
          <div class="panel-placeholder" [class.from-menu]="isFromMainMenu">
            <div class="ui active centered inline loader"></div>
          </div>
        }
      </modal-content>
    </kv-modal>
    @defer (when wasShown(); prefetch on idle) {
      <password-recovery #recovery (closed)="leaveOutlet()" />
    }
  `,
  styles: `
    .panel-placeholder,
    login-panel {
      min-height: 22.5rem;
    }
    .from-menu {
      min-height: 29.5rem;
    }
  `,
  imports: [TranslatePipe, Loader, LoginPanelComponent, PasswordRecoveryComponent, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NeedToLoginComponent {
  private readonly accounts = inject(Accounts);
  private readonly app = inject(ApplicationRef);
  private readonly analytics = inject(AnalyticsService);
  private readonly outlets = inject(FlowOutlets);
  private readonly route = inject(ActivatedRoute);
  private readonly returnUrl = inject(ReturnUrl);
  private readonly welcome = inject(WelcomeService);
  private readonly path = currentPath();

  readonly selectedDoctor = input<string>();

  readonly needToLogInModal = viewChild.required(KvModalComponent);
  private readonly loginPanel = viewChild<LoginPanelComponent>('panel');
  private readonly passwordRecovery = viewChild<PasswordRecoveryComponent>('recovery');

  /**
   * Never goes back to false, so the deferred panel and recovery dialog load at the first opening
   * and then stay. That is why the panel has to be reset at each closing.
   */
  protected readonly wasShown = signal(false);
  /**
   * The path '/dr/north-clinic/team' gives 'north-clinic', and '/doctors/overview' gives
   * undefined.
   */
  protected readonly virtualPracticeUsername = computed(() => /^\/dr\/([^/]+)/.exec(this.path())?.[1]);
  protected readonly isFromMainMenu = this.route.snapshot.params['state'] === FROM_MAIN_MENU;
  private isRecoveringPassword = false;
  private runAfterLogin: (() => void) | undefined;

  constructor() {
    // Outside its own outlet the component stays closed until `showNeedToLoginModal` is called.
    if (!this.isInOutlet) return;
    afterNextRender(() => {
      const isEntry = entryStates.includes(this.route.snapshot.params['state']);
      // For a signed-in user or another `state` there is nothing to show, so the outlet is closed
      // instead of staying active without a dialog.
      if (isEntry && !this.accounts.userId()) this.showNeedToLoginModal();
      else this.leaveOutlet();
    });
  }

  /** Opens the dialog even if the user is already signed in: callers must check this first. */
  showNeedToLoginModal(runAfterLogin?: () => void): void {
    // Overwrites the action of an earlier opening, even with undefined. Otherwise an action from a
    // login that the user gave up would run after a later, unrelated one.
    this.runAfterLogin = runAfterLogin;
    this.analytics.segmentTrack('Need To Login Modal', {});
    this.wasShown.set(true);
    this.needToLogInModal().show({ autofocus: false });
  }

  hideModal(): void {
    this.needToLogInModal().hide();
  }

  protected showRecoverPasswordModal(): void {
    // `open` hides the login dialog, which calls `leaveOutlet` immediately.
    this.isRecoveringPassword = true;
    this.passwordRecovery()?.open();
    // Must be false again before the recovery dialog closes: its `closed` event also calls
    // `leaveOutlet`, which then has to close the outlet.
    this.isRecoveringPassword = false;
  }

  protected leaveAfterLogin(): void {
    this.returnUrl.leaveTemporaryPage();
    // Use the application's injector, because this component may be destroyed before the user's record has loaded.
    const isReady = () => !this.welcome.isWelcoming() && this.accounts.user();
    // The action waits until the user's record has loaded and the welcome is over, so it can rely
    // on both.
    if (this.runAfterLogin) onFirstValue(isReady, this.runAfterLogin, this.app.injector);
    this.hideModal();
  }

  protected endLogin(): void {
    this.loginPanel()?.resetComponent();
    this.leaveOutlet();
  }

  /**
   * Closes the flow, or keeps it open under another state while the password recovery takes over.
   * On an ordinary page the route's outlet is the primary one, so `needToLogin` is closed instead;
   * in a flow outlet, that outlet itself is closed. During the change to recovery, the URL is
   * updated only if this component is in its own outlet.
   */
  protected leaveOutlet(): void {
    const { outlet } = this.route;
    if (!this.isRecoveringPassword) {
      void this.outlets.close(outlet === PRIMARY_OUTLET ? 'needToLogin' : (outlet as FlowOutlet));
    } else if (this.isInOutlet) void this.outlets.open('needToLogin', 'passwordRecovery');
  }

  private get isInOutlet(): boolean {
    return this.route.outlet === 'needToLogin';
  }
}
