import { ChangeDetectionStrategy, Component, computed, ElementRef, inject, viewChild } from '@angular/core';
import { FormArray, FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { showErrors } from '@app/kit/form/form-rules';
import { AnalyticsService } from '@app/services/analytics.service';
import { userAction } from '@app/services/user-action';
import type { ConsultationDate } from '@model/records/video-meeting';
import {
  getAvailableHours,
  getAvailableMinutes,
  getNextWeek,
  MAX_CONSULTATION_DATES,
} from '@model/rules/consultation-dates';
import { ConfirmConsultationDatesComponent } from '../companions/confirm-consultation-dates';
import { ConsultationDatesChecklistComponent } from '../companions/consultation-dates-checklist';
import { ConversationStore } from '../conversation-store';

const part = (value: string | null) => new FormControl(value, Validators.required);

/** The parts of a time, in the order in which they are chosen. */
const parts = [
  { name: 'date', label: 'dată', options: getNextWeek() },
  { name: 'hour', label: 'oră', options: getAvailableHours() },
  { name: 'minute', label: 'minut', options: getAvailableMinutes() },
] as const;

/** A doctor answers a request for a remote consultation with times, the patient's own to begin with. */
@Component({
  selector: 'consultation-dates-form',
  templateUrl: './consultation-dates-form.html',
  styleUrl: './consultation-dates-form.css',
  imports: [ConfirmConsultationDatesComponent, ConsultationDatesChecklistComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConsultationDatesForm {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly store = inject(ConversationStore);
  private readonly confirmation = viewChild.required(ConfirmConsultationDatesComponent);

  protected readonly parts = parts;
  protected readonly maxDates = MAX_CONSULTATION_DATES;
  protected readonly consultationDates = new FormArray(
    (this.store.question().remoteConsultation?.consultationDates ?? [])
      .slice(0, MAX_CONSULTATION_DATES)
      .map((date) => this.rowOf({ ...date, isFromPatient: true })),
    Validators.required,
  );
  protected readonly consultationForm = new FormGroup({ consultationDates: this.consultationDates });

  /** Minutes, as the doctor's practice offers them. */
  protected readonly duration = computed(() => {
    const { phoneCall, videoCall } =
      this.store.user()?.doctorProfile?.virtualPractice?.remoteConsultation ?? {};
    const isPhoneCall = this.store.question().remoteConsultation?.voiceOrVideo === 'voice';
    return (isPhoneCall ? phoneCall : videoCall)?.duration;
  });

  protected addConsultationDate(): void {
    this.consultationDates.push(this.rowOf());
    this.analytics.log('AddConsultationDate', `{ item: ${this.consultationDates.length} }`);
  }

  protected removeConsultationDate(index: number): void {
    this.consultationDates.removeAt(index);
    this.consultationDates.markAsTouched();
    const newSize = this.consultationDates.length;
    this.analytics.log('RemoveConsultationDate', `{ item: ${index + 1}, newSize: ${newSize} }`);
  }

  protected sendConsultationDatesToPatient(): void {
    if (this.consultationForm.invalid) return showErrors(this.consultationForm, this.element);
    this.confirmation().open(this.chosenDates());
  }

  protected readonly onConfirmConsultationDates = userAction(async () => {
    const { questionId } = this.store;
    const consultationDates = this.chosenDates();
    await createOnce(
      () => this.connection.call('sendConsultationDatesToPatient', questionId, consultationDates),
      () => this.store.hasWritten(),
    );
    this.analytics.segmentTrack('Send Consultation Dates (Doctor)', { questionId, consultationDates });
  });

  private chosenDates(): ConsultationDate[] {
    return this.consultationDates.getRawValue() as ConsultationDate[];
  }

  private rowOf({ date, hour, minute, isFromPatient = false }: Partial<ConsultationDate> = {}) {
    return new FormGroup({
      date: part(date ?? null),
      hour: part(hour ?? null),
      minute: part(minute ?? null),
      isFromPatient: new FormControl(isFromPatient, { nonNullable: true }),
    });
  }
}
