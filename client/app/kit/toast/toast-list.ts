/*
 * Renders the current toasts and the connection notice in one floating box, and keeps that box
 * from covering what the user needs. After each render and each focus change, `place` opens the
 * box, positions it relative to a surrounding dialog's buttons, then moves it if it still overlaps
 * the focused element. That order matters, because the last step measures the result of the one
 * before.
 */
import {
  afterEveryRender,
  ChangeDetectionStrategy,
  Component,
  effect,
  ElementRef,
  inject,
  input,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { ConnectionNotice } from './connection-notice';
import { Toasts } from './toasts';

/** Shows the toasts. An open dialog has its own list, because nothing outside the dialog can be clicked. */
@Component({
  selector: 'toast-list',
  template: `
    <!-- Keep this element while it is empty: screen readers may miss the text of a new element. -->
    <div role="status" aria-atomic="false">
      @if ((toasts.list().length || connectionNotice()) && !isHidden()) {
        <div #box class="toasts" popover="manual">
          @for (toast of toasts.list(); track toast) {
            <div
              class="ui {{ toast.kind }} message"
              [attr.aria-live]="toast.isRead ? 'off' : null"
              (pointerenter)="toasts.hold(toast)"
              (pointerleave)="toasts.release(toast)"
              (focusin)="toasts.hold(toast)"
              (focusout)="toasts.release(toast)"
            >
              <div>
                @if (toast.title) {
                  <div class="header">{{ toast.title }}</div>
                }
                <p>{{ toast.text }}</p>
              </div>
              <button
                type="button"
                class="close-toast"
                [attr.aria-label]="'Închide' | i18n"
                (click)="toasts.dismiss(toast)"
              >
                <i class="close icon"></i>
              </button>
            </div>
          }
          @if (connectionNotice(); as text) {
            <p>{{ text | i18n }}</p>
          }
        </div>
      }
    </div>
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ToastList {
  readonly isHidden = input(false);

  protected readonly toasts = inject(Toasts);
  protected readonly connectionNotice = inject(ConnectionNotice).text.asReadonly();
  private readonly box = viewChild<ElementRef<HTMLElement>>('box');

  constructor() {
    // Placing alternates between measuring and changing styles, so it can't be split into a read
    // and a write phase.
    afterEveryRender({ mixedReadWrite: () => this.place() });
    // Depends on `box`, so the focus listener exists only while there is something to show.
    effect((onCleanup) => {
      if (!this.box()) return;
      // Wait until the browser has scrolled to the focused element.
      const follow = () => requestAnimationFrame(() => setTimeout(() => this.place()));
      follow();
      addEventListener('focusin', follow);
      onCleanup(() => removeEventListener('focusin', follow));
    });
  }

  private place(): void {
    const box = this.box()?.nativeElement;
    // A delayed call can come after the box was removed, and `showPopover` throws for an element
    // outside the document.
    if (!box?.isConnected) return;
    box.showPopover?.();
    this.placeInDialog(box);
    this.giveWay(box);
  }

  /**
   * Passes the distance from the window's bottom to the action buttons on to the styles. Outside a
   * dialog, or without such buttons, it changes nothing.
   */
  private placeInDialog(box: HTMLElement): void {
    const dialog = box.closest('dialog');
    // Ignore the buttons of closed dialogs inside this dialog.
    const actions = dialog?.querySelector(':scope > .actions:has(.button), .foot-bar');
    if (!dialog || !actions) return;
    // Compares the space between the window's top and the dialog with the height of the toasts.
    const hasRoomOver = dialog.getBoundingClientRect().top > box.offsetHeight;
    const staysInSight = getComputedStyle(actions).position === 'sticky';
    box.classList.toggle('above-actions', staysInSight && !hasRoomOver);
    const { top } = actions.getBoundingClientRect();
    // Don't cover the total above the payment button.
    const sum = dialog.querySelector('.stays-in-sight')?.getBoundingClientRect();
    // With buttons at 740, toasts 60 high and a total from 650 to 680, the toasts would start at
    // 740 - 60 - 16 = 664 and cover the total. In a window 800 high, `--actions` then becomes 800
    // - 650 = 150px instead of 60px.
    const isCovered = sum && sum.top < top && sum.bottom > top - box.offsetHeight - 16;
    box.style.setProperty('--actions', `${innerHeight - (isCovered ? sum.top : top)}px`);
  }

  /** Moves toasts that cover the focused element to the edge of the window with more space. */
  private giveWay(box: HTMLElement): void {
    const active = document.activeElement!;
    // Leave the box alone while the focus is in it, or when the active element surrounds it, as
    // `body` does when nothing has the focus.
    if (box.contains(active) || active.contains(box)) return;
    const { left, right, top, bottom } = active.getBoundingClientRect();
    const toasts = box.getBoundingClientRect();
    // Edges that only touch don't count as an overlap.
    const isBeside = left >= toasts.right || right <= toasts.left;
    if (isBeside || top >= toasts.bottom || bottom <= toasts.top) return;
    // For a field from 600 to 640 in a window 800 high, there are 600 pixels above and 160 below,
    // so the toasts go to the top.
    box.style.insetBlock = top > innerHeight - bottom ? '0.25rem auto' : 'auto 0.25rem';
    const closeButton = box.closest('dialog')?.querySelector('.close-dialog');
    // End the box where the close button starts, so that the button stays usable at the top too.
    if (closeButton) box.style.right = `${innerWidth - closeButton.getBoundingClientRect().left}px`;
  }
}
