/*
 * Draws the frame that the pseudo-doctor pages share and runs their ask button. The pages pass in
 * texts, a doctor and an explanation, while the pane reads the account itself. A click first waits
 * until it is known who is asking, and then leads to the login dialog, to the question form or,
 * for users without a patient profile, nowhere.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  viewChild,
} from '@angular/core';
import type { Params } from '@angular/router';
import { NeedToLoginComponent } from '@app/accounts/need-to-login';
import { CloseLink } from '@app/doctor-profile/close-link';
import { ProfileSection } from '@app/doctor-profile/profile-section';
import type { HowItWorksBase } from '@app/how-it-works/how-it-works-base';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { BusyDirective } from '@app/kit/busy';
import { ProfileImageSrcPipe } from '@app/pipes/profile-image-src.pipe';
import { Accounts } from '@app/data/accounts';
import { onFirstValue } from '@app/data/on-first-value';
import { FlowOutlets } from '@app/services/flow-outlets';
import { focusHeading } from '@app/services/focus-heading';
import { userAction } from '@app/services/user-action';
import type { User } from '@model/records/user';

/** A page for asking without choosing a doctor. */
@Component({
  selector: 'pseudo-doctor-pane',
  templateUrl: './pseudo-doctor-pane.html',
  styleUrls: ['../../doctor-profile/page-frame.css', './pseudo-doctor-pane.css'],
  imports: [
    BusyDirective,
    TranslatePipe,
    CloseLink,
    NeedToLoginComponent,
    ProfileImageSrcPipe,
    ProfileSection,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PseudoDoctorPane {
  private readonly accounts = inject(Accounts);
  private readonly flows = inject(FlowOutlets);
  private readonly injector = inject(Injector);
  protected readonly isMobile = inject(BreakpointService).isMobile;

  readonly doctor = input.required<User>();
  readonly subtitle = input.required<string>();
  readonly askLabel = input.required<string>();
  readonly responseTime = input.required<string>();
  readonly question = input.required<string>();
  readonly howItWorks = input.required<HowItWorksBase>();
  /**
   * With `booleanAttribute`, the bare attribute `isClosed` counts as true as well.
   */
  readonly isClosed = input(false, { transform: booleanAttribute });
  /** The query parameters to change when the question wizard opens. If null, all parameters are removed. */
  readonly wizardQuery = input<Params | null>(null);

  private readonly needToLogin = viewChild.required(NeedToLoginComponent);
  private readonly heading = viewChild<ElementRef<HTMLElement>>('heading');

  /**
   * Also false for visitors and while the user's record is loading.
   */
  protected readonly isDoctor = computed(() => !!this.accounts.user()?.doctorProfile);

  constructor() {
    focusHeading(this.heading);
  }

  protected readonly openModalRoute = userAction(async () => {
    const { userId, user, role } = this.accounts;
    // Waits only if there is a user id without a role, as right after a page load. Deciding
    // earlier would treat a patient as someone without a profile. The injector is passed because a
    // click runs outside the injection context.
    await new Promise((resolve) => onFirstValue(() => !userId() || role(), resolve, this.injector));
    // After the login, the whole action runs again, so the new user's role is awaited and checked
    // too.
    if (!userId()) this.needToLogin().showNeedToLoginModal(() => this.openModalRoute());
    else if (user()!.patientProfile) void this.flows.open('modal', 'open-modal', this.wizardQuery());
  }, '');
}
