/*
 * Shows the notices about a question's video consultation and the button that opens its room.
 * VideoMeeting supplies the state of the meeting, ConversationStore the question, role and user,
 * and a live clock makes the time-dependent texts change by themselves. While the meeting is
 * ahead, the template offers the button and, depending on the state, a countdown and hints.
 * Otherwise a patient whose question is still open may be told to contact support. A click sends a
 * log message and then navigates to the meeting's route.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { isDeviceClockWrong, liveTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { displayName } from '@app/pipes/display-name.pipe';
import { TimeLeftUntilPipe } from '@app/pipes/time-left-until.pipe';
import { userAction } from '@app/services/user-action';
import { notificationChannelOf, notificationConsentsOf } from '@model/rules/notification-consents';
import { isOpen } from '@model/rules/payments';
import { clockTime } from '@model/rules/time-zones';
import { DAY } from '@model/tables/durations';
import { callNotice } from './call-notice';
import { ConversationStore } from './conversation-store';
import { VideoMeeting } from './video-meeting';

@Component({
  selector: 'meeting-controls',
  template: `
    @if (meeting.needsNewSlot()) {
      <div class="ui warning message">
        {{
          "Intervalul orar nu mai este disponibil. Vă rugăm să alegeți alt interval orar apăsând butonul 'Editează' de mai jos."
            | i18n
        }}
      </div>
    }
    @if (notice(); as text) {
      <div class="ui warning message">{{ text | i18n }}</div>
    }
    @if (meeting.lacksDoctor()) {
      <div class="ui warning message">
        {{ 'Doctorul nu poate ține consultația. Căutăm alt doctor și te anunțăm.' | i18n }}
      </div>
    }
    @if (exactTime(); as time) {
      <div class="ui warning message">
        <span role="alert">{{ 'Ceasul acestui dispozitiv este greșit.' | i18n }}</span>
        {{ 'Ora exactă' | i18n }}: {{ time }}
      </div>
    }
    @if (meeting.isAhead()) {
      @if (isAwaited() && !meeting.lacksPermissions()) {
        <p>
          {{ 'Timp rămas până la consultația video:' | i18n }}
          <b>{{ meeting.slot()?.startingTime | timeLeftUntil }}</b>
        </p>
      }
      @if (lacksReminder()) {
        <!-- Hidden during the call, so that the button below moves less when the call begins. -->
        <p [style.visibility]="isAwaited() ? null : 'hidden'">
          {{ 'Ai oprit notificările, așa că notează-ți ora consultației.' | i18n }}
        </p>
      }
      <button
        type="button"
        class="ui primary fluid button"
        [busy]="redirectToVideoMeetingUrl"
        [disabled]="!meeting.canJoin()"
        (click)="redirectToVideoMeetingUrl()"
      >
        <i class="video icon" aria-hidden="true"></i> {{ 'Alătură-te Consultației Video' | i18n }}
      </button>
      @if (meeting.isRefused()) {
        <small>
          {{ 'Trebuie să acordați permisiunea aplicației de a folosi microfonul și camera video.' | i18n }}
        </small>
      } @else if (isAwaited()) {
        <small>{{ 'Butonul se va activa la ora stabilită' | i18n }}</small>
      }
    } @else if (isUnanswered()) {
      <p>
        {{ 'Dacă consultația nu a avut loc, te rugăm să contactezi echipa de asistență clienți.' | i18n }}
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p,
    .message,
    .button {
      margin: 0.75rem 0 0.25rem;
    }
    .message > :first-child {
      margin-top: 0;
    }
  `,
  imports: [BusyDirective, TimeLeftUntilPipe, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MeetingControls {
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  protected readonly store = inject(ConversationStore);
  protected readonly meeting = inject(VideoMeeting);

  /**
   * The single source of time here: notice and exactTime both read it, so they are computed again
   * whenever it moves on.
   */
  private readonly now = liveTime('second');
  protected readonly notice = computed(() => callNotice(this.store.question(), this.now()));
  /**
   * The template asks for this only when the meeting isn't ahead. The hint is for patients alone,
   * and a meeting that lacks a room doesn't count as one that may have failed to take place.
   */
  protected readonly isUnanswered = computed(
    () =>
      this.store.role() === 'patient' &&
      this.meeting.isOver() &&
      !this.meeting.lacksRoom() &&
      isOpen(this.store.question()),
  );
  /**
   * The right time as a text, or undefined, which hides the warning about the device's clock.
   */
  protected readonly exactTime = computed(() => {
    const [now, end] = [this.now(), this.meeting.slot()?.endingTime.getTime() ?? 0];
    // The limit of one day applies to both states. For a slot that ends on Monday at 10:00, the
    // warning can show until Tuesday at 10:00. Without a slot, the end is 0, so the limit is one
    // day after the start of 1970 and the result is false.
    const isAheadOrJustOver = (this.meeting.isAhead() || this.meeting.isOver()) && now.getTime() < end + DAY;
    return isDeviceClockWrong() && isAheadOrJustOver ? clockTime(now) : undefined;
  });
  /**
   * Governs the countdown, the hint below the button and the visibility of the reminder text. It
   * doesn't enable the button: canJoin does that on its own.
   */
  protected readonly isAwaited = computed(() => !this.meeting.isUnderWay() && !this.meeting.lacksDoctor());
  /** True for patients who have turned off e-mails, and get no text messages either. */
  protected readonly lacksReminder = computed(() => {
    const user = this.store.user();
    const hasTurnedOff = !notificationConsentsOf(user).includes('account');
    // Turning off e-mails isn't enough for the hint: if notificationChannelOf still finds a way to
    // reach the patient, no note is needed.
    return this.store.role() === 'patient' && hasTurnedOff && !notificationChannelOf(user);
  });

  /**
   * The template both calls this action and hands it to the busy directive, so it has to stay one
   * wrapped function instead of becoming a plain method. The text at the end is the message for a
   * failed opening.
   */
  protected readonly redirectToVideoMeetingUrl = userAction(async () => {
    const { _id, title, description, chosenDoctor, videoMeetingDetails } = this.store.question();
    const lines = [
      `Utilizatorul ${displayName(this.store.user())} a dat click pe butonul 'Alătură-te Consultației Video'`,
      `Titlu: ${title}`,
      `Descriere: ${description}`,
      `ID: ${_id}`,
      `Doctor: ${chosenDoctor}`,
    ];
    // Not awaited, so that a slow answer to the log call doesn't delay the patient or doctor on
    // the way to the meeting.
    void this.connection.call('logSlackMessage', `\`\`\`${lines.join('\n')}\`\`\``, 'video-calls');
    // Needs videoMeetingDetails: without them, reading the room name throws before the navigation
    // starts. The question's id travels as a query parameter because the path names only the room.
    await this.router.navigate(['/video-meeting', videoMeetingDetails!.dailyCoRoomName], {
      queryParams: { question: _id },
    });
  }, 'Consultația video nu a putut fi deschisă.');
}
