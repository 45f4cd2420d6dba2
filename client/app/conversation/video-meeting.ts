/*
 * Follows the displayed question's video meeting from the unpaid booking to its end, as signals
 * for the page to read. The question and a live clock feed callOf, whose stage drives most of the
 * states; an unpaid booking is instead checked with the server for whether its slot is still free.
 * Two effects act on the states: one asks for call permissions when a meeting lies ahead, the
 * other reports a missing room.
 */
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
import { SentCopies } from './sent-copies';

@Injectable()
export class VideoMeeting {
  private readonly connection = inject(PlatformConnection);
  private readonly copies = inject(SentCopies);
  private readonly permissions = inject(VideoCallPermissionsService);
  private readonly store = inject(ConversationStore);

  private readonly now = liveTime('second');
  readonly slot = computed(() => slotOf(this.store.question()));
  private readonly isLost = callTakenOver(this.store.question);
  /**
   * Undefined for a written question or a call that was taken over, which turns the states built
   * on the stage false.
   */
  private readonly call = computed(() => {
    const question = this.store.question();
    return question.isVideoMeeting && !this.isLost() ? callOf(question, this.now()) : undefined;
  });
  /** True after the meeting, if it probably took place. */
  readonly isOver = computed(() => this.call()?.stage === 'held');
  /** True if the meeting should have a link to a video call, but has none. */
  readonly lacksRoom = computed(() => {
    const { url, dailyCoRoomName } = this.store.question().videoMeetingDetails ?? {};
    return ['agreed', 'held'].includes(this.call()?.stage ?? '') && !(url && dailyCoRoomName);
  });
  /**
   * This stays true during the meeting, not just before it, because the stage is still 'agreed'
   * then.
   */
  readonly isAhead = computed(() => this.call()?.stage === 'agreed' && !this.lacksRoom());
  readonly isUnderWay = computed(() => this.isAhead() && isUnderWay(this.call()!, this.now()));
  readonly lacksDoctor = computed(() => this.isAhead() && !this.call()!.doctorIds.length);
  /**
   * Undefined means not checked yet, which is why lacksPermissions tests for a value first: no
   * warning shows before the check has answered.
   */
  readonly permissionsState = signal<CallPermission | undefined>(undefined);
  readonly canJoin = computed(
    () => this.isUnderWay() && !this.lacksDoctor() && this.permissionsState() === 'granted',
  );
  readonly lacksPermissions = computed(
    () => this.isAhead() && !!this.permissionsState() && this.permissionsState() !== 'granted',
  );
  readonly isRefused = computed(
    () => this.lacksPermissions() && ['prompt', 'denied'].includes(this.permissionsState()!),
  );

  readonly awaitsPayment = computed(() => !!this.slot() && awaitsPayment(this.store.question()));
  private readonly paymentResult = computed(() => this.store.question().transactions?.[0]?.errorCode);
  private readonly availability = methodResource(
    'timeSlotIsAvailable',
    () => {
      const { _id, chosenDoctor, videoMeetingDetails } = this.store.question();
      return this.awaitsPayment() ? [chosenDoctor!, videoMeetingDetails!, _id] : null;
    },
    { reloadOn: this.paymentResult },
  );
  /**
   * Only an explicit false from the server counts, so a slot isn't reported as taken while the
   * answer is missing. A slot that starts at 10:00 is gone at 10:00 sharp, whatever the server
   * said.
   */
  readonly isSlotTaken = computed(
    () =>
      this.awaitsPayment() &&
      (this.slot()!.startingTime <= this.now() || this.availability.value() === false),
  );

  /** True if the patient must choose another time before the payment. */
  readonly needsNewSlot = computed(() => this.isSlotTaken() && !this.copies.sentAgain());

  /**
   * True once the data about the meeting has loaded. For every unpaid question, also waits for its copies, so that the
   * page's content doesn't move.
   */
  readonly isKnown = linkedSignal<boolean, boolean>({
    source: () =>
      !(this.isAhead() && !this.permissionsState()) &&
      !this.availability.isLoading() &&
      !this.copies.isLoading(),
    // Once true, this stays true: a later reload makes the source false again, but the previous
    // value wins, so content already shown isn't withdrawn.
    computation: (isKnown, before) => isKnown || !!before?.value,
  }).asReadonly();

  constructor() {
    // The permission state is read untracked, so that setting it doesn't run this effect again. A
    // state that is already known is not asked for twice.
    effect(() => {
      if (this.isAhead() && !untracked(this.permissionsState)) void this.askForPermissions();
    });
    // Without untracked, the question read while reporting would become a dependency, and each
    // change to it would send another message as long as the room is missing.
    effect(() => {
      if (this.lacksRoom()) untracked(() => this.reportMissingRoom());
    });
  }

  /**
   * Asks the server anew instead of relying on the loaded availability, which may be out of date.
   * With no payment awaited it returns true without a call. If the slot is taken, the reload
   * brings isSlotTaken up to date; a failed call rejects to the caller.
   */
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
    // The first result is published before the request, so lacking permissions already show while
    // the request is pending; its outcome then replaces them.
    this.permissionsState.set(state);
    if (state !== 'granted') this.permissionsState.set(await this.permissions.requestPermissions());
  }

  private reportMissingRoom(): void {
    const { _id, owner } = this.store.question();
    const text = `A aparut o eroare la crearea unei camera video pentru intrebarea ${_id}\nuserId: ${owner}`;
    void this.connection.call('logSlackMessage', text, 'urgent');
  }
}
