/*
 * Lets the patient choose one of the times that the doctor proposed. A click stores the chosen
 * object and emits it to the parent. A live clock disables times as they pass, drops a chosen time
 * that has passed and shows a warning when no time is left.
 */
import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, output } from '@angular/core';
import { liveTime } from '@app/data/clock';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import { isEqual } from '@model/ddp/ejson';
import type { ConsultationDate } from '@model/records/video-meeting';
import { havePassed } from '@model/rules/consultation-dates';

@Component({
  selector: 'video-scheduler',
  template: `
    <p>{{ 'Alege unul dintre intervalele propuse de către doctor' | i18n }}:</p>
    <div role="group" [attr.aria-label]="'Alege unul dintre intervalele propuse de către doctor' | i18n">
      @for (time of times(); track $index) {
        <button
          type="button"
          class="ui button"
          [attr.aria-pressed]="time === selectedDate()"
          [disabled]="hasPassed(time)"
          (click)="selectDate(time)"
        >
          {{ time | consultationTime }}
        </button>
      }
    </div>
    @if (isSpent()) {
      <p class="ui warning message">
        {{
          'Niciuna dintre ore nu mai este liberă. Dacă doctorul nu îți propune în curând altele, te rugăm să contactezi echipa de asistență clienți.'
            | i18n
        }}
      </p>
    } @else {
      <p class="muted">
        {{ 'Dacă nu ți se potrivește nicio oră, te rugăm să contactezi echipa de asistență clienți.' | i18n }}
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
      margin-bottom: 0.5rem;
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
  readonly consultationDates = input<readonly ConsultationDate[]>();
  readonly onDateSelected = output<ConsultationDate>();

  /** The proposed times. Equal times from the server don't count as a change. */
  readonly times = computed(this.consultationDates, { equal: isEqual });
  /** The chosen time. Compared by identity, because two proposed times may be equal. */
  private readonly picked = linkedSignal<unknown, ConsultationDate | undefined>({
    source: this.times,
    // A changed list clears the choice, since the old object would match no button by identity. If
    // the server sends an equal list again, `times` keeps its old array and the choice stays.
    computation: () => undefined,
  });
  /** The chosen time, unless it has passed. */
  readonly selectedDate = computed(() => {
    // When the chosen time passes, this becomes undefined but nothing is emitted, so a parent that
    // keeps the emitted time must check `selectedDate` too.
    const time = this.picked();
    return time && !this.hasPassed(time) ? time : undefined;
  });

  /**
   * May stand below `selectedDate`, because a computed signal runs only when it is first read,
   * after all fields are set.
   */
  private readonly now = liveTime();

  protected readonly isSpent = computed(() => havePassed(this.times(), this.now()));

  protected hasPassed(time: ConsultationDate): boolean {
    return havePassed([time], this.now());
  }

  /**
   * Emits on each click, also for the time already chosen; a second click doesn't undo the choice.
   */
  protected selectDate(time: ConsultationDate): void {
    this.picked.set(time);
    this.onDateSelected.emit(time);
  }
}
