import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { AddEmailComponent } from '@app/accounts/add-email';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BackBar } from '@app/kit/back-bar';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { EmptyState } from '@app/kit/empty-state';
import { displayName, DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { LanguageOfPipe } from '@app/pipes/language-of.pipe';
import { SpecialtyLinePipe } from '@app/pipes/specialty-line.pipe';
import { WebAddressPipe } from '@app/pipes/web-address.pipe';
import { Accounts } from '@app/data/accounts';
import { methodResource, methodResources } from '@app/data/method-resource';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { AnalyticsService } from '@app/services/analytics.service';
import { currentPath } from '@app/services/current-path';
import { featureFlag } from '@app/services/feature-flag';
import { HelpersService } from '@app/services/helpers.service';
import { navigateWhen } from '@app/services/navigate-when';
import { focusHeading } from '@app/services/focus-heading';
import type { User } from '@model/records/user';
import { offeredTests } from '@model/rules/offered-tests';
import { DOCTOR_FEEDBACKS_BATCH } from '@model/tables/limits';
import { AwaitedDoctor } from './awaited-doctor';
import { CAREER_BATCH, careerOf } from './career';
import { CareerSection } from './career-section';
import { CloseLink } from './close-link';
import { ContactActions } from './contact-actions';
import { DoctorActivity } from './doctor-activity';
import { DoctorPortrait } from './doctor-portrait';
import { DoctorStatus } from './doctor-status';
import { DoctorSummary } from './doctor-summary';
import { InterpretedTests } from './interpreted-tests';
import { MyDoctors } from './my-doctors';
import { ProfileSection } from './profile-section';
import { ShowMore } from './show-more';
import { Testimonials } from './testimonials';

/** Characters of the doctor's own words shown at first, and added by each press of their button. */
const ABOUT_BATCH = 500;

/**
 * A doctor's public page: who the doctor is, and the ways to ask. It stands beside the directory's list, on the
 * doctor's practice page, in the doctor's own account and in the profile editor.
 */
@Component({
  selector: 'doctor-profile',
  templateUrl: './doctor-profile.html',
  styleUrls: ['./page-frame.css', './doctor-profile.css'],
  imports: [
    NgTemplateOutlet,
    LanguageOfPipe,
    TranslatePipe,
    AddEmailComponent,
    AwaitedDoctor,
    BackBar,
    DisplayNamePipe,
    WebAddressPipe,
    CareerSection,
    CloseLink,
    ContactActions,
    DoctorActivity,
    DoctorPortrait,
    DoctorStatus,
    DoctorSummary,
    EmptyState,
    InterpretedTests,
    MyDoctors,
    ProfileSection,
    ShowMore,
    SpecialtyLinePipe,
    Testimonials,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorProfileComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly helpers = inject(HelpersService);
  private readonly router = inject(Router);
  private readonly translate = inject(TranslateService);
  private readonly routeParams = toSignal(inject(ActivatedRoute).paramMap, { requireSync: true });
  private readonly path = currentPath();
  protected readonly breakpoints = inject(BreakpointService);

  /** Set by the practice page alone, and makes this one a practice page. */
  readonly virtualPracticeDoctorId = input<string>();
  /** The host's layout. */
  readonly screen = input<'mobile' | 'tablet' | 'computer'>();
  /** The profile editor's preview. */
  readonly view = input(false);
  /** The shown doctor's specialty, once for each doctor. */
  readonly doctorCategoryEvent = output<string | undefined>();

  protected readonly isVirtualPracticeProfile = computed(() => !!this.virtualPracticeDoctorId());
  protected readonly isCentred = computed(() => this.screen() === 'mobile' || this.screen() === 'tablet');
  /** It was opened from the directory's list. */
  protected readonly isClosable = computed(
    () => !this.isVirtualPracticeProfile() && !this.view() && !this.isOwnPublicProfile(),
  );
  protected readonly isOwnPublicProfile = computed(() => this.path() === '/profile/doctor-public-profile');

  // Asked for before the doctor, so that what hangs on them is right as soon as the doctor shows.
  protected readonly doctorsStatsFlag = featureFlag('doctorsStatsFlag');
  protected readonly videoMeetingsFlag = featureFlag('videoMeetingsFlag');

  private readonly routeDoctorId = computed(() => this.routeParams().get('doctorId'));
  protected readonly doctorId = computed(
    () => this.routeDoctorId() ?? this.virtualPracticeDoctorId() ?? this.accounts.userId() ?? undefined,
  );
  private readonly subscription = subscribeTo('doctorProfiles', () => {
    const doctorId = this.doctorId();
    return doctorId ? [[doctorId]] : null;
  });
  private readonly record = computed(() => Users.get(this.doctorId()));

  protected readonly myDoctorIds = computed(() => this.accounts.user()?.patientProfile?.myDoctors ?? []);
  protected readonly isMyDoctor = computed(() => this.myDoctorIds().includes(this.doctorId() ?? ''));
  /** Patients see a doctor of their own in the doctor's practice. */
  private readonly practiceToOpen = computed(() =>
    this.isMyDoctor() && !this.isVirtualPracticeProfile()
      ? this.record()?.doctorProfile?.virtualPractice?.username
      : undefined,
  );

  /** The doctor's live record; undefined until all of it is here, and until it is known who reads it. */
  protected readonly doctorUser = computed(() => {
    const isReaderKnown = !this.accounts.userId() || !!this.accounts.user();
    const isComplete = this.subscription.ready() && !!this.record()?.doctorProfile;
    return isReaderKnown && isComplete && !this.practiceToOpen() ? this.record() : undefined;
  });
  /** Nobody has this address, or none who answers patients. */
  protected readonly isUnknown = computed(() => this.subscription.ready() && !this.record()?.doctorProfile);
  /** The record as it came: what is asked for or told once for each doctor follows this one. */
  private readonly loadedDoctor = linkedSignal<User | undefined, User | undefined>({
    source: this.doctorUser,
    computation: (doctor, previous) => (doctor?._id === previous?.value?._id ? previous?.value : doctor),
  });

  protected readonly career = computed(() => careerOf(this.doctorUser()!.doctorProfile!));
  protected readonly badges = computed(() => this.loadedDoctor()?.doctorProfile?.badges);

  private readonly medicalTests = methodResource('getAllMedicalTests', () =>
    this.loadedDoctor()?.doctorProfile?.medicalTests?.length ? [] : null,
  );
  protected readonly supportedMedicalTestTypes = computed(() =>
    offeredTests(this.loadedDoctor(), this.medicalTests.value()),
  );
  protected readonly awaitedTests = computed(
    () => (this.medicalTests.isLoading() && this.loadedDoctor()?.doctorProfile?.medicalTests) || [],
  );
  private readonly testimonialsOf = methodResources('getDoctorFeedbacks');
  /** Batch after batch, as many as are wanted. */
  private readonly testimonials = computed(() => {
    const doctorId = this.doctorId();
    if (!doctorId) return [];
    const batches: ReturnType<typeof this.testimonialsOf>[] = [];
    let received: number | undefined = 0;
    // What one batch lacks comes with the next.
    while (batches.length < this.feedbackBatches() && received !== undefined) {
      const batch = this.testimonialsOf(doctorId, received, received + DOCTOR_FEEDBACKS_BATCH);
      batches.push(batch);
      const count: number | undefined = batch.value()?.feedbacks.length;
      received = count === undefined ? undefined : received + count;
    }
    return batches;
  });
  /** Patients write them in Romanian, and only Romanian readers see them. */
  protected readonly shownTestimonials = computed(() => {
    const batches = this.testimonials().map(({ value }) => value());
    if (!this.translate.isDefaultLang || !batches[0]?.showFeedbacks) return undefined;
    const here = batches.filter((batch) => !!batch);
    return {
      feedbacks: here.flatMap(({ feedbacks }) => feedbacks),
      count: batches[0].numFeedbacks,
      left: batches[0].numFeedbacks - here.length * DOCTOR_FEEDBACKS_BATCH,
    };
  });
  protected readonly isLoadingFeedbacks = computed(() =>
    this.testimonials().some(({ isLoading }) => isLoading()),
  );

  // How much of each list is shown. Another doctor's lists open as far.
  protected readonly currentWorkPlaceLimit = signal(CAREER_BATCH);
  protected readonly weLimit = signal(CAREER_BATCH);
  protected readonly conferencesLimit = signal(CAREER_BATCH);
  protected readonly certificationsLimit = signal(CAREER_BATCH);
  protected readonly papersLimit = signal(CAREER_BATCH);
  protected readonly membershipsLimit = signal(CAREER_BATCH);
  protected readonly educationLimit = signal(CAREER_BATCH);
  protected readonly aboutLimit = signal(ABOUT_BATCH);
  private readonly feedbackBatches = signal(1);

  private readonly heading = viewChild<ElementRef<HTMLElement>>('name');
  /** Loaded for the few who need it. */
  private readonly addEmail = viewChild<AddEmailComponent>('addEmail');
  protected readonly isEmailNeeded = signal(false);

  constructor() {
    focusHeading(() => this.loadedDoctor() && this.heading());
    afterRenderEffect(() => {
      const dialog = this.addEmail();
      if (!this.isEmailNeeded() || !dialog) return;
      this.isEmailNeeded.set(false);
      untracked(() => dialog.open());
    });
    effect(() => {
      const doctorId = this.routeDoctorId();
      if (doctorId && doctorId !== 'overview') this.analytics.logFbViewContent(doctorId);
    });
    // In place of this page, or the way back would lead here and on again.
    navigateWhen(this.practiceToOpen, (practice) =>
      this.router.navigate(['/dr', practice], { replaceUrl: true }),
    );
    effect(() => {
      const doctor = this.loadedDoctor();
      if (!doctor) return;
      const { category, titleCategory, summary } = doctor.doctorProfile!;
      const description = [category ?? summary?.specialty, titleCategory ?? summary?.title];
      this.helpers.setMetaTags(`${displayName(doctor)} | Kelvora`, description.filter(Boolean).join(', '));
      this.doctorCategoryEvent.emit(category);
    });
    effect(() => {
      const doctor = this.loadedDoctor();
      if (!doctor || !this.isVirtualPracticeProfile() || !this.isMyDoctor()) return;
      this.analytics.logFbVirtualPracticeVisit(doctor.doctorProfile!.category ?? '', doctor._id);
    });
  }

  /** The address follows by the link itself. */
  protected goToFeedbacks(): void {
    const section = document.getElementById('feedbacks');
    section?.scrollIntoView();
    section?.focus({ preventScroll: true });
  }

  protected getMoreDoctorFeedbacks(): void {
    const failed = this.testimonials().find(({ hasFailed }) => hasFailed());
    if (failed) void failed.reload();
    else this.feedbackBatches.update((batches) => batches + 1);
  }

  protected showMoreAbout(): void {
    this.aboutLimit.update((limit) => limit + ABOUT_BATCH);
  }
}
