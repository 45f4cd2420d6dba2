import {
  ChangeDetectionStrategy,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { RowLabel, RowLabelComponent } from './row-label';

const STEPS: Partial<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  Home: -Infinity,
  End: Infinity,
};

/**
 * What a row of the control panel tells about its record. Each label explains itself when it is pointed at, tapped, or
 * reached with the arrow keys: for the tab key all of them are one stop, so that the next row isn't far.
 *
 *     <row-labels [labels]="labelsOf(user)" (pressed)="open($event, user)" />
 */
@Component({
  selector: 'row-labels',
  template: `
    @for (label of labels(); track $index) {
      @if (label.action; as action) {
        <button
          type="button"
          [rowLabel]="label"
          [tabIndex]="$index === current() ? 0 : -1"
          (focus)="reached.set($index)"
          (click)="pressed.emit(action)"
        ></button>
      } @else {
        <span
          [rowLabel]="label"
          [tabIndex]="$index === current() ? 0 : -1"
          (focus)="reached.set($index)"
        ></span>
      }
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 0.35rem;
    }
    @media (max-width: 767px) {
      :host {
        gap: 0.75rem 0.5rem;
      }
    }
  `,
  host: { role: 'toolbar', '[attr.aria-label]': 'name()', '(keydown)': 'move($event)' },
  imports: [RowLabelComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RowLabels<Action extends string = string> {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly labels = input.required<readonly RowLabel<Action>[]>();
  /** What they tell about; only read out. */
  readonly name = input('Detalii');
  readonly pressed = output<Action>();

  protected readonly reached = signal(0);
  protected readonly current = computed(() => Math.min(this.reached(), this.labels().length - 1));

  protected move(event: KeyboardEvent): void {
    const step = STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    const next = Math.min(Math.max(this.current() + step, 0), this.labels().length - 1);
    (this.host.children[next] as HTMLElement).focus();
  }
}
