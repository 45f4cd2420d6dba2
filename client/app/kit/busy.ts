import { computed, Directive, ElementRef, inject, input, Signal } from '@angular/core';

/**
 * A button whose action takes a while (see `userAction`): meanwhile it turns its wheel, and takes no further press. It
 * keeps the keyboard's focus, which a disabled one would lose.
 *
 *     <button type="button" class="ui primary button" [busy]="save" (click)="save()">
 */
@Directive({
  selector: 'button[busy]',
  host: { '[class.loading]': 'isBusy()', '[attr.aria-disabled]': 'isBusy() || isIncomplete() || null' },
})
export class BusyDirective {
  readonly busy = input.required<{ readonly isBusy: Signal<boolean> } | boolean>();
  /** What it needs is not there yet. A press still says what that is. */
  readonly isIncomplete = input(false);
  protected readonly isBusy = computed(() => {
    const busy = this.busy();
    return typeof busy === 'boolean' ? busy : busy.isBusy();
  });

  constructor() {
    const swallow = (press: Event) => {
      if (!this.isBusy()) return;
      press.preventDefault();
      press.stopImmediatePropagation();
    };
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.addEventListener('click', swallow, {
      capture: true,
    });
  }
}
