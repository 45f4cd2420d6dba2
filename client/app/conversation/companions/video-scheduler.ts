import { ChangeDetectionStrategy, Component, computed, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { isEqual } from '@model/ddp/ejson';
import type { ConsultationDate } from '@model/records/video-meeting';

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
          (click)="selectDate(time)"
        >
          {{ time.date }} {{ time.hour }}:{{ time.minute }}
        </button>
      }
    </div>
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
  imports: [TranslatePipe],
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

  protected selectDate(time: ConsultationDate): void {
    this.selectedDate.set(time);
    this.onDateSelected.emit(time);
  }
}
