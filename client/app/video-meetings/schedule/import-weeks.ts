/*
 * Lets a doctor tick weeks in a dialog and emits their indexes, so that the parent can copy their
 * hours into one target week. It changes no schedule itself and reads `WeeklySchedule` only to
 * decide whether to show a note about hours on unticked days. The selection lives from one opening
 * of the dialog to the next.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { DAYS_OF_WEEK } from '@model/rules/weekly-schedule';
import { WeeklySchedule } from './weekly-schedule';

@Component({
  selector: 'import-weeks',
  template: `
    <button type="button" class="ui basic primary fluid button" (click)="open()">
      <i class="copy icon" aria-hidden="true"></i>
      Importă programul
    </button>
    <kv-modal class="tiny" title="Importă programul din săptămâna">
      <modal-content>
        @for (name of weeks(); track $index) {
          <div class="ui checkbox">
            <input
              type="checkbox"
              id="import-{{ week() }}-{{ $index }}"
              [checked]="$index === week() || selectedWeeks().includes($index)"
              [disabled]="$index === week()"
              (change)="toggleSelection($index)"
            />
            <label for="import-{{ week() }}-{{ $index }}">{{ name }}</label>
          </div>
        }
        @if (hasUntickedHours()) {
          <small class="muted">Se copiază și orele din zilele pe care le-ai debifat.</small>
        }
      </modal-content>
      <modal-actions>
        <button
          type="button"
          class="ui primary button"
          [disabled]="!selectedWeeks().length"
          (click)="apply()"
        >
          Aplică
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImportWeeks {
  /**
   * The position of a name in this list is the week index that gets selected and emitted.
   */
  readonly weeks = input.required<readonly string[]>();
  /** The index of the week into which the doctor copies time windows from other weeks. */
  readonly week = input.required<number>();
  readonly imported = output<number[]>();

  private readonly dialog = viewChild.required(KvModalComponent);
  protected readonly selectedWeeks = signal<number[]>([]);
  private readonly schedule = inject(WeeklySchedule);
  /**
   * Looks at all weeks except the target, whether selected or not. A day at index 15 belongs to
   * week 2, because 15 / 7 rounds down to 2.
   */
  protected readonly hasUntickedHours = computed(() =>
    this.schedule
      .days()
      ?.some(
        ({ available, intervals }, at) =>
          !available && intervals.length > 0 && Math.floor(at / DAYS_OF_WEEK) !== this.week(),
      ),
  );

  protected open(): void {
    // Start empty, because the selection of an earlier opening is still stored after applying or
    // closing.
    this.selectedWeeks.set([]);
    this.dialog().show();
  }

  protected toggleSelection(week: number): void {
    // Build a new array in both cases, since the signal wouldn't notice a change inside the old
    // one.
    this.selectedWeeks.update((weeks) =>
      weeks.includes(week) ? weeks.filter((other) => other !== week) : [...weeks, week].sort(),
    );
  }

  protected apply(): void {
    this.dialog().hide();
    // The list is neither empty nor contains the target week: the button is disabled without a
    // selection, and so is the target's checkbox.
    this.imported.emit(this.selectedWeeks());
  }
}
