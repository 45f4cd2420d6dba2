import { computed, inject, Injectable, linkedSignal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { doctorPreview } from '@app/conversations/doctor-preview';
import { Accounts } from '@app/data/accounts';
import { answerOf } from '@app/data/answer-of';
import { Questions, Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { featureFlag } from '@app/services/feature-flag';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { Question } from '@model/records/question';
import { ConversationPanel, panelsOf } from '@model/rules/conversation-panels';
import { doctorsOf } from '@model/rules/question-doctors';

/** What the panels of one open question share. The next question gets a store, and panels, of its own. */
@Injectable()
export class ConversationStore {
  private readonly accounts = inject(Accounts);
  readonly userId = this.accounts.userId;
  readonly user = this.accounts.user;
  readonly role = this.accounts.role;

  readonly questionId: string = inject(ActivatedRoute).snapshot.params['questionId'];
  /** Whoever provides the store sees to it that the record is here. */
  readonly question = linkedSignal<Question | undefined, Question>({
    source: () => Questions.get(this.questionId),
    computation: (question, before) => question ?? before!.value,
  }).asReadonly();

  private readonly doctorIds = computed(() => doctorsOf(this.question()));
  private readonly doctors = subscribeTo('doctors', () => [this.doctorIds()]);
  readonly doctorPreview = doctorPreview(this.question);

  /** The thread up to this question, oldest first. */
  private readonly earlier = answerOf('getPreviousQuestions', () => {
    const { baseId, index } = this.question();
    return baseId && index ? [baseId, index] : null;
  });
  readonly previousQuestions = computed(() => this.earlier.value() ?? []);

  private readonly isPatient = () => this.role() === 'patient';
  private readonly isDoctor = () => this.role() === 'doctor';
  private readonly clarifications = featureFlag('clarificationsFlag', this.isDoctor);
  private readonly patientReportProblem = featureFlag('patientReportProblemFlag', this.isDoctor);
  private readonly duplicateQuestions = featureFlag('duplicateQuestionsFlag', this.isPatient);
  readonly scheduledEvents = featureFlag('scheduledEventsFlag', this.isPatient);
  readonly videoMeetings = featureFlag('videoMeetingsFlag', this.isPatient);
  readonly supportChat = featureFlag('supportChatFlag', this.isPatient);

  private readonly followUpPaid = answerOf('isQuestionPaid', () => {
    const { childId } = this.question();
    return childId && this.isDoctor() ? [childId] : null;
  });

  /** Everything that the screen consists of is known: nothing moves any more for want of it. */
  readonly isComplete = computed(
    () =>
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
  );

  private readonly panels = computed(() =>
    panelsOf(
      this.question(),
      { _id: this.userId(), role: this.role() },
      {
        clarifications: this.clarifications(),
        duplicateQuestions: this.duplicateQuestions(),
        patientReportProblem: this.patientReportProblem(),
        isFollowUpPaid: this.followUpPaid.value(),
      },
    ),
  );

  shows(panel: ConversationPanel): boolean {
    return this.panels().has(panel);
  }

  /** Of a doctor who was asked or has answered. */
  profileOf(doctorId: string | undefined): DoctorProfile | undefined {
    return Users.get(doctorId)?.doctorProfile;
  }
}
