/*
 * Prepares what the chat bubble of one question displays: its reference, fee, meeting time,
 * payment state and author. These values derive from the question input, some also from the
 * viewer's role or language, through signals, so they follow a changed record without any call.
 * The meeting day builds on the slot, which is withheld when the call was taken over. Invoices
 * open in a child component that is given just the question's id.
 */
import { DatePipe } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { callTakenOver, doctorFee } from '@app/conversations/doctor-fee';
import { Accounts } from '@app/data/accounts';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { DisplayInvoiceComponent } from '@app/invoices/display-invoice';
import { AttachedImagesComponent } from '@app/kit/attachments/attached-images';
import { AttachedMedicalImagisticsComponent } from '@app/kit/attachments/attached-medical-imagistics';
import { AttachedMedicalTestsComponent } from '@app/kit/attachments/attached-medical-tests';
import { AttachedVideoComponent } from '@app/kit/attachments/attached-video';
import { AskQuestionTimeByRolePipe } from '@app/pipes/ask-question-time-by-role.pipe';
import { ClockTimePipe } from '@app/pipes/clock-time.pipe';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import { HomeTimeNotePipe } from '@app/pipes/meeting-time.pipe';
import type { Question } from '@model/records/question';
import { getAnonymousId, referenceOf } from '@model/rules/anonymous-id';
import { paymentIsRefunded, paymentIsSuccessful } from '@model/rules/payments';
import { formatDate } from '@model/rules/time-zones';
import { slotOf } from '@model/rules/video-meeting-slots';
import { HOUR } from '@model/tables/durations';
import { ChatBubble } from './chat-bubble';
import { MessageFoot } from './message-foot';

@Component({
  selector: 'question-bubble',
  templateUrl: './question-bubble.html',
  styleUrl: './message.css',
  imports: [
    AskQuestionTimeByRolePipe,
    AttachedImagesComponent,
    AttachedMedicalImagisticsComponent,
    AttachedMedicalTestsComponent,
    AttachedVideoComponent,
    ChatBubble,
    ClockTimePipe,
    ConsultationTimePipe,
    DatePipe,
    DisplayInvoiceComponent,
    HomeTimeNotePipe,
    MessageFoot,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionBubble {
  readonly question = input.required<Question>();
  /** Hides the question's content while the patient edits the question. */
  readonly isHeadOnly = input(false, { transform: booleanAttribute });
  readonly isEarlier = input(false, { transform: booleanAttribute });

  protected readonly role = inject(Accounts).role;
  private readonly translate = inject(TranslateService);
  private readonly invoices = viewChild(DisplayInvoiceComponent);

  protected readonly reference = computed(() => referenceOf(this.question()));
  protected readonly fee = doctorFee(this.question);
  private readonly isLost = callTakenOver(this.question);
  /** The time of the video meeting. Hidden from doctors if a colleague has taken over the meeting. */
  protected readonly slot = computed(() => (this.isLost() ? undefined : slotOf(this.question())));
  /**
   * Read this only where slot() has a value: the assertion doesn't check anything, and an
   * undefined slot would throw here. An earlier question gets a short form, so January 5 becomes
   * "5 ianuarie" in ro-RO and "5 January" in en-GB; the current question goes through formatDate.
   */
  protected readonly day = computed(() => {
    const locale = this.translate.isDefaultLang ? 'ro-RO' : 'en-GB';
    const start = this.slot()!.startingTime;
    return this.isEarlier()
      ? start.toLocaleDateString(locale, { day: 'numeric', month: 'long' })
      : formatDate(start, locale);
  });
  protected readonly isRefunded = computed(() => paymentIsRefunded(this.question()));
  /**
   * A refunded payment still counts as paid, so a patient can reach the invoices after a refund
   * too. A missing type or a price of 0 gives false.
   */
  protected readonly hasInvoice = computed(() => {
    const isPaid = paymentIsSuccessful(this.question()) || this.isRefunded();
    return this.role() === 'patient' && isPaid && !!this.question().type?.price;
  });
  /**
   * The || also catches an empty nickname, which ?? would let through as a blank author. The
   * fallback joins the translated word and an id derived from the owner.
   */
  protected readonly author = computed(() => {
    const { patientDetails, owner } = this.question();
    return patientDetails?.nickname || `${this.translate.instant('Anonim')} ${getAnonymousId(owner)}`;
  });

  /**
   * The limit is exclusive: for a question created at 10:00, an askedAt of 11:00 gives false and
   * one millisecond later gives true. An undefined askedAt becomes NaN, and comparisons with NaN
   * are false, so a missing date never counts as late.
   */
  protected reachedDoctorLate(askedAt: Date | undefined): boolean {
    return this.role() === 'doctor' && Number(askedAt) - Number(this.question().createdAt) > HOUR;
  }

  /**
   * Call this only while the invoice component is rendered, because the view query is undefined
   * otherwise.
   */
  protected showInvoices(): void {
    this.invoices()!.open(this.question()._id);
  }
}
