/*
 * Lists proposed consultation times in a dialog and tells the parent when the doctor agrees to
 * them. The parent passes the times to `open`, and the event that follows carries no data, so the
 * parent must still have the times that it wants to send.
 */
import { ChangeDetectionStrategy, Component, output, signal, viewChild } from '@angular/core';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import type { ConsultationDate } from '@model/records/video-meeting';

/** Shows a doctor the times for a consultation once more before they go out. */
@Component({
  selector: 'confirm-consultation-dates',
  template: `
    <kv-modal class="small" title="Confirmă datele pentru consultație">
      <modal-content>
        <p>Ești sigur că vrei să propui aceste date?</p>
        <ul>
          @for (time of consultationDates(); track $index) {
            <li>{{ time | consultationTime }}</li>
          }
        </ul>
      </modal-content>
      <modal-actions>
        <button type="button" class="ui primary button" (click)="sendConsultationDates()">
          Propune intervale
        </button>
        <button closesModal>Modific</button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [ConsultationTimePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmConsultationDatesComponent {
  readonly confirmConsultationDatesModal = viewChild.required(KvModalComponent);
  readonly confirmConsultationDatesEvent = output();

  /**
   * Empty until the first `open`. The template tracks the entries by position, so equal times
   * don't clash.
   */
  protected readonly consultationDates = signal<readonly ConsultationDate[]>([]);

  open(consultationDates: readonly ConsultationDate[]): void {
    // Replaces the times of an earlier opening before the dialog appears.
    this.consultationDates.set(consultationDates);
    this.confirmConsultationDatesModal().show();
  }

  protected sendConsultationDates(): void {
    this.confirmConsultationDatesModal().hide();
    this.confirmConsultationDatesEvent.emit();
  }
}
