/*
 * Loads one doctor and shows the public page or the practice page. The doctor's id comes from the
 * route, an input or the login; it drives a subscription, whose record passes through `doctorUser`
 * once the page may appear. `loadedDoctor` holds the first version of that record, on which the
 * page title, analytics, badges and medical tests depend, while the career follows later changes.
 * Patients who open the public page of their own doctor are sent to the practice page if there is
 * one. Testimonials load separately, batch by batch.
 */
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
import { OpenDialogs } from '@app/kit/modal/open-dialogs';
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
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { DoctorStatus } from './doctor-status';
import { DoctorSummary } from './doctor-summary';
import { InterpretedTests } from './interpreted-tests';
import { MyDoctors } from './my-doctors';
import { ProfileSection } from './profile-section';
import { ShowMore } from './show-more';
import { Testimonials } from './testimonials';

/** The number of characters of "about me" visible at first, and added by each click on "show more". */
const ABOUT_BATCH = 500;

/** A doctor's public page or practice page. */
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
  private readonly openDialogs = inject(OpenDialogs);
  private readonly router = inject(Router);
  private readonly translate = inject(TranslateService);
  /**
   * `paramMap` emits as soon as it is subscribed to, so the signal has a value from the start and
   * needs no undefined case.
   */
  private readonly routeParams = toSignal(inject(ActivatedRoute).paramMap, { requireSync: true });
  private readonly path = currentPath();
  protected readonly breakpoints = inject(BreakpointService);

  readonly virtualPracticeDoctorId = input<string>();
  readonly screen = input<'mobile' | 'tablet' | 'computer'>();
  /** True in the profile editor's preview. */
  readonly view = input(false);
  /** Emits the doctor's specialty when the doctor has loaded. */
  readonly doctorCategoryEvent = output<string | undefined>();

  protected readonly isVirtualPracticeProfile = computed(() => !!this.virtualPracticeDoctorId());
  protected readonly isCentred = computed(() => this.screen() === 'mobile' || this.screen() === 'tablet');
  /**
   * Reading `isOwnPublicProfile` before its declaration works because a computed signal runs its
   * function only when it is read.
   */
  protected readonly isClosable = computed(
    () => !this.isVirtualPracticeProfile() && !this.view() && !this.isOwnPublicProfile(),
  );
  protected readonly isOwnPublicProfile = computed(() => this.path() === '/profile/doctor-public-profile');

  // Request the feature flags before the doctor, so that the page doesn't change after it appears.
  protected readonly doctorsStatsFlag = featureFlag('doctorsStatsFlag');
  protected readonly videoMeetingsFlag = featureFlag('videoMeetingsFlag');

  private readonly routeDoctorId = computed(() => this.routeParams().get('doctorId'));
  /**
   * The route wins over the practice input, and the user's own id comes last, for pages that name
   * no doctor. The final `undefined` replaces a null id.
   */
  protected readonly doctorId = computed(
    () => this.routeDoctorId() ?? this.virtualPracticeDoctorId() ?? this.accounts.userId() ?? undefined,
  );
  private readonly subscription = subscribeTo('doctorProfiles', () => {
    // Reading the id, the user and the role here makes them dependencies, so the subscription
    // follows a change of doctor or login.
    const doctorId = this.doctorId();
    // Doctors' own records must load as a whole, because this subscription adds only the public part.
    const isOwnIncomplete = doctorId === this.accounts.userId() && !this.accounts.role();
    return doctorId && !isOwnIncomplete ? [[doctorId]] : null;
  });
  private readonly record = computed(() => Users.get(this.doctorId()));

  protected readonly myDoctorIds = computed(() => this.accounts.user()?.patientProfile?.myDoctors ?? []);
  protected readonly isMyDoctor = computed(() => this.myDoctorIds().includes(this.doctorId() ?? ''));
  /**
   * The user name of the practice to redirect to. It is undefined on the practice page itself,
   * which keeps the redirect from repeating.
   */
  private readonly practiceToOpen = computed(() =>
    this.isMyDoctor() && !this.isVirtualPracticeProfile()
      ? this.record()?.doctorProfile?.virtualPractice?.username
      : undefined,
  );

  /**
   * The doctor to display, or undefined while the page must wait. A logged-in user's record has to
   * arrive first, because only `myDoctors` tells whether a redirect is due; otherwise the public
   * page would flash up before the practice page.
   */
  protected readonly doctorUser = computed(() => {
    const isReaderKnown = !this.accounts.userId() || !!this.accounts.user();
    // An open dialog, such as the login, would disappear with this page.
    const isRightPage = !!this.openDialogs.topmost() || (isReaderKnown && !this.practiceToOpen());
    const isComplete = this.subscription.ready() && !!this.record()?.doctorProfile;
    return isRightPage && isComplete ? this.record() : undefined;
  });
  /**
   * Unlike an undefined `doctorUser`, which may just mean waiting, this is true only after the
   * subscription is ready and there is still no profile.
   */
  protected readonly isUnknown = computed(() => this.subscription.ready() && !this.record()?.doctorProfile);
  /** The doctor as first loaded, so that later changes of the record don't report the visit again. */
  private readonly loadedDoctor = linkedSignal<User | undefined, User | undefined>({
    source: this.doctorUser,
    // An update of the same doctor returns the previous object, so the signal doesn't notify its
    // readers. A different id, or undefined, replaces it.
    computation: (doctor, previous) => (doctor?._id === previous?.value?._id ? previous?.value : doctor),
  });

  /**
   * Must be read only while `doctorUser` is defined, as the assertions would otherwise fail at run
   * time.
   */
  protected readonly career = computed(() => careerOf(this.doctorUser()!.doctorProfile!));
  protected readonly badges = computed(() => this.loadedDoctor()?.doctorProfile?.badges);

  private readonly medicalTests = methodResource('getAllMedicalTests', () =>
    this.loadedDoctor()?.doctorProfile?.medicalTests?.length ? [] : null,
  );
  protected readonly supportedMedicalTestTypes = computed(() =>
    offeredTests(this.loadedDoctor(), this.medicalTests.value()),
  );
  /**
   * The doctor's own list of tests stands in while the details of all tests are loading.
   * Afterwards this is empty and `supportedMedicalTestTypes` takes over.
   */
  protected readonly awaitedTests = computed(
    () => (this.medicalTests.isLoading() && this.loadedDoctor()?.doctorProfile?.medicalTests) || [],
  );
  private readonly testimonialsOf = methodResources('getDoctorFeedbacks');
  /**
   * Builds the list of batches anew whenever a batch arrives or another is asked for. The start of
   * a batch depends on the length of those before it, so they load one after another: if three are
   * wanted and the first two bring 10 and 8, the third starts at 18.
   */
  private readonly testimonials = computed(() => {
    const doctorId = this.doctorId();
    if (!doctorId) return [];
    const batches: ReturnType<typeof this.testimonialsOf>[] = [];
    let received: number | undefined = 0;
    // Batches may be shorter than requested, so continue after the last received testimonial.
    while (batches.length < this.feedbackBatches() && received !== undefined) {
      const batch = this.testimonialsOf(doctorId, received, received + DOCTOR_FEEDBACKS_BATCH);
      batches.push(batch);
      const count: number | undefined = batch.value()?.feedbacks.length;
      // An unfinished batch has no count yet. The undefined value ends the loop, and the arrival
      // of the batch runs the computation again.
      received = count === undefined ? undefined : received + count;
    }
    return batches;
  });
  /**
   * Joins the batches received so far. The result is undefined, so nothing is shown, until the
   * first batch is there and allows it, and in any language but the default one.
   */
  protected readonly shownTestimonials = computed(() => {
    const batches = this.testimonials().map(({ value }) => value());
    if (!this.translate.isDefaultLang || !batches[0]?.showFeedbacks) return undefined;
    // Leaves out a batch that is still loading, so the earlier testimonials stay visible
    // meanwhile. In `left`, each received batch counts with its full size: if that were 10, a
    // total of 25 after two batches would leave 5.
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

  /**
   * Each section has a limit of its own, so that showing more of one leaves the others as they
   * are.
   */
  protected readonly currentWorkPlaceLimit = signal(CAREER_BATCH);
  protected readonly weLimit = signal(CAREER_BATCH);
  protected readonly conferencesLimit = signal(CAREER_BATCH);
  protected readonly certificationsLimit = signal(CAREER_BATCH);
  protected readonly papersLimit = signal(CAREER_BATCH);
  protected readonly membershipsLimit = signal(CAREER_BATCH);
  protected readonly educationLimit = signal(CAREER_BATCH);
  protected readonly aboutLimit = signal(ABOUT_BATCH);
  /**
   * The number of batches wanted, not received. Raising it makes `testimonials` request the next
   * one.
   */
  private readonly feedbackBatches = signal(1);

  private readonly heading = viewChild<ElementRef<HTMLElement>>('name');
  private readonly addEmail = viewChild<AddEmailComponent>('addEmail');
  protected readonly isEmailNeeded = signal(false);

  constructor() {
    // Gives a heading only when the doctor has loaded and the heading is rendered. Because
    // `loadedDoctor` ignores updates of the same doctor, these don't offer the heading again.
    focusHeading(() => this.loadedDoctor() && this.heading());
    // The request may come before the dialog is rendered. The flag then stays set, and the effect
    // runs again when the dialog appears.
    afterRenderEffect(() => {
      const dialog = this.addEmail();
      if (!this.isEmailNeeded() || !dialog) return;
      // Cleared before opening, so that one request opens the dialog once and the next can set the
      // flag again. Signals read while opening are untracked and can't rerun this effect.
      this.isEmailNeeded.set(false);
      untracked(() => dialog.open());
    });
    // Reports the id from the route only, so practice pages and the user's own profile don't count
    // here. The value "overview" in its place names no doctor.
    effect(() => {
      const doctorId = this.routeDoctorId();
      if (doctorId && doctorId !== 'overview') this.analytics.logFbViewContent(doctorId);
    });
    // Replace this page in the history, so that "back" doesn't redirect again.
    navigateWhen(this.practiceToOpen, (practice) =>
      this.router.navigate(['/dr', practice], { replaceUrl: true }),
    );
    // Runs once for each loaded doctor, not for each update of the record.
    effect(() => {
      const doctor = this.loadedDoctor();
      if (!doctor) return;
      const { category, titleCategory, summary } = doctor.doctorProfile!;
      // The summary fills in only for a null or undefined field. Empty texts are filtered out
      // below, so a category without a title gives just "Cardiologie", without a comma.
      const description = [category ?? summary?.specialty, titleCategory ?? summary?.title];
      this.helpers.setMetaTags(`${displayName(doctor)} | Kelvora`, description.filter(Boolean).join(', '));
      this.doctorCategoryEvent.emit(category);
    });
    // Membership may become known after the doctor has loaded. Since `isMyDoctor` is tracked once
    // the earlier conditions hold, the visit is then still reported.
    effect(() => {
      const doctor = this.loadedDoctor();
      if (!doctor || !this.isVirtualPracticeProfile() || !this.isMyDoctor()) return;
      this.analytics.logFbVirtualPracticeVisit(doctor.doctorProfile!.category ?? '', doctor._id);
    });
  }

  protected goToFeedbacks(): void {
    const section = document.getElementById('feedbacks');
    section?.scrollIntoView();
    // Moves the focus for keyboards and screen readers without a second scroll, as the line above
    // has already brought the section into view.
    section?.focus({ preventScroll: true });
  }

  /**
   * Serves as "show more" and as "try again": a failed batch is reloaded first, because the start
   * of the next one depends on its length.
   */
  protected getMoreDoctorFeedbacks(): void {
    const failed = this.testimonials().find(({ hasFailed }) => hasFailed());
    if (failed) void failed.reload();
    else this.feedbackBatches.update((batches) => batches + 1);
  }

  /**
   * Goes from 500 characters to 1000, then 1500, without an upper bound.
   */
  protected showMoreAbout(): void {
    this.aboutLimit.update((limit) => limit + ABOUT_BATCH);
  }
}
