/*
 * Shows the time of a video meeting and lets the patient replace it when it is no longer free. A
 * click opens the dialog and creates the calendar in it, which writes the choice to
 * `videoMeetingDetails`. Saving sends this choice to the server and closes the dialog on success.
 * If the interval was booked meanwhile, the dialog stays open and the calendar is told, so that
 * the patient can choose again.
 */
import { ChangeDetectionStrategy, Component, inject, signal, viewChild } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { ClockTimePipe } from '@app/pipes/clock-time.pipe';
import { MeetingDayPipe } from '@app/pipes/meeting-time.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { errorToast, userAction } from '@app/services/user-action';
import { VideoMeetingCalendarComponent } from '@app/video-meetings/video-meeting-calendar';
import type { VideoMeetingDetails } from '@model/records/video-meeting';
import { ConversationStore } from '../conversation-store';
import { VideoMeeting } from '../video-meeting';

/** The time of a video meeting. The patient can change it only if this time is no longer free. */
@Component({
  selector: 'slot-field',
  template: `
    <div class="field" [class.error]="meeting.needsNewSlot()">
      <span id="slot-label">{{ 'Data și ora programării' | i18n }}</span>
      <button
        type="button"
        class="ui fluid button"
        aria-labelledby="slot-label slot"
        [attr.aria-disabled]="!meeting.needsNewSlot()"
        (click)="showChangeVideomeetingIntervalModel()"
      >
        <i class="calendar icon" aria-hidden="true"></i>
        <span id="slot">
          @if (meeting.slot(); as slot) {
            {{ slot.startingTime | meetingDay }} {{ slot.startingTime | clockTime }} -
            {{ slot.endingTime | clockTime }}
          }
        </span>
      </button>
      @if (meeting.needsNewSlot()) {
        <div class="field-error">
          {{ 'Intervalul orar nu mai este disponibil. Vă rugăm să alegeți alt interval orar.' | i18n }}
        </div>
      } @else if (meeting.isAhead()) {
        <p class="muted">
          {{
            'Ca să muți sau să anulezi consultația, te rugăm să contactezi echipa de asistență clienți.'
              | i18n
          }}
        </p>
      }
    </div>
    @if (meeting.awaitsPayment()) {
      <kv-modal class="small" [title]="'Selectează noul interval orar' | i18n">
        <modal-content>
          @if (isOpen()) {
            <video-meeting-calendar
              [doctorId]="store.question().chosenDoctor!"
              [chosen]="videoMeetingDetails()"
              [inert]="saveNewVideoMeetingDetails.isBusy()"
              (selectedIntervalEvent)="videoMeetingDetails.set($event)"
            />
          }
        </modal-content>
        <modal-actions>
          <button closesModal></button>
          <button
            type="button"
            class="ui primary button"
            [busy]="saveNewVideoMeetingDetails"
            [disabled]="!videoMeetingDetails()?.interval"
            (click)="saveNewVideoMeetingDetails()"
          >
            {{ 'Salvează' | i18n }}
          </button>
        </modal-actions>
      </kv-modal>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-top: 1rem;
    }
    #slot-label {
      display: block;
      margin-bottom: 0.25rem;
      font-weight: bold;
    }
    p {
      margin-top: 0.5rem;
    }
    [aria-disabled='true'] {
      color: var(--muted);
      cursor: default;
    }
  `,
  imports: [
    BusyDirective,
    ClockTimePipe,
    MeetingDayPipe,
    TranslatePipe,
    VideoMeetingCalendarComponent,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SlotField {
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly showError = errorToast('Intervalul orar nu a putut fi schimbat.');
  protected readonly store = inject(ConversationStore);
  protected readonly meeting = inject(VideoMeeting);
  /**
   * The dialog is in the template only while `meeting.awaitsPayment()` holds, so the query can be
   * undefined. Opening the dialog relies on this condition whenever a new slot is needed.
   */
  protected readonly modal = viewChild(KvModalComponent);
  /**
   * Undefined until `isOpen` lets the template create the calendar.
   */
  private readonly calendar = viewChild(VideoMeetingCalendarComponent);

  /** True once the dialog has opened, so that the calendar loads the doctor's free times. */
  protected readonly isOpen = signal(false);
  /**
   * Null until the patient chooses. It also goes back to the calendar as `chosen`, and the save
   * button stays disabled while there is no interval in it.
   */
  protected readonly videoMeetingDetails = signal<VideoMeetingDetails | null>(null);

  /**
   * The button is marked with `aria-disabled` but not really disabled, so it stays focusable and
   * still receives clicks. A click while the time needs no change is only tracked and opens
   * nothing.
   */
  protected showChangeVideomeetingIntervalModel(): void {
    const { questionId } = this.store;
    if (!this.meeting.needsNewSlot()) {
      return this.analytics.segmentTrack('User Tried To Edit Available Time Slot', { questionId });
    }
    this.analytics.segmentTrack('Editing Time Slot', { questionId });
    // Must be set for the calendar to exist in the dialog. Nothing here sets it back, so after
    // closing, the calendar stays as long as the dialog is in the template.
    this.isOpen.set(true);
    this.modal()!.show();
  }

  protected readonly saveNewVideoMeetingDetails = userAction(
    async () => {
      const { questionId } = this.store;
      // The save button is enabled only with a chosen interval, so the details aren't null here.
      const details = this.videoMeetingDetails()!;
      const { chosenDoctor } = this.store.question();
      // The dialog is hidden only after this call succeeds. A refusal goes to the error handler
      // below with the dialog still open, which the calendar needs to show the conflict.
      await this.connection.call('updateQuestionVideoMeetingQuestions', questionId, chosenDoctor!, details);
      // Optional here, unlike at opening, because the state of the meeting can change during the
      // call and take the dialog out of the template.
      this.modal()?.hide();
      this.track('Time Slot Edited', details);
    },
    (error) => {
      // Only a lost race for the interval is handled in the calendar. Any other error becomes a
      // toast, and the choice is kept for another attempt.
      if (error.error !== 'Interval already booked') return this.showError(error);
      // The calendar is inert while saving and nothing clears the signal on failure, so it still
      // holds the refused interval, which is the one to report.
      this.track('Interval Already Booked', this.videoMeetingDetails()!);
      this.calendar()?.setIntervalAlreadyBooked();
    },
  );

  private track(event: string, { date, interval }: VideoMeetingDetails): void {
    const { questionId } = this.store;
    this.analytics.segmentTrack(event, { questionId, newTimeSlotDate: date, newTimeSlotInterval: interval });
  }
}
