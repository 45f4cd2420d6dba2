import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { movingTime } from '@app/data/clock';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ConversationExpiryTimePipe } from '@app/pipes/conversation-expiry-time.pipe';
import { conversationHasExpired } from '@model/rules/conversation-expiry';
import { awaitsClarification } from '@model/rules/listed-questions';
import { doctorName } from '@model/rules/doctor-title';
import { ConversationStore } from '../conversation-store';
import { followUpFlow } from './follow-up-flow';

/** What a patient can do once the doctor has written: clarify, ask on, or meet by video. */
@Component({
  selector: 'follow-up',
  templateUrl: './follow-up.html',
  styleUrl: './patient-panel.css',
  imports: [ConversationExpiryTimePipe, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FollowUp {
  protected readonly store = inject(ConversationStore);
  protected readonly flow = followUpFlow();
  private readonly now = movingTime();

  /** Missing once the account is deleted: then nothing is promised any more. */
  protected readonly doctor = computed(() =>
    this.store.profileOf(this.store.question().answers?.[0]?.doctorId),
  );
  protected readonly name = computed(() => doctorName(this.doctor()));
  protected readonly isClarification = computed(() => awaitsClarification(this.store.question()));
  protected readonly isPractice = computed(() => !!this.store.question().type?.isForVirtualPractice);
  protected readonly isExpired = computed(
    () => !!this.store.scheduledEvents() && conversationHasExpired(this.store.question(), this.now()),
  );
  /** The conversation goes on at a lower price, for a while. */
  protected readonly expires = computed(
    () =>
      !!this.store.scheduledEvents() &&
      !!this.doctor() &&
      !this.isExpired() &&
      !this.isPractice() &&
      !this.isClarification(),
  );
  protected readonly offersMeeting = computed(
    () => !this.isClarification() && !!this.store.videoMeetings() && !!this.doctor()?.videoMeeting,
  );
}
