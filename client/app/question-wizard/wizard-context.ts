import { computed, inject, Injectable, linkedSignal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { currentTime, liveTime } from '@app/data/clock';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { Questions, Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { dynamicQuestions } from '@app/services/dynamic-response-time';
import { DynamicDoctorService } from '@app/services/dynamic-doctor.service';
import { RouterParamSeervice } from '@app/services/router-param.service';
import { PricingContext, firstImageIsFree, specialtyAsked } from '@model/rules/price-lines';
import { doctorToAsk, isPseudoDoctor } from '@model/rules/question-doctors';
import { HOME_ZONE, readClock } from '@model/rules/time-zones';
import { ageNow } from '@model/rules/years';
import {
  DEFAULT_PAGE_SIZE,
  NIGHT_TIME_END_HOUR,
  NIGHT_TIME_START_HOUR,
  questionFilters,
} from '@model/tables/limits';
import { interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';
import { INSTRUCTIONS_RESTRICTED_VISIBILITY, VETERINARY_CATEGORY } from '@model/tables/specialties';
import { wizardEntries } from './wizard-entry';

const isNight = (hour: number) => hour >= NIGHT_TIME_START_HOUR && hour < NIGHT_TIME_END_HOUR;

@Injectable()
export class WizardContext {
  private readonly accounts = inject(Accounts);
  private readonly params = inject(RouterParamSeervice).paramsSnapshot();
  private readonly chosenSpecialty = inject(DynamicDoctorService).specialty;
  private readonly now = liveTime();

  private readonly state: string = inject(ActivatedRoute).snapshot.params['state'];
  /** Undefined if the URL contains no known kind of question. */
  readonly entry = wizardEntries[this.state];
  /** True if the URL says that the doctor answers for free. Used only for analytics. */
  readonly freeAnswer =
    this.state === 'open-free-followup-modal' ||
    (this.state === 'open-modal' && this.params['free'] === 'true');
  /** True if the wizard was opened at night in Romania, when answers may take longer. */
  readonly isNightTime = isNight(Number(readClock(currentTime(), HOME_ZONE).hour));
  private readonly practiceDoctorId: string | undefined = this.params['myDoctor'];
  readonly isPractice = !!this.practiceDoctorId;

  /** The id of the question from whose page the wizard was opened. */
  readonly parentId: string | undefined = this.params['questionId'];
  private readonly parentRecord = subscribeTo('question', () =>
    this.entry?.isFollowUp && this.parentId ? [this.parentId] : null,
  );
  readonly parent = computed(() => Questions.get(this.parentId));
  private readonly earlier = methodResource('getPreviousQuestions', () => {
    const { baseId, index } = this.parent() ?? {};
    return this.entry?.isFollowUp && baseId && index ? [baseId, index] : null;
  });
  /** The conversation's questions so far, oldest first. */
  readonly thread = computed(() => [...(this.earlier.value() ?? []), this.parent()]);
  /** The patient's current age, calculated from an earlier question. */
  readonly age = computed(() => {
    const [first] = this.thread();
    return first && ageNow(first, this.now());
  });
  /** The question for which the doctor has requested clarification. */
  readonly clarified = computed(() =>
    this.entry?.isFreeClarification
      ? this.thread().findLast((one) => one && !one.isFreeClarification)
      : undefined,
  );
  /** True if the doctor has allowed pictures in the clarification. */
  readonly doctorAllowsImages = computed(
    () => !!this.entry?.isFreeClarification && !!this.parent()?.answers?.[0]?.imagesInClarifications,
  );
  /** True if the question that is being clarified contains reports. */
  readonly hasReports = computed(() => {
    const { medicalTests = [], medicalImagistics = [] } = this.clarified() ?? {};
    return [...medicalTests, ...medicalImagistics].some(({ files }) => files?.length);
  });
  /** True if the field for pictures accepts PDF files. */
  readonly takesDocuments = computed(
    () => this.isPractice || this.hasReports() || !!this.clarified()?.type?.isForVirtualPractice,
  );
  readonly doctorId = computed((): string => {
    if (this.practiceDoctorId) return this.practiceDoctorId;
    if (!this.entry?.isFollowUp) return this.params['doctorId'] ?? '';
    const parent = this.parent();
    return (parent && doctorToAsk(parent)) ?? '';
  });
  readonly interpretsOnly = computed(() => this.doctorId() === interpretMedicalTestDoctor._id);
  readonly isPseudoDoctor = computed(() => isPseudoDoctor(this.doctorId()));
  private readonly doctorRecords = subscribeTo('doctorProfiles', () =>
    this.doctorId() && !this.isPseudoDoctor() ? [[this.doctorId()]] : null,
  );
  readonly doctorUser = computed(() => {
    const user = Users.get(this.doctorId());
    return user?.doctorProfile ? user : undefined;
  });
  readonly doctor = computed(() => this.doctorUser()?.doctorProfile);
  /** True if the form shows instructions for writing the question. */
  readonly showsChecklist = computed(
    () =>
      !this.entry?.isVideoMeeting &&
      !this.interpretsOnly() &&
      !INSTRUCTIONS_RESTRICTED_VISIBILITY.includes(this.doctor()?.category ?? ''),
  );
  readonly preference = computed(() =>
    this.entry?.isFollowUp ? this.parent()?.preference : this.chosenSpecialty(),
  );
  readonly includesExtras = computed(
    () => this.isPractice || !!this.entry?.isVideoMeeting || !!this.doctor()?.freeAnswer,
  );
  readonly specialty = computed(() => specialtyAsked(this.pricing(), this.preference()));
  readonly isVeterinary = computed(() => this.specialty() === VETERINARY_CATEGORY);
  readonly firstImageIsFree = computed(() =>
    firstImageIsFree(this.pricing(), { isFollowUp: !!this.entry?.isFollowUp, preference: this.preference() }),
  );

  readonly patient = computed(() => this.accounts.user()?.patientProfile);
  readonly conversationsExpire = methodResource('checkScheduledEventsActive', () =>
    this.entry?.isFollowUp ? [] : null,
  );
  /** The form opens only after these have loaded or failed: a late notice about an unpaid question would move it. */
  private readonly formRecords = [
    subscribeTo('medical-tests'),
    subscribeTo('featureFlags'),
    subscribeTo('questions', () => [DEFAULT_PAGE_SIZE, questionFilters.PATIENT, '']),
  ];
  private readonly dynamicQuestions = dynamicQuestions();
  readonly pricing = computed((): PricingContext => ({
    doctorId: this.doctorId(),
    doctor: this.doctor(),
    specialties: this.dynamicQuestions()?.categories,
    patient: this.patient(),
    parent: this.parent(),
    conversationsExpire: this.conversationsExpire.value(),
    now: this.now(),
  }));

  private readonly isThreadKnown = () =>
    !this.entry?.isFollowUp ||
    (this.parentRecord.ready() && !this.conversationsExpire.isLoading() && !this.earlier.isLoading());
  /**
   * Stays true, because the form must not close when data is reloaded before the payment, after a reconnect or for
   * another doctor.
   */
  private readonly isLoaded = linkedSignal<boolean, boolean>({
    source: () =>
      this.isThreadKnown() &&
      (this.isPseudoDoctor() || !this.doctorId() || this.doctorRecords.ready()) &&
      this.formRecords.every((records) => records.ready() || records.isRefused()),
    computation: (isLoaded, previous) => isLoaded || !!previous?.value,
  });
  readonly isKnown = computed(() => !!this.entry && !!this.accounts.user() && this.isLoaded());
}
