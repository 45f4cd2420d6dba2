import { ChangeDetectionStrategy, Component, DestroyRef, ElementRef, inject, signal } from '@angular/core';

/**
 * A box that opens under a button. The browser puts it above everything else, closes it on a click outside
 * and on Escape, and gives the focus back to the button.
 */
@Component({
  selector: 'kv-popup',
  template: '<ng-content />',
  host: {
    popover: 'auto',
    tabindex: '-1',
    autofocus: '',
    '(beforetoggle)': 'isVisible.set($event.newState === "open")',
    '(toggle)': 'letButtonClose()',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class KvPopupComponent {
  private readonly box = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly isVisible = signal(false);
  readonly visible = this.isVisible.asReadonly();
  private anchor: HTMLButtonElement | undefined;

  constructor() {
    const created = new AbortController();
    for (const event of ['scroll', 'resize']) {
      addEventListener(event, () => this.place(), { capture: true, passive: true, signal: created.signal });
    }
    inject(DestroyRef).onDestroy(() => created.abort());
  }

  show(anchor: HTMLButtonElement): void {
    if (this.visible()) return;
    this.anchor = anchor;
    // Tells the browser that the two belong together: a press on the button is no click outside.
    anchor.popoverTargetElement = this.box;
    anchor.popoverTargetAction = 'show';
    this.box.showPopover();
    this.place();
  }

  hide(): void {
    if (this.visible()) this.box.hidePopover();
  }

  /** The press that opened the box is over: the next one closes it. */
  protected letButtonClose(): void {
    this.anchor!.popoverTargetAction = 'hide';
  }

  private place(): void {
    if (!this.anchor || !this.visible()) return;
    const { left, width, bottom } = this.anchor.getBoundingClientRect();
    this.box.style.setProperty('--anchor-center', `${left + width / 2}px`);
    this.box.style.setProperty('--anchor-bottom', `${bottom}px`);
  }
}
