/*
 * Draws a row's labels as a toolbar with a single tab stop. A label that gets the focus, by mouse
 * or by key, records its index; the template then gives that label alone tabIndex 0, and the next
 * key press starts from it.
 */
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

/**
 * Infinite steps work because `move` clamps the target index: End lands on the last label, Home on
 * the first.
 */
const STEPS: Partial<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  Home: -Infinity,
  End: Infinity,
};

/**
 * Shows the labels of a row. The arrow keys move from label to label, and Tab skips to the next control, so that
 * keyboard users reach the next row quickly.
 *
 *     <row-labels [labels]="labelsOf(user)" (clicked)="open($event, user)" />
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
          (click)="clicked.emit(action)"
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
  /** The toolbar's name for screen readers. */
  readonly name = input('Detalii');
  readonly clicked = output<Action>();

  protected readonly reached = signal(0);
  /**
   * If the list shrinks, the tab stop falls back to the last label: reached 4 with 3 labels left
   * gives 2.
   */
  protected readonly current = computed(() => Math.min(this.reached(), this.labels().length - 1));

  protected move(event: KeyboardEvent): void {
    const step = STEPS[event.key];
    // Other keys, such as Tab and Enter, keep their default behaviour.
    if (!step) return;
    event.preventDefault();
    const next = Math.min(Math.max(this.current() + step, 0), this.labels().length - 1);
    // The index fits because the template renders exactly one element per label. The focus event
    // then updates `reached`.
    (this.host.children[next] as HTMLElement).focus();
  }
}
