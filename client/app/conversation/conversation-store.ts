/*
 * Holds the state of one open conversation and derives from it what the screen shows. The question
 * comes from the local `Questions` collection; from it follow the doctors to subscribe to, the
 * earlier questions to fetch and, together with the role and the feature flags, the set of panels
 * behind `shows`. Everything is a signal or reads signals, so changed data reaches the screen
 * without explicit refreshes. `isComplete` tells when enough has loaded for a first display.
 */
import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { doctorPreview } from '@app/conversations/doctor-preview';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { currentTime } from '@app/data/clock';
import { Questions, Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { dynamicQuestions } from '@app/services/dynamic-response-time';
import { featureFlag } from '@app/services/feature-flag';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { Question } from '@model/records/question';
import { awaitsClarification, holderOf } from '@model/rules/awaited-answers';
import { canBeAsked, doctorsOf, doctorToAsk, continuesInPractice } from '@model/rules/question-doctors';
import { appReviewIsDue } from './app-review';
import { ConversationPanel, panelsOf } from './conversation-panels';

/**
 * There is no `providedIn`, so a component or route has to provide the store. The question id is
 * read once from the route snapshot, which ties an instance to one question: another question
 * needs a new instance.
 */
@Injectable()
export class ConversationStore {
  private readonly accounts = inject(Accounts);
  readonly userId = this.accounts.userId;
  readonly user = this.accounts.user;
  readonly role = this.accounts.role;

  readonly questionId: string = inject(ActivatedRoute).snapshot.params['questionId'];
  /**
   * The displayed question. Its last version stays visible if the record is removed, or if the user loses access and
   * gets only the question's id.
   */
  readonly question = linkedSignal<Question | undefined, Question>({
    // A record with an `owner` replaces the value; a missing record or one reduced to its id keeps
    // the previous value. If the first read finds no record, the value is undefined despite the
    // type, so the store should be used only once the question is in the collection.
    source: () => Questions.get(this.questionId),
    computation: (question, before) => (question?.owner ? question : (before?.value ?? question!)),
  }).asReadonly();

  private readonly dynamicQuestions = dynamicQuestions();
  /**
   * The same doctor can appear in several roles, so the set removes duplicates, and
   * `filter(Boolean)` removes the empty strings that stand for an absent doctor.
   */
  private readonly doctorIds = computed(() => {
    const question = this.question();
    const ids = [...doctorsOf(question), doctorToAsk(question) ?? '', holderOf(question) ?? ''];
    return [...new Set(ids)].filter(Boolean);
  });
  private readonly doctors = subscribeTo('doctors', () => [this.doctorIds()]);
  readonly doctorPreview = doctorPreview(this.question);

  /** The conversation's previous questions, oldest first. */
  private readonly earlier = methodResource('getPreviousQuestions', () => {
    // The first question of a conversation has no `baseId` or an `index` of 0, and gives null
    // instead of arguments.
    const { baseId, index } = this.question();
    return baseId && index ? [baseId, index] : null;
  });
  readonly previousQuestions = computed(() => this.earlier.value() ?? []);

  private readonly isPatient = () => this.role() === 'patient';
  private readonly isDoctor = () => this.role() === 'doctor';
  readonly clarifications = featureFlag('clarificationsFlag', this.isDoctor);
  private readonly patientReportProblem = featureFlag('patientReportProblemFlag', this.isDoctor);
  private readonly duplicateQuestions = featureFlag('duplicateQuestionsFlag', this.isPatient);
  readonly scheduledEvents = featureFlag('scheduledEventsFlag', this.isPatient);
  readonly videoMeetings = featureFlag('videoMeetingsFlag', this.isPatient);
  readonly supportChat = featureFlag('supportChatFlag', this.isPatient);

  private readonly appReviewFlag = featureFlag(
    'doctorAppReviewFlag',
    () => !!window.cordova && this.isDoctor(),
  );
  readonly canReview = computed(() => !!this.appReviewFlag());
  readonly reviewIsDue = () => appReviewIsDue(this.user()?.doctorProfile?.appRatingReview, currentTime());

  private readonly followUpPaid = methodResource('isQuestionPaid', () => {
    const { childId } = this.question();
    return childId && this.isDoctor() ? [childId] : null;
  });

  /** True once the main data has loaded. Stays true during reloads, so that forms with unsent text stay visible. */
  readonly isComplete = linkedSignal<boolean, boolean>({
    // A flag that is still undefined counts as loading, while false counts as known.
    // `appReviewFlag` and `followUpPaid` are left out, so the screen doesn't wait for them.
    source: () =>
      !!this.role() &&
      this.doctors.ready() &&
      !this.earlier.isLoading() &&
      ![
        this.clarifications,
        this.patientReportProblem,
        this.duplicateQuestions,
        this.scheduledEvents,
        this.videoMeetings,
        this.supportChat,
      ].some((flag) => flag() === undefined),
    computation: (isKnown, before) => isKnown || !!before?.value,
  }).asReadonly();

  /**
   * Uses `doctorStatusIsOnline`, which is declared further down. That works because a computed
   * runs at its first read and not during construction.
   */
  private readonly panels = computed(() =>
    panelsOf(
      this.question(),
      {
        _id: this.userId(),
        role: this.role(),
        isVerified: !!this.user()?.doctorProfile?.verified,
      },
      {
        clarifications: this.clarifications(),
        duplicateQuestions: this.duplicateQuestions(),
        patientReportProblem: this.patientReportProblem(),
        isFollowUpPaid: this.followUpPaid.value(),
        isDoctorAway: !this.doctorStatusIsOnline(),
      },
    ),
  );

  readonly doctorStatusIsOnline = computed(() => this.isOnline(doctorToAsk(this.question())));

  /** The id of the doctor who has accepted but not answered the question. */
  readonly holder = computed(() => holderOf(this.question()));
  readonly hasWritten = computed(
    () => !!this.question().answers?.some(({ doctorId }) => doctorId === this.userId()),
  );
  readonly savesCard = signal(true);
  /** True if the patient had already read the answers when the page opened. */
  readonly isReadAgain = signal(false);

  shows(panel: ConversationPanel): boolean {
    return this.panels().has(panel);
  }

  /** Returns true if the patient's next question to this doctor goes to the doctor's own practice. */
  continuesInPractice(doctorId: string): boolean {
    const question = this.question();
    // A clarification names the doctor who requested it, and not the doctor whom the patient has chosen.
    const asked = [...this.previousQuestions(), question].findLast((one) => !one.isFreeClarification);
    const { chosenDoctor } = asked ?? question;
    return continuesInPractice({ ...question, chosenDoctor }, { doctorId, doctor: this.profileOf(doctorId) });
  }

  /**
   * The default covers `doctorToAsk` returning undefined. A video meeting counts as one only until
   * the first answer; after that, the doctor is judged as for a written question.
   */
  isOnline(doctorId = ''): boolean {
    const question = this.question();
    const doctor = this.profileOf(doctorId);
    return canBeAsked(
      { doctorId, doctor, specialties: this.dynamicQuestions()?.categories },
      {
        preference: question.preference,
        isVirtualPractice: this.continuesInPractice(doctorId),
        isVideoMeeting: question.isVideoMeeting && !question.answers?.length,
        isFreeClarification: awaitsClarification(question),
      },
    );
  }

  /**
   * Undefined for a doctor whose record isn't in the collection, so callers must cope with a
   * missing profile.
   */
  profileOf(doctorId: string | undefined): DoctorProfile | undefined {
    return Users.get(doctorId)?.doctorProfile;
  }
}
