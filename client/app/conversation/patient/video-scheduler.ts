import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, output } from '@angular/core';
import { movingTime } from '@app/data/clock';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ConsultationTimePipe } from '@app/pipes/consultation-time.pipe';
import { isEqual } from '@model/ddp/ejson';
import { SUPPORT_EMAIL } from '@model/deployment';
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
          [disabled]="hasPassed(time)"
          (click)="selectDate(time)"
        >
          {{ time | consultationTime }}
        </button>
      }
    </div>
    @if (haveAllPassed()) {
      <p class="ui warning message">
        {{ 'Intervalele propuse au trecut. Pentru a stabili altul, scrie-ne la' | i18n }}
        <a href="mailto:{{ supportEmail }}">{{ supportEmail }}</a>.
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
  readonly consultationDates = input<readonly ConsultationDate[]>();
  readonly onDateSelected = output<ConsultationDate>();

  /** The same until another time is proposed, however often the question changes. */
  protected readonly times = computed(this.consultationDates, { equal: isEqual });
  /** Known by identity: two equal times are two choices. */
  protected readonly selectedDate = linkedSignal<unknown, ConsultationDate | undefined>({
    source: this.times,
    computation: () => undefined,
  });

  protected readonly supportEmail = SUPPORT_EMAIL;
  private readonly now = movingTime();
  protected readonly haveAllPassed = computed(() => {
    const times = this.times() ?? [];
    return times.length > 0 && times.every((time) => this.hasPassed(time));
  });

  protected hasPassed(time: ConsultationDate): boolean {
    return consultationMoment(time) <= this.now();
  }

  protected selectDate(time: ConsultationDate): void {
    this.selectedDate.set(time);
    this.onDateSelected.emit(time);
  }
}
