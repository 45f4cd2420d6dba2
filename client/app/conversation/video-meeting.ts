import { computed, effect, inject, Injectable, linkedSignal, signal, untracked } from '@angular/core';
import { callTakenOver } from '@app/conversations/doctor-fee';
import { methodResource } from '@app/data/method-resource';
import { liveTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { CallPermission, VideoCallPermissionsService } from '@app/services/video-call-permissions.service';
import { callOf, isUnderWay } from '@model/rules/calls';
import { awaitsPayment } from '@model/rules/payments';
import { slotOf } from '@model/rules/video-meeting-slots';
import { ConversationStore } from './conversation-store';

/** The video meeting that the open question has booked, if it is one. */
@Injectable()
export class VideoMeeting {
  private readonly connection = inject(PlatformConnection);
  private readonly permissions = inject(VideoCallPermissionsService);
  private readonly store = inject(ConversationStore);

  private readonly now = liveTime('second');
  readonly slot = computed(() => slotOf(this.store.question()));
  private readonly isLost = callTakenOver(this.store.question);
  private readonly call = computed(() => {
    const question = this.store.question();
    return question.isVideoMeeting && !this.isLost() ? callOf(question, this.now()) : undefined;
  });
  /** Its hour is over: the doctor owes the letter. */
  readonly isOver = computed(() => this.call()?.stage === 'held');
  /** Paid, but the provider has opened no room. */
  readonly lacksRoom = computed(() => {
    const { url, dailyCoRoomName } = this.store.question().videoMeetingDetails ?? {};
    return ['agreed', 'held'].includes(this.call()?.stage ?? '') && !(url && dailyCoRoomName);
  });
  /** It is still to come, or under way. */
  readonly isAhead = computed(() => this.call()?.stage === 'agreed' && !this.lacksRoom());
  readonly isUnderWay = computed(() => this.isAhead() && isUnderWay(this.call()!, this.now()));
  /** Its doctor can't come, and nobody has taken it over yet. */
  readonly lacksDoctor = computed(() => this.isAhead() && !this.call()!.doctorIds.length);
  /** Whether camera and microphone may be used; undefined until that is known. */
  readonly permissionsState = signal<CallPermission | undefined>(undefined);
  readonly lacksPermissions = computed(
    () => this.isAhead() && !!this.permissionsState() && this.permissionsState() !== 'granted',
  );
  /** The devices may be there, but the user hasn't allowed them. */
  readonly isRefused = computed(
    () => this.lacksPermissions() && ['prompt', 'denied'].includes(this.permissionsState()!),
  );

  private readonly awaitsPayment = computed(() => !!this.slot() && awaitsPayment(this.store.question()));
  private readonly hasBegun = computed(() => !!this.slot() && this.slot()!.startingTime <= this.now());
  /** What may have taken the slot away: its hour, or somebody who has paid first. */
  private readonly turn = computed(
    () => `${this.hasBegun()} ${this.store.question().transactions?.[0]?.errorCode}`,
  );
  private readonly availability = methodResource(
    'timeSlotIsAvailable',
    () => {
      const { _id, chosenDoctor, videoMeetingDetails } = this.store.question();
      return this.awaitsPayment() ? [chosenDoctor!, videoMeetingDetails!, _id] : null;
    },
    { anewWith: this.turn },
  );
  /** The slot can't be had any more: another one has to be chosen before the payment. */
  readonly isSlotTaken = computed(() => this.availability.value() === false);

  /** Whether anything hinders the meeting is known: no message about it comes late, and moves the page. It stays so. */
  readonly isKnown = linkedSignal<boolean, boolean>({
    source: () => !(this.isAhead() && !this.permissionsState()) && !this.availability.isLoading(),
    computation: (isKnown, before) => isKnown || !!before?.value,
  }).asReadonly();

  constructor() {
    effect(() => {
      if (this.isAhead() && !untracked(this.permissionsState)) void this.askForPermissions();
    });
    effect(() => {
      if (this.lacksRoom()) untracked(() => this.reportMissingRoom());
    });
  }

  /** Asks once more whether the slot is free. */
  async checkSlot(): Promise<boolean> {
    if (!this.awaitsPayment()) return true;
    const { _id, chosenDoctor, videoMeetingDetails } = this.store.question();
    const isFree = await this.connection.call(
      'timeSlotIsAvailable',
      chosenDoctor!,
      videoMeetingDetails!,
      _id,
    );
    if (!isFree) void this.availability.reload();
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
