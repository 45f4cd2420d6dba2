import { computed, effect, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { answerOf } from '@app/data/answer-of';
import { movingTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { CallPermission, VideoCallPermissionsService } from '@app/services/video-call-permissions.service';
import { map, timer } from 'rxjs';
import { videoMeetingStatus } from './video-meeting-status';
import { ConversationStore } from './conversation-store';

/** How long the conversation may wait for a device that doesn't say whether it has a microphone, in milliseconds. */
const PATIENCE = 3000;

/** The video meeting that the open question has booked, if it is one. */
@Injectable()
export class VideoMeeting {
  private readonly connection = inject(PlatformConnection);
  private readonly permissions = inject(VideoCallPermissionsService);
  private readonly store = inject(ConversationStore);

  private readonly now = movingTime('second');
  readonly status = computed(() => {
    const question = this.store.question();
    return question.isVideoMeeting ? videoMeetingStatus(question, this.now()) : undefined;
  });
  /** It is still to come, or under way. */
  readonly isAhead = computed(() => this.status() === 'meetingNotStarted' || this.status() === 'canJoin');
  /** Whether camera and microphone may be used; undefined until that is known. */
  readonly permissionsState = signal<CallPermission | undefined>(undefined);
  readonly lacksPermissions = computed(
    () => this.isAhead() && !!this.permissionsState() && this.permissionsState() !== 'granted',
  );
  /** The devices may be there, but the user hasn't allowed them. */
  readonly isRefused = computed(
    () => this.lacksPermissions() && ['prompt', 'denied'].includes(this.permissionsState()!),
  );

  private readonly hasBegun = computed(() => {
    const start = this.store.question().videoMeetingDetails?.interval?.startingTime;
    return !!start && start <= this.now();
  });
  /** What may have taken the slot away: its hour, or somebody who has paid first. */
  private readonly turn = computed(
    () => `${this.hasBegun()} ${this.store.question().transactions?.[0]?.errorCode}`,
  );
  private readonly availability = answerOf(
    'timeSlotIsAvailable',
    () => {
      const { _id, chosenDoctor, videoMeetingDetails } = this.store.question();
      return this.status() === 'questionNotPaid' ? [chosenDoctor!, videoMeetingDetails!, _id] : null;
    },
    { anewWith: this.turn },
  );
  /** The slot can't be had any more: another one has to be chosen before the payment. */
  readonly isSlotTaken = computed(() => this.availability.value() === false);

  private readonly isPatienceOver = toSignal(timer(PATIENCE).pipe(map(() => true)));
  /** Whether anything hinders the meeting is known: no message about it comes late, and moves the page. It stays so. */
  readonly isKnown = linkedSignal<boolean, boolean>({
    source: () =>
      !!this.isPatienceOver() ||
      (!(this.isAhead() && !this.permissionsState()) && !this.availability.isLoading()),
    computation: (isKnown, before) => isKnown || !!before?.value,
  }).asReadonly();

  constructor() {
    effect(() => {
      if (this.isAhead() && !untracked(this.permissionsState)) void this.askForPermissions();
    });
    effect(() => {
      if (this.status() === 'meetingNotCreated') untracked(() => this.reportMissingRoom());
    });
  }

  /** Asks once more whether the slot is free. */
  async checkSlot(): Promise<boolean> {
    if (this.status() !== 'questionNotPaid') return true;
    const { _id, chosenDoctor, videoMeetingDetails } = this.store.question();
    const isFree = await this.connection.call(
      'timeSlotIsAvailable',
      chosenDoctor!,
      videoMeetingDetails!,
      _id,
    );
    if (!isFree) void this.availability.ask();
    return isFree;
  }

  private async askForPermissions(): Promise<void> {
    const state = await this.permissions.checkPermissions();
    this.permissionsState.set(state);
    if (state !== 'granted') this.permissionsState.set(await this.permissions.requestPermissions());
  }

  private reportMissingRoom(): void {
    const { _id, owner } = this.store.question();
    const text = `A aparut o eroare la crearea unei camera video pentru intrebarea ${_id}\nuserId: ${owner}`;
    void this.connection.call('logSlackMessage', text, 'urgent');
  }
}
