/*
 * Turns one question into the values that its card in the list of conversations displays: text,
 * time, status, fee and the other party. The values are computed signals over the `question`
 * input, the user's role and the clock, so a card updates itself when one of them changes. Rules
 * shared with other code live in helpers such as `statusForPatient` and `doctorFee`, and this
 * class decides which of them apply to the role.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { orderKey, resultIsAwaited } from '@app/payment/pending-card-payment';
import { AnonymousIdPipe } from '@app/pipes/anonymous-id.pipe';
import { AskQuestionTimeByRolePipe } from '@app/pipes/ask-question-time-by-role.pipe';
import { AgoPipe } from '@app/pipes/human-relative-time.pipe';
import { HomeTimeNotePipe, MeetingTimePipe } from '@app/pipes/meeting-time.pipe';
import { TruncatePipe } from '@app/pipes/truncate.pipe';
import { Accounts } from '@app/data/accounts';
import { liveTime } from '@app/data/clock';
import { Drafts } from '@app/services/drafts';
import type { Question } from '@model/records/question';
import { callAhead } from '@model/rules/calls';
import { slotOf } from '@model/rules/video-meeting-slots';
import { DiscountType } from '@model/tables/codes';
import { QuestionFilter, questionFilters } from '@model/tables/limits';
import { dynamicDoctor } from '@model/tables/pseudo-doctors';
import { statusForDoctor, statusForPatient } from './conversation-status';
import { callTakenOver, doctorFee } from './doctor-fee';
import { doctorPreview } from './doctor-preview';
import { PatientPreview } from './patient-preview';

@Component({
  selector: '[conversation-preview]',
  templateUrl: './conversation-preview.html',
  styleUrl: './conversation-preview.css',
  imports: [
    DecimalPipe,
    DoctorPortrait,
    TranslatePipe,
    AnonymousIdPipe,
    AskQuestionTimeByRolePipe,
    AgoPipe,
    HomeTimeNotePipe,
    MeetingTimePipe,
    TruncatePipe,
    PatientPreview,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConversationPreviewComponent {
  private readonly accounts = inject(Accounts);
  private readonly drafts = inject(Drafts);
  /**
   * Passed to the rules that depend on time: whether a call is still ahead and whether a payment
   * result is still awaited.
   */
  private readonly now = liveTime();

  readonly question = input.required<Question>();
  readonly filter = input<QuestionFilter>();
  readonly showsName = input(false);

  protected readonly role = this.accounts.role;
  protected readonly isAssigned = computed(() => this.filter() === questionFilters.DOCTOR_ASSIGNED);
  protected readonly isDynamic = computed(() => this.question().chosenDoctor === dynamicDoctor._id);
  protected readonly isInvited = computed(
    () => this.question().discountProperties?.discountType === DiscountType.DOCTOR,
  );
  /**
   * The helper receives the signal itself, not its value, so the result follows later changes of
   * the input. This field must stay below `question`, because class fields are initialised from
   * top to bottom.
   */
  private readonly isLost = callTakenOver(this.question);
  /** The start of the booked video meeting or agreed call. Undefined for doctors if a colleague holds it. */
  protected readonly start = computed(() => {
    if (this.isLost()) return undefined;
    const slot = slotOf(this.question());
    // A booked video slot takes precedence over an agreed call.
    if (slot) return slot.startingTime;
    const call = callAhead(this.question(), this.now());
    // Doctors see the time of a call only if they are among its `doctorIds`. Other roles see it
    // regardless. `userId()` is read only for doctors, who are signed in.
    const isShown = this.role() !== 'doctor' || call?.doctorIds.includes(this.accounts.userId()!);
    return isShown ? call?.startingTime : undefined;
  });
  /**
   * The newest state of the text: the first answer, or the description while there is no answer.
   * An empty answer also falls back to the description, because of `||`.
   */
  protected readonly text = computed(
    () => this.question().answers?.[0]?.answer || this.question().description,
  );

  /**
   * For other roles the function returns undefined, so no doctor is looked up. `doctorPreview`
   * calls `inject`, so it has to run in a field initialiser or constructor.
   */
  protected readonly counterpartyUser = doctorPreview(() =>
    this.role() === 'patient' ? this.question() : undefined,
  );
  protected readonly showNotSeenIndicator = computed(() => {
    const answer = this.question().answers?.[0];
    return !!answer && !answer.seen;
  });
  /**
   * Administrators get no status. For patients, the stored record of a card payment decides
   * whether to wait for its result or to report an error.
   */
  protected readonly status = computed(() => {
    if (this.role() === 'patient') {
      const payment = this.drafts.read(orderKey(this.question()._id));
      return statusForPatient(this.question(), resultIsAwaited(this.question(), payment, this.now()));
    }
    return this.role() === 'doctor' ? statusForDoctor(this.question(), this.accounts.userId()) : undefined;
  });

  protected readonly fee = doctorFee(this.question);
}
