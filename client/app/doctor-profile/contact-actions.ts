import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  untracked,
  viewChild,
} from '@angular/core';
import { NeedToLoginComponent } from '@app/accounts/need-to-login';
import { HowItWorksComponent } from '@app/how-it-works/how-it-works';
import { HowItWorksVideoComponent } from '@app/how-it-works/how-it-works-video';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { onFirstValue } from '@app/data/on-first-value';
import { HowVirtualPracticeWorksComponent } from '@app/practice/how-virtual-practice-works';
import { moveToNextDoctor } from '@app/question-wizard/question-draft';
import { AvailableVideoMeetingsIntervalsService } from '@app/services/available-video-meetings-intervals.service';
import { Drafts } from '@app/services/drafts';
import { FlowOutlet, FlowOutlets } from '@app/services/flow-outlets';
import { RouterParamSeervice } from '@app/services/router-param.service';
import type { User } from '@model/records/user';
import { takesQuestions } from '@model/rules/question-doctors';

@Component({
  selector: 'contact-actions',
  templateUrl: './contact-actions.html',
  styleUrl: './contact-actions.css',
  imports: [
    NeedToLoginComponent,
    HowItWorksComponent,
    HowItWorksVideoComponent,
    HowVirtualPracticeWorksComponent,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContactActions {
  private readonly accounts = inject(Accounts);
  private readonly drafts = inject(Drafts);
  private readonly flows = inject(FlowOutlets);
  private readonly injector = inject(Injector);
  private readonly meetingSlots = inject(AvailableVideoMeetingsIntervalsService);

  readonly doctor = input.required<User>();
  readonly isPractice = input.required<boolean>();
  readonly hasVideoMeetings = input<boolean>();
  /** Emits when a patient must add an e-mail address before asking. */
  readonly emailNeeded = output();

  private readonly needToLogin = viewChild.required(NeedToLoginComponent);
  protected readonly howItWorks = viewChild.required<{ showModal(): void }>('howItWorks');

  private readonly profile = computed(() => this.doctor().doctorProfile!);
  protected readonly isDoctor = computed(() => !!this.accounts.user()?.doctorProfile);
  private readonly isUnavailable = computed(() => !takesQuestions(this.profile(), this.isPractice()));
  protected readonly isAway = computed(() => {
    const { status, verified, virtualPractice } = this.profile();
    return verified === false || (this.isPractice() ? !virtualPractice?.status : status !== 'green');
  });
  /** Doctors who are hidden from the list can't be asked on their public page. */
  protected readonly canAsk = computed(
    () => !this.isDoctor() && !this.isUnavailable() && (this.isPractice() || !this.profile().hidden),
  );

  /** Treat the feature flag as on while it is loading, so that the buttons don't jump. */
  protected readonly offersVideoMeetings = computed(
    () => this.hasVideoMeetings() !== false && !!this.profile().videoMeeting,
  );
  /** Ignores later changes of the feature flag, because they could close an open dialog. */
  private readonly hadVideoMeetings = linkedSignal<boolean | undefined, boolean | undefined>({
    source: this.hasVideoMeetings,
    computation: (isOn, previous) => previous?.value ?? isOn,
  });
  protected readonly explainsVideo = computed(
    () => !!this.hadVideoMeetings() && !!this.profile().videoMeeting,
  );
  private readonly availableIntervals = methodResource('getDoctorAvailableIntervals', () =>
    this.profile().videoMeeting ? [this.doctor()._id] : null,
  ).value;
  protected readonly canMeet = computed(
    () =>
      !!this.hasVideoMeetings() &&
      this.canAsk() &&
      !this.isPractice() &&
      Object.keys(this.availableIntervals() ?? {}).length > 0,
  );

  /** The label of the button for phone and video consultations. If empty, the button is hidden. */
  protected readonly consultation = computed(() => {
    const { phoneCall, videoCall } = this.profile().virtualPractice?.remoteConsultation ?? {};
    if (!this.isPractice() || !(phoneCall?.enabled || videoCall?.enabled)) return '';
    if (!phoneCall?.enabled) return 'Consultație video';
    return videoCall?.enabled ? 'Consultație telefonică/video' : 'Consultație telefonică';
  });

  constructor() {
    const { params } = inject(RouterParamSeervice);
    // Move the unsent question to the next doctor if this doctor is unavailable. Wait until the form has closed, because
    // an open form would save the question here again.
    effect(() => {
      const doctor = this.doctor();
      const isFlowOpen = !!params()['state'];
      if (this.isUnavailable() && !isFlowOpen && this.accounts.user()?.patientProfile)
        untracked(() => moveToNextDoctor(this.drafts, doctor));
    });
  }

  protected openModalRoute(): void {
    if (this.mayWrite(() => this.openModalRoute())) this.openFlow('modal', 'open-modal');
  }

  protected openVideoMeetingModalRoute(): void {
    if (!this.mayWrite(() => this.openVideoMeetingModalRoute())) return;
    this.meetingSlots.setIntervals(this.doctor()._id, this.availableIntervals()!);
    this.openFlow('modal', 'open-video-meeting-modal');
  }

  protected openVideoConsultationModalRoute(): void {
    if (this.mayWrite(() => this.openVideoConsultationModalRoute())) {
      this.openFlow('videoConsultation', 'open-modal');
    }
  }

  /**
   * Returns true if the user may ask. Otherwise requests a missing login or e-mail address, or repeats the click by
   * calling `pressed` once the user's record has loaded.
   */
  private mayWrite(pressed: () => void): boolean {
    const { userId, role } = this.accounts;
    if (userId() && !role()) {
      onFirstValue(() => !userId() || role(), pressed, this.injector);
      return false;
    }
    const user = this.accounts.user();
    if (!user) {
      this.needToLogin().showNeedToLoginModal(pressed);
      return false;
    }
    if (!user.patientProfile) return false;
    // Free questions need an e-mail address for notifications.
    if (this.profile().freeAnswer && !user.emails?.[0]?.address) {
      this.emailNeeded.emit();
      return false;
    }
    return true;
  }

  private openFlow(outlet: FlowOutlet, state: string): void {
    const { _id } = this.doctor();
    const { freeAnswer, virtualPractice } = this.profile();
    const isOwnDoctor = this.accounts.user()?.patientProfile?.myDoctors?.includes(_id);
    const isInPractice = this.isPractice() || (isOwnDoctor && !!virtualPractice?.username);
    // The first video meeting has the price on the doctor's public page, even for patients of the practice.
    const myDoctor = isInPractice && state !== 'open-video-meeting-modal' ? _id : undefined;
    void this.flows.open(outlet, state, { free: !!freeAnswer, myDoctor });
  }
}
