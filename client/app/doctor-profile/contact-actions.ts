import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  output,
  viewChild,
} from '@angular/core';
import { NeedToLoginComponent } from '@app/accounts/need-to-login';
import { HowItWorksComponent } from '@app/how-it-works/how-it-works';
import { HowItWorksVideoComponent } from '@app/how-it-works/how-it-works-video';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { HowVirtualPracticeWorksComponent } from '@app/practice/how-virtual-practice-works';
import { passOnFrom } from '@app/question-wizard/question-draft';
import { AvailableVideoMeetingsIntervalsService } from '@app/services/available-video-meetings-intervals.service';
import { Drafts } from '@app/services/drafts';
import { FlowOutlet, FlowOutlets } from '@app/services/flow-outlets';
import type { User } from '@model/records/user';
import { takesQuestions } from '@model/rules/question-doctors';

/** The ways to reach the doctor, and what each of them costs. */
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
  private readonly meetingSlots = inject(AvailableVideoMeetingsIntervalsService);

  readonly doctor = input.required<User>();
  readonly isPractice = input.required<boolean>();
  /** The platform has video meetings; undefined until that is known. */
  readonly hasVideoMeetings = input<boolean>();
  /** The patient has no e-mail address yet, and needs one to ask this doctor. */
  readonly emailNeeded = output();

  private readonly needToLogin = viewChild.required(NeedToLoginComponent);
  protected readonly howItWorks = viewChild.required<{ showModal(): void }>('howItWorks');

  private readonly profile = computed(() => this.doctor().doctorProfile!);
  /** The reader is a doctor, who asks nobody here. */
  protected readonly isDoctor = computed(() => !!this.accounts.user()?.doctorProfile);
  private readonly isUnavailable = computed(() => !takesQuestions(this.profile(), this.isPractice()));
  /** Said of the doctor, or of the practice, whether or not it is open. */
  protected readonly isAway = computed(() => {
    const { status, virtualPractice } = this.profile();
    return this.isPractice() ? !virtualPractice?.status : status !== 'green';
  });
  /** Who is in no list is asked in the practice alone. */
  protected readonly canAsk = computed(
    () => !this.isDoctor() && !this.isUnavailable() && (this.isPractice() || !this.profile().hidden),
  );

  /** Their button has its place until it is known that the platform has none. */
  protected readonly offersVideoMeetings = computed(
    () => this.hasVideoMeetings() !== false && !!this.profile().videoMeeting,
  );
  /** As first known: what the platform switches later takes no explanation away from its reader. */
  private readonly hadVideoMeetings = linkedSignal<boolean | undefined, boolean | undefined>({
    source: this.hasVideoMeetings,
    computation: (isOn, previous) => previous?.value ?? isOn,
  });
  protected readonly explainsVideo = computed(
    () => !!this.hadVideoMeetings() && !!this.profile().videoMeeting,
  );
  /** The free slots; undefined until they are here, and after a failure. */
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

  /** What the practice's phone and video consultations are called; empty where there are none. */
  protected readonly consultation = computed(() => {
    const { phoneCall, videoCall } = this.profile().virtualPractice?.remoteConsultation ?? {};
    if (!this.isPractice() || !(phoneCall?.enabled || videoCall?.enabled)) return '';
    if (!phoneCall?.enabled) return 'Consultație video';
    return videoCall?.enabled ? 'Consultație telefonică/video' : 'Consultație telefonică';
  });

  constructor() {
    // What the patient had begun to write to this doctor is not lost.
    effect(() => {
      if (this.isUnavailable() && this.accounts.user()?.patientProfile)
        passOnFrom(this.drafts, this.doctor());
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

  /** Only patients write to doctors. Who still lacks something for it is asked for that first. */
  private mayWrite(pressed: () => void): boolean {
    const user = this.accounts.user();
    if (!user) {
      this.needToLogin().showNeedToLoginModal(pressed);
      return false;
    }
    if (!user.patientProfile) return false;
    // Without a payment nothing else would ask for the address to which the answer is announced.
    if (this.profile().freeAnswer && !user.emails?.[0]?.address) {
      this.emailNeeded.emit();
      return false;
    }
    return true;
  }

  private openFlow(outlet: FlowOutlet, state: string): void {
    const { _id } = this.doctor();
    const { freeAnswer, virtualPractice } = this.profile();
    // Whoever has just signed in may be on the way there.
    const isOwnDoctor = this.accounts.user()?.patientProfile?.myDoctors?.includes(_id);
    const isInPractice = this.isPractice() || (isOwnDoctor && !!virtualPractice?.username);
    void this.flows.open(outlet, state, { free: !!freeAnswer, myDoctor: isInPractice ? _id : undefined });
  }
}
