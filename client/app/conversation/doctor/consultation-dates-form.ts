/*
 * Lets a doctor propose consultation times to a patient, starting from an unsent draft, the
 * doctor's own standing proposal or the times the patient asked for. Rows are edited in the
 * device's time zone and converted back to Romanian time before they are compared, listed or sent.
 * Submitting validates the rows, asks for confirmation with a warning if an agreed call is
 * affected, and repeats this if the situation changed meanwhile. Changes are kept as a draft until
 * the proposal is sent.
 */
import { ChangeDetectionStrategy, Component, computed, ElementRef, inject, output } from '@angular/core';
import { FormArray, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import {
  toHomeZone,
  toDeviceZone,
  revalidateTimes,
  ProposedTimes,
  restoredTimes,
  TimeRow,
} from '@app/consultations/proposed-times';
import { currentTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { showErrors } from '@app/kit/form/form-rules';
import { formValue } from '@app/kit/form/form-value';
import { confirmation } from '@app/kit/modal/confirmation';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { Drafts, keepDraft } from '@app/services/drafts';
import { userAction } from '@app/services/user-action';
import type { ConsultationDate } from '@model/records/video-meeting';
import { agreedProposal, callAhead, callOf, standingProposal } from '@model/rules/calls';
import { distinctTimes, MAX_CONSULTATION_DATES, writtenTime } from '@model/rules/consultation-dates';
import { ConversationStore } from '../conversation-store';
import { keptTimes, timesDraft, timesKey } from './answer-draft';
import { ConsultationDatesChecklistComponent } from './consultation-dates-checklist';

@Component({
  selector: 'consultation-dates-form',
  templateUrl: './consultation-dates-form.html',
  styles: `
    form {
      display: grid;
      gap: 1rem;
      margin-top: 1rem;
    }
    .ui.button {
      margin: 0;
    }
  `,
  imports: [BusyDirective, ConsultationDatesChecklistComponent, ProposedTimes, ReactiveFormsModule],
  providers: [ConsultationTimePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConsultationDatesForm {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly store = inject(ConversationStore);
  private readonly confirm = confirmation();
  private readonly consultationTime = inject(ConsultationTimePipe);

  readonly sent = output();

  private readonly standing = computed(() => standingProposal(this.store.question()));
  /**
   * Tells whether the standing proposal comes from this doctor or from a colleague, which decides
   * both the initial times and the warning.
   */
  private readonly isOwnProposal = () => this.standing()?.doctorId === this.store.userId();
  /**
   * `initialTimes` runs during construction and reads the store, `standing` and `isOwnProposal`,
   * so those fields must stay above this one.
   */
  protected readonly consultationDates = new FormArray(this.initialTimes(), Validators.required);
  protected readonly consultationForm = new FormGroup({ consultationDates: this.consultationDates });

  /** The duration of the phone or video call, in minutes. */
  protected readonly duration = computed(() => {
    const { maxDuration, voiceOrVideo } = this.store.question().remoteConsultation ?? {};
    const { phoneCall, videoCall } =
      this.store.user()?.doctorProfile?.virtualPractice?.remoteConsultation ?? {};
    // The limit on the question comes first, then the doctor's setting for the kind of call.
    // Without a limit, a voice call with a `phoneCall` duration of 20 gives 20. A 0 counts as
    // missing at both steps.
    return maxDuration || (voiceOrVideo === 'voice' ? phoneCall : videoCall)?.duration || undefined;
  });

  private readonly times = formValue(this.consultationDates);

  /**
   * `timesDraft` also records when the standing proposal was made, so that `keptTimes` can ignore
   * the draft once there is a newer one. The second function reads `onConfirmConsultationDates`,
   * which is initialised further down, so it can't run before construction is complete.
   */
  private readonly draft = keepDraft(
    () => timesKey(this.store.questionId),
    () =>
      this.onConfirmConsultationDates.isBusy()
        ? undefined
        : timesDraft(this.standing(), this.times() as ConsultationDate[]),
  );

  removeDraft(): void {
    this.draft.discard();
  }

  protected async sendConsultationDatesToPatient(): Promise<void> {
    let warning: string | undefined;
    let isSure: boolean;
    // Check again after the confirmation, because a proposed time may now be in the past.
    do {
      if (!this.isReady()) return showErrors(this.consultationForm, this.element);
      // Remembered for the check at the end of the loop. If an agreed call turns into a held one
      // while the dialog is open, the text differs and the doctor is asked again with the new
      // warning.
      warning = this.warning();
      isSure = await this.confirm({
        title: 'Confirmă datele pentru consultație',
        warning,
        text: `${warning || this.agreedTime() ? 'Pacientul va trebui să aleagă din nou. ' : ''}Ești sigur că vrei să propui aceste date?`,
        list: this.chosenDates().map((time) => this.consultationTime.transform(time)!),
        yes: 'Propune intervale',
        no: 'Modific',
        yesFirst: true,
      });
    } while (isSure && !(this.isReady() && warning === this.warning()));
    // Answering no ends the loop as well, and then nothing is sent and the draft stays.
    if (isSure) await this.onConfirmConsultationDates();
  }

  readonly onConfirmConsultationDates = userAction(async () => {
    const { questionId } = this.store;
    // Read from the form again when sending, not taken from the dialog's list.
    const consultationDates = this.chosenDates();
    await this.connection.call('sendConsultationDatesToPatient', questionId, consultationDates);
    // Comes after the call, so that a failed attempt leaves the draft in place.
    this.removeDraft();
    this.analytics.segmentTrack('Send Consultation Dates (Doctor)', { questionId, consultationDates });
    return () => this.sent.emit();
  }, 'Intervalele nu au putut fi trimise pacientului.');

  private isReady(): boolean {
    // Whether a time is still acceptable depends on the clock, so the last validation may be out
    // of date even if no row has changed.
    revalidateTimes(this.consultationDates);
    return this.consultationForm.valid;
  }

  /** Returns how a new proposal would affect the agreed phone or video call. */
  private warning(): string | undefined {
    const agreed = agreedProposal(this.store.question())?.finalConsultationDate;
    const hour = agreed && this.consultationTime.transform(agreed);
    const stage = callOf(this.store.question(), currentTime())?.stage;
    if (stage === 'agreed') {
      // A colleague's call survives if its time is among the chosen ones. With 10:00 agreed with a
      // colleague, choosing 10:00 and 11:00 gives no warning, while 11:00 alone does. For the
      // doctor's own proposal the warning appears in either case.
      const takesOverCall =
        !this.isOwnProposal() &&
        this.chosenDates().some((time) => writtenTime(time) === writtenTime(agreed!));
      return takesOverCall ? undefined : `Consultația stabilită pentru ${hour} nu va mai avea loc!`;
    }
    return stage === 'held'
      ? `Dacă apelul din ${hour} a avut loc, nu trimite: pacientul află că nu a avut loc, iar onorariul se anulează.`
      : undefined;
  }

  /** Returns the time of the agreed phone or video call while the call is ahead. */
  private agreedTime(): ConsultationDate | undefined {
    const question = this.store.question();
    return callAhead(question, currentTime()) && agreedProposal(question)?.finalConsultationDate;
  }

  private initialTimes(): TimeRow[] {
    const question = this.store.question();
    // `inject` works here only because this method is called from a field initialiser. An empty
    // kept list is truthy too, so a doctor who removed every row does not get the suggestions
    // again.
    const kept = keptTimes(inject(Drafts), question);
    // Drafts contain times in the device's time zone, proposals Romanian time.
    if (kept) return restoredTimes(kept);
    // Undefined once the call is no longer ahead; the filter below then keeps the whole proposal.
    const agreed = this.agreedTime();
    const { consultationDates: requested = [] } = question.remoteConsultation ?? {};
    // Start with the doctor's own proposal without the agreed time. If there is none, start with the time that the patient
    // has agreed with a colleague, and the times that the patient requested.
    const proposed = this.isOwnProposal()
      ? this.standing()?.remoteConsultation.consultationDates?.filter(
          (time) => !agreed || writtenTime(time) !== writtenTime(agreed),
        )
      : [...(agreed ? [agreed] : []), ...requested].map((time) => ({ ...time, isFromPatient: true }));
    // Duplicates go first, because the agreed time is often among the requested ones. The cut
    // comes last, since the agreed time can push the list over the limit. An own proposal without
    // times gives no rows.
    return restoredTimes(distinctTimes(proposed ?? []).map(toDeviceZone)).slice(0, MAX_CONSULTATION_DATES);
  }

  /**
   * Undoes the conversion from `initialTimes`. The dialog's list, the warning and the sent
   * proposal all use this result; without the conversion, the comparison with the agreed time
   * would fail on a device in another time zone.
   */
  private chosenDates(): ConsultationDate[] {
    return distinctTimes((this.consultationDates.getRawValue() as ConsultationDate[]).map(toHomeZone));
  }
}
