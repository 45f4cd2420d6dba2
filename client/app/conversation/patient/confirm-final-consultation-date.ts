/*
 * Asks a patient to confirm one time for a consultation. The parent passes the time to open, the
 * template shows it from a signal, and confirming emits that same value back. Closing the modal in
 * another way emits nothing, so the parent learns only of a confirmation.
 */
import { ChangeDetectionStrategy, Component, output, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import type { ConsultationDate } from '@model/records/video-meeting';

/** Shows a patient the chosen time of a consultation once more before the doctor hears of it. */
@Component({
  selector: 'confirm-final-consultation-date',
  template: `
    <kv-modal class="small" [title]="'Confirmă data pentru consultație' | i18n">
      <modal-content>
        @if (consultationDate(); as time) {
          <p>
            {{ 'Ești sigur că vrei să confirmi această dată' | i18n }}? <b>{{ time | consultationTime }}</b>
          </p>
        }
      </modal-content>
      <modal-actions>
        <button type="button" class="ui primary button" (click)="sendConsultationDates()">
          {{ 'Confirmă' | i18n }}
        </button>
        <button closesModal>
          {{ 'Modific' | i18n }}
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [ConsultationTimePipe, TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmFinalConsultationDateComponent {
  readonly confirmFinalConsultationDateModal = viewChild.required(KvModalComponent);
  /** With the time that the patient has read. */
  readonly confirmFinalConsultationDateEvent = output<ConsultationDate>();

  protected readonly consultationDate = signal<ConsultationDate | undefined>(undefined);

  open(consultationDate: ConsultationDate): void {
    // Set before the modal is shown, so that the text doesn't show the time of an earlier opening.
    // The value stays after closing, until the next call.
    this.consultationDate.set(consultationDate);
    this.confirmFinalConsultationDateModal().show();
  }

  protected sendConsultationDates(): void {
    // An output runs the parent's handler synchronously, so the modal is told to close before that
    // handler starts.
    this.confirmFinalConsultationDateModal().hide();
    // The assertion relies on open having set the time before the patient could press the button.
    this.confirmFinalConsultationDateEvent.emit(this.consultationDate()!);
  }
}
