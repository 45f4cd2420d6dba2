/*
 * Lets an administrator assign doctors to a question and set the doctor's fee for it. The list of
 * candidates, the warning about the effects of a change and the fee form are all derived from the
 * `question` input, so they follow the record when the server changes it. Assigning a doctor and
 * saving the fee are separate server calls, each with its own error message. The surrounding
 * dialog reads `hasUnsavedSlot` to learn of unfinished input.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  viewChildren,
} from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { QuestionBubble } from '@app/conversation/question-bubble';
import { PatientPreview } from '@app/conversations/patient-preview';
import { liveTime } from '@app/data/clock';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { DoctorLine } from '@app/doctor-profile/doctor-line';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { DoctorSelect } from '@app/doctor-profile/doctor-select';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { money } from '@app/kit/form/form-rules';
import { followRecord, markSaved } from '@app/kit/form/form-value';
import { NumberFieldDirective } from '@app/kit/form/number-field';
import { IconButton } from '@app/kit/icon-button';
import { Toasts } from '@app/kit/toast/toasts';
import { AnswerCountPipe } from '@app/pipes/answer-count.pipe';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import { TimeLeftUntilPipe } from '@app/pipes/time-left-until.pipe';
import { errorToast, errorReasonToast, userAction } from '@app/services/user-action';
import type { Question } from '@model/records/question';
import type { User } from '@model/records/user';
import { roundNumber } from '@model/rules/vat';
import { awaitsClarification, holderOf } from '@model/rules/awaited-answers';
import { callAhead, callOf, isCallProven, isTimed } from '@model/rules/calls';
import { paymentIsRefunded, paymentIsSuccessful } from '@model/rules/payments';
import { takesQuestions } from '@model/rules/question-doctors';
import { MAX_DOCTOR_FEE } from '@model/tables/prices';
import { onlineDoctors } from '../shared/online-doctors';
import { UserNotifyComponent } from '../shared/user-notify';
import { AssignedDoctor } from './assigned-doctor';
import { DoctorTerms } from './doctor-terms';
import { GivenAnswer } from './given-answer';

@Component({
  selector: 'question-assignment',
  templateUrl: './question-assignment.html',
  styleUrl: './question-assignment.css',
  imports: [
    IconButton,
    AnswerCountPipe,
    AssignedDoctor,
    BusyDirective,
    DisplayNamePipe,
    DoctorLine,
    DoctorPortrait,
    DoctorSelect,
    DoctorTerms,
    FormField,
    GivenAnswer,
    NumberFieldDirective,
    PatientPreview,
    ProfilePicturePipe,
    QuestionBubble,
    ReactiveFormsModule,
    TimeLeftUntilPipe,
    UserNotifyComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionAssignment {
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly showError = errorToast('Doctorul nu a putut fi asignat.');

  readonly question = input.required<Question>();
  /** Emits when the administrator opens a doctor's account. */
  readonly navigated = output();

  private readonly online = onlineDoctors('assignDoctors');
  /**
   * Stays undefined as long as `online` has no list, which differs from an empty list, where no
   * doctor fits. A video meeting question also needs a doctor whose profile has `videoMeeting`.
   */
  protected readonly doctors = computed(() =>
    this.online()?.filter(
      ({ doctorProfile }) =>
        takesQuestions(doctorProfile) && (!this.question().isVideoMeeting || doctorProfile?.videoMeeting),
    ),
  );
  private readonly now = liveTime();
  /**
   * The order of the checks matters, as the first match returns: a refund, a closed question and a
   * missing payment hide the advice about changing doctors. An empty string means that there is
   * nothing to say. Reading `now` lets the notice change as time passes, even if the question
   * doesn't.
   */
  protected readonly notice = computed(() => {
    const question = this.question();
    if (paymentIsRefunded(question)) return 'Plata întrebării a fost restituită.';
    if (question.noAnswerNeeded) return 'Întrebarea este încheiată.';
    if (!paymentIsSuccessful(question)) return 'Întrebarea nu este plătită.';
    // Only an explicit `verified: false` makes a doctor inactive. A doctor whose record isn't
    // found in `Users` still counts as active, while a missing id doesn't.
    const isActive = (doctorId?: string) =>
      !!doctorId && Users.get(doctorId)?.doctorProfile?.verified !== false;
    const callHolder = callAhead(question, this.now())?.doctorIds[0];
    // For a call ahead that the patient requested, a new doctor has to agree on the time again.
    // The hint that the present doctor can move the time is added only if that doctor is active.
    if (callHolder && question.remoteConsultation)
      return `${isActive(callHolder) ? 'Ora o mută doctorul, din conversație. ' : ''}Dacă asignezi alt doctor, el trebuie să propună din nou ora consultației, iar pacientul să o confirme.`;
    // Reached with a call ahead only if the question has no `remoteConsultation`. Without a call
    // ahead, `callHolder` is undefined and `isActive` returns false.
    if (isActive(callHolder))
      return 'Consultația video rămâne la doctorul de acum, până când cel nou o acceptă sau îl scoți pe cel de acum din listă.';
    const call = callOf(question, this.now());
    // True for a timed call in stage 'held' for which `isCallProven` finds no proof. The notice
    // warns that changing the doctor then tells everyone at once that the call didn't take place.
    const isUnproven = call?.stage === 'held' && isTimed(call) && !isCallProven(question, call);
    // Both notices can apply at once and are then joined with a space. A condition that isn't met
    // leaves a falsy entry, which the filter removes.
    const notices = [
      isUnproven && 'Ora consultației a trecut. Dacă schimbi doctorul, toți citesc imediat că nu a avut loc.',
      isActive(holderOf(question)) &&
        'Ca să răspundă alt doctor, scoate-l din listă pe cel care a acceptat întrebarea, altfel ceilalți citesc că este preluată.',
    ].filter(Boolean);
    if (notices.length) return notices.join(' ');
    // The advice about clarifications appears only if neither notice above applies, and not for a
    // question that has a `childId`.
    return awaitsClarification(question) && !question.childId
      ? 'Dacă asignezi alt doctor, clarificările cerute ajung la el, nu la cel care le-a cerut.'
      : '';
  });
  protected readonly owner = computed(() => Users.get(this.question().owner));

  private readonly assignedDoctorPanels = viewChildren(AssignedDoctor);
  /**
   * One panel whose slot has an interval is enough. It is public because the dialog around this
   * component refuses to lose such a slot.
   */
  readonly hasUnsavedSlot = computed(() => this.assignedDoctorPanels().some(({ slot }) => slot()?.interval));

  protected readonly doctorFee = new FormControl<number | null>(null, [
    Validators.required,
    Validators.min(0),
    Validators.max(MAX_DOCTOR_FEE),
    money,
  ]);
  protected readonly feeForm = new FormGroup({ doctorFee: this.doctorFee });
  /**
   * The keys match the error names of Angular's `min` and `max` validators, and the upper limit in
   * the text is the one that the validator uses.
   */
  protected readonly feeErrors = {
    min: 'Onorariul nu poate fi negativ',
    max: `Onorariul poate fi de cel mult ${MAX_DOCTOR_FEE} lei`,
  };

  constructor() {
    // `DoctorTerms` reads the `MedicalTests` collection without subscribing to it, so the
    // subscription is made here once for the whole list.
    subscribeTo('medical-tests');
    followRecord(this.feeForm, () => {
      const { doctorFee } = this.question().type ?? {};
      // A fee other than 0 is rounded. A fee of 0 stays 0, and a missing fee becomes null, which
      // leaves the field empty and fails the `required` rule.
      return { doctorFee: doctorFee ? roundNumber(doctorFee) : (doctorFee ?? null) };
    });
  }

  protected readonly updateQuestionDoctorFee = userAction(async () => {
    // Read once, so that the call, the saved mark and the toast name the same fee even if the
    // field changes during the call.
    const fee = this.doctorFee.value;
    if (fee === null || this.doctorFee.invalid) return;
    await this.connection.call('updateQuestionDoctorFee', this.question()._id, fee);
    // Runs after the server has accepted the fee; a failed call leaves the form unsaved.
    markSaved(this.feeForm, { doctorFee: fee });
    this.toasts.success(`S-a actualizat onorariul doctorului pentru această întrebare: ${fee} lei`);
  }, errorReasonToast('EROARE! Nu s-a putut actualiza onorariul.'));

  /**
   * The doctors whose assignment is still under way. Several can be in the list, because
   * `assignDoctor` doesn't wait for an earlier call.
   */
  protected readonly awaited = signal<readonly User[]>([]);
  protected assignDoctor(doctor: User): void {
    this.awaited.update((others) => [...others, doctor]);
    // The catch comes before the finally, so a failure shows its toast and the doctor still leaves
    // `awaited`. Removal compares objects, so it needs the same `User` object that was added.
    void this.connection
      .call('assignDoctorToQuestion', doctor._id, this.question()._id)
      .catch(this.showError)
      .finally(() => this.awaited.update((all) => all.filter((other) => other !== doctor)));
  }
}
