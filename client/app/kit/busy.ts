import { computed, Directive, ElementRef, inject, input, Signal } from '@angular/core';

/**
 * Shows a spinner on a busy button, and ignores clicks. The button keeps the keyboard focus, which a disabled button
 * would lose.
 *
 *     <button type="button" class="ui primary button" [busy]="save" (click)="save()">
 */
@Directive({
  selector: 'button[busy]',
  host: { '[class.loading]': 'isBusy()', '[attr.aria-disabled]': 'isBusy() || isIncomplete() || null' },
})
export class BusyDirective {
  readonly busy = input.required<{ readonly isBusy: Signal<boolean> } | boolean>();
  /** Screen readers announce the button as disabled, but clicks still work. */
  readonly isIncomplete = input(false);
  protected readonly isBusy = computed(() => {
    const busy = this.busy();
    return typeof busy === 'boolean' ? busy : busy.isBusy();
  });

  constructor() {
    const button = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const ignoreWhileBusy = (click: Event) => {
      // Until the spinner has disappeared, the user can't have seen the result, such as a new price.
      if (!this.isBusy() && !button.classList.contains('loading')) return;
      click.preventDefault();
      click.stopImmediatePropagation();
    };
    button.addEventListener('click', ignoreWhileBusy, { capture: true });
  }
}
