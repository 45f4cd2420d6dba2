/*
 * Shows one doctor assigned to a question, with actions to suggest a notification, remove the
 * doctor and, for a video meeting, choose another time. The doctor is looked up by id from the
 * loaded records, so the display follows them. A time picked in the calendar waits in a signal
 * until it is saved; saving asks the server if the time is free before changing it, and a taken
 * time is reported in the calendar instead of a toast.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { currentTime } from '@app/data/clock';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { DoctorLine } from '@app/doctor-profile/doctor-line';
import { KvAccordionComponent, KvAccordionItemComponent } from '@app/kit/accordion/accordion';
import { BusyDirective } from '@app/kit/busy';
import { IconButton } from '@app/kit/icon-button';
import { Toasts } from '@app/kit/toast/toasts';
import { errorToast, userAction } from '@app/services/user-action';
import { VideoMeetingCalendarComponent } from '@app/video-meetings/video-meeting-calendar';
import { PlatformError } from '@model/ddp/messages';
import type { Question } from '@model/records/question';
import type { VideoMeetingDetails } from '@model/records/video-meeting';
import { noticeToDoctor } from '@model/rules/doctor-notices';
import { doctorName } from '@model/rules/doctor-title';
import { doctorPanelQuery } from '../shared/doctor-panel-query';
import { DoctorTerms } from './doctor-terms';

@Component({
  selector: 'assigned-doctor',
  template: `
    @let doctor = this.doctor();
    @let acceptance = question().acceptedBy === doctorId() ? 'A acceptat întrebarea.' : null;
    <div class="doctor">
      @if (doctor && doctor.doctorProfile) {
        <a
          routerLink="/control-panel/users"
          [queryParams]="userQuery()"
          [attr.aria-label]="'Vezi contul: ' + name()"
          (click)="navigated.emit()"
        >
          <doctor-line [doctor]="doctor">
            @if (acceptance) {
              <div class="below-name">{{ acceptance }}</div>
            }
            <doctor-terms [question]="question()" [doctor]="doctor" />
          </doctor-line>
        </a>
      }
      <div class="actions">
        <button
          iconButton="stopwatch"
          [title]="'Trimite notificare către ' + name()"
          (click)="notifyDoctorAboutQuestion()"
        ></button>
        <button
          class="basic negative"
          iconButton="remove"
          [title]="'Dezasignează pe ' + name()"
          [attr.aria-description]="acceptance"
          [busy]="unassignDoctor"
          (click)="unassignDoctor()"
        ></button>
      </div>
    </div>
    @if (doctor?.doctorProfile?.onboarding?.note; as note) {
      <div class="ui info message">
        <div class="header">Nota</div>
        <p class="note">{{ note }}</p>
      </div>
    }
    @if (question().isVideoMeeting && doctor?.doctorProfile?.videoMeeting) {
      <sm-accordion>
        <sm-accordion-item [(active)]="showsSchedule">
          <span class="accordion-title">Program Doctor</span>
          <div class="accordion-content">
            @if (showsSchedule()) {
              <video-meeting-calendar
                [doctorId]="doctorId()"
                [chosen]="slot()"
                [inert]="updateVideoMeetingTimeInterval.isBusy()"
                (selectedIntervalEvent)="slot.set($event)"
              />
              <button
                type="button"
                class="ui fluid primary button"
                [busy]="updateVideoMeetingTimeInterval"
                [disabled]="!slot()?.interval"
                (click)="updateVideoMeetingTimeInterval()"
              >
                Salveaza noul interval orar
              </button>
            }
          </div>
        </sm-accordion-item>
      </sm-accordion>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-bottom: 1rem;
      padding-bottom: 1rem;
      border-bottom: 1px solid var(--line);
    }
    .doctor {
      display: flex;
      align-items: flex-start;
      justify-content: space-between;
      gap: 0.75rem;
    }
    a {
      flex: 1;
      min-width: 0;
      color: inherit;
    }
    .below-name {
      grid-row: 2;
    }
    .actions {
      display: flex;
      flex: none;
      gap: 0.35rem;
    }
    .note {
      white-space: pre-wrap;
    }
    .fluid.button {
      margin-top: 1rem;
    }
  `,
  imports: [
    IconButton,
    BusyDirective,
    DoctorLine,
    DoctorTerms,
    KvAccordionComponent,
    KvAccordionItemComponent,
    RouterLink,
    VideoMeetingCalendarComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AssignedDoctor {
  private readonly connection = inject(PlatformConnection);
  private readonly destroyRef = inject(DestroyRef);
  private readonly toasts = inject(Toasts);
  /**
   * Called by hand in the error handler below, because one kind of error is shown in the calendar
   * and the others need this message.
   */
  private readonly showError = errorToast('Intervalul orar nu a putut fi schimbat.');

  readonly question = input.required<Question>();
  readonly doctorId = input.required<string>();
  /** Emits the suggested text for a notification to the doctor. */
  readonly notified = output<string>();
  /** Emits when the administrator opens the doctor's account. */
  readonly navigated = output();

  /**
   * Undefined while the record is not loaded. The template then leaves out the link to the
   * account, but the action buttons stay, as they need only the id.
   */
  protected readonly doctor = computed(() => Users.get(this.doctorId()));
  protected readonly name = computed(() => doctorName(this.doctor()?.doctorProfile));
  protected readonly userQuery = computed(() => doctorPanelQuery(this.doctorId(), this.doctor()));

  /**
   * Bound both ways to the accordion item. The calendar and the save button exist only while it is
   * true.
   */
  protected readonly showsSchedule = signal(false);
  /** The new time that the administrator has selected, until it is saved. */
  readonly slot = signal<VideoMeetingDetails | undefined>(undefined);
  /**
   * Optional, because the calendar is absent while the schedule is closed or the question is not a
   * video meeting.
   */
  private readonly calendar = viewChild(VideoMeetingCalendarComponent);

  /**
   * Only hands the text to the parent; nothing is sent from here. The time is read at the click,
   * so the text fits the moment of the notification.
   */
  protected notifyDoctorAboutQuestion(): void {
    this.notified.emit(noticeToDoctor(this.question(), this.doctor(), currentTime()));
  }

  /**
   * Only makes the call and changes nothing locally.
   */
  protected readonly unassignDoctor = userAction(
    () => this.connection.call('unassignDoctorFromQuestion', this.doctorId(), this.question()._id),
    'Doctorul nu a putut fi dezasignat.',
  );

  protected readonly updateVideoMeetingTimeInterval = userAction(
    async () => {
      // The question, the time and the doctor are read before the first server call. Both calls
      // then concern the same values, even if the inputs or the selection change while waiting.
      const { _id, owner = '' } = this.question();
      // The save button is disabled until the selection has an interval, so a value exists here.
      const slot = this.slot()!;
      const doctorId = this.doctorId();
      // The question's id goes along with the doctor and the time.
      const isFree = await this.connection.call('timeSlotIsAvailable', doctorId, slot, _id);
      // Thrown rather than handled here, so the update below is skipped and the error handler
      // deals with it. The handler compares this exact text, so the two must be changed together.
      if (!isFree) throw new PlatformError('Interval already booked');
      await this.connection.call('updateVideoMeetingTimeSlotInterval', _id, slot, owner, doctorId);
      this.toasts.success('Intrebarea s-a actualziat cu success.');
      // Clears the selection only after the update has succeeded. After an error it stays, and the
      // administrator can see what was chosen and pick another time.
      this.slot.set(undefined);
      // Closing the schedule also removes the calendar, so the next opening creates a new one.
      this.showsSchedule.set(false);
    },
    (error) => {
      // A taken time is marked in the calendar only while this component exists. After it is
      // destroyed there is no calendar to mark, so even that error goes to the toast, as do all
      // other errors.
      if (this.destroyRef.destroyed || error.error !== 'Interval already booked')
        return this.showError(error);
      // Does nothing if the administrator has closed the schedule during the call, since the
      // calendar is then gone.
      this.calendar()?.setIntervalAlreadyBooked();
    },
  );
}
