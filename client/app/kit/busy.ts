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
    const ignoreWhileBusy = (click: Event) => {
      if (!this.isBusy()) return;
      click.preventDefault();
      click.stopImmediatePropagation();
    };
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.addEventListener('click', ignoreWhileBusy, {
      capture: true,
    });
  }
}
