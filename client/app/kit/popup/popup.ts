/*
 * Shows projected content in a box next to the button that opened it. Where the browser has
 * popovers, it opens and closes the box and its events update `isVisible`; elsewhere the methods
 * set that signal themselves. In both cases `place` passes the button's position to the styles,
 * and repeats this on scrolling and resizing.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, ElementRef, inject, signal } from '@angular/core';

/** False in older browsers, such as iOS 16, where this component opens and closes the box itself. */
const HAS_POPOVERS = 'popover' in HTMLElement.prototype;

@Component({
  selector: 'kv-popup',
  template: '<ng-content />',
  host: {
    popover: 'auto',
    tabindex: '-1',
    autofocus: '',
    '(beforetoggle)': 'isVisible.set($event.newState === "open")',
    '(toggle)': 'letButtonClose()',
    '[class.open]': 'isVisible()',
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
      // Scroll events don't bubble, so only capturing notices the scrolling of inner containers.
      addEventListener(event, () => this.place(), { capture: true, passive: true, signal: created.signal });
    }
    if (!HAS_POPOVERS) {
      const hideOnOutsideClick = ({ target }: Event) => {
        // The button counts as inside: the click that opens the box reaches this listener too, and
        // would close it at once.
        if (![this.box, this.anchor].some((element) => element?.contains(target as Node))) this.hide();
      };
      addEventListener('click', hideOnOutsideClick, { signal: created.signal });
    }
    inject(DestroyRef).onDestroy(() => created.abort());
  }

  show(anchor: HTMLButtonElement): void {
    // With popovers, the browser closes an open box through the button's "hide" action.
    if (this.visible()) {
      if (!HAS_POPOVERS) this.hide();
      return;
    }
    this.anchor = anchor;
    if (!HAS_POPOVERS) {
      this.isVisible.set(true);
      return this.place();
    }
    // Links the button to the box, so that a click on the button isn't a click outside.
    anchor.popoverTargetElement = this.box;
    // The browser runs the button's own action after the click handlers. A "hide" left from the
    // last opening would close the box again, while "show" has no effect on an open one.
    anchor.popoverTargetAction = 'show';
    // Fires `beforetoggle` before it returns, so `place` already finds the box visible.
    this.box.showPopover();
    this.place();
  }

  hide(): void {
    if (!this.visible()) return;
    if (HAS_POPOVERS) this.box.hidePopover();
    else this.isVisible.set(false);
  }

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
