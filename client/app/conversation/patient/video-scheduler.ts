import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, output } from '@angular/core';
import { answerOf } from '@app/data/answer-of';
import { movingTime } from '@app/data/clock';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import { isEqual } from '@model/ddp/ejson';
import type { ConsultationDate } from '@model/records/video-meeting';
import { consultationMoment } from '@model/rules/consultation-dates';

/** The times that a doctor proposes for a consultation, of which the patient takes one. */
@Component({
  selector: 'video-scheduler',
  template: `
    <p>{{ 'Alege unul dintre intervalele propuse de către doctor' | i18n }}:</p>
    <div role="group" [attr.aria-label]="'Alege unul dintre intervalele propuse de către doctor' | i18n">
      @for (time of times(); track $index) {
        <button
          type="button"
          class="ui primary button"
          [class.basic]="time !== selectedDate()"
          [attr.aria-pressed]="time === selectedDate()"
          [disabled]="!isOpen(time)"
          (click)="selectDate(time)"
        >
          {{ time | consultationTime }}
        </button>
      }
    </div>
    @if (isSpent()) {
      <p class="ui warning message">
        {{ 'Niciuna dintre ore nu mai este liberă. Doctorul îți va propune altele, și te anunțăm.' | i18n }}
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: 0 0 0.5rem;
    }
    div {
      display: grid;
      gap: 0.5rem;
    }
    @media (min-width: 768px) {
      div {
        width: 50%;
      }
    }
  `,
  imports: [ConsultationTimePipe, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VideoSchedulerComponent {
  readonly questionId = input.required<string>();
  readonly consultationDates = input<readonly ConsultationDate[]>();
  readonly onDateSelected = output<ConsultationDate>();

  /** The same until another time is proposed, however often the question changes. */
  protected readonly times = computed(this.consultationDates, { equal: isEqual });
  /** Known by identity: two equal times are two choices. */
  private readonly picked = linkedSignal<unknown, ConsultationDate | undefined>({
    source: this.times,
    computation: () => undefined,
  });
  /** The patient's choice, for as long as it can be had. */
  readonly selectedDate = computed(() => {
    const time = this.picked();
    return time && this.isOpen(time) ? time : undefined;
  });

  private readonly now = movingTime();
  /** The doctor may have promised some of them to others since. */
  private readonly openTimes = answerOf('consultationDatesAreOpen', () => {
    const times = this.times();
    return times?.length ? [this.questionId(), [...times]] : null;
  });
  protected readonly isSpent = computed(() => {
    const times = this.times() ?? [];
    return times.length > 0 && !times.some((time) => this.isOpen(time));
  });

  /** Asks once more which times can still be had. */
  lookAgain(): Promise<void> {
    return this.openTimes.ask();
  }

  protected isOpen(time: ConsultationDate): boolean {
    const index = this.times()!.indexOf(time);
    return consultationMoment(time) > this.now() && this.openTimes.value()?.[index] !== false;
  }

  protected selectDate(time: ConsultationDate): void {
    this.picked.set(time);
    this.onDateSelected.emit(time);
  }
}
