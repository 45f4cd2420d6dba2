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

/**
 * Shows the toasts, above everything. It stands in the topmost dialog, since nothing outside an open dialog can
 * be tapped or is read out, and otherwise in the frame. Screen readers read what comes into a place that was
 * there before, which is why the frame's own list only hides. What was read out in one place isn't in the next.
 */
@Component({
  selector: 'toast-list',
  template: `
    <!-- A further toast is read out alone, not once more with those before it. -->
    <div role="status" aria-atomic="false">
      @if ((toasts.list().length || isConnecting()) && !isHidden()) {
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
              @if (toast.title) {
                <div class="header">{{ toast.title }}</div>
              }
              <p>{{ toast.text }}</p>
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
          @if (isConnecting()) {
            <p>{{ 'Se restabilește conexiunea ...' | i18n }}</p>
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
  protected readonly isConnecting = inject(ConnectionNotice).isNeeded.asReadonly();
  private readonly box = viewChild<ElementRef<HTMLElement>>('box');

  constructor() {
    // Where there is room depends on what else has just been drawn.
    afterEveryRender({ mixedReadWrite: () => this.place() });
    effect((onCleanup) => {
      if (!this.box()) return;
      // The browser scrolls there first, and bars find their places.
      const follow = () => requestAnimationFrame(() => setTimeout(() => this.place()));
      follow();
      addEventListener('focusin', follow);
      onCleanup(() => removeEventListener('focusin', follow));
    });
  }

  private place(): void {
    const box = this.box()?.nativeElement;
    // The dialog that holds it may have gone since.
    if (!box?.isConnected) return;
    box.showPopover?.();
    this.placeInDialog(box);
    this.giveWay(box);
  }

  private placeInDialog(box: HTMLElement): void {
    // A dialog as high as the window has them above the buttons that end it: title and first field stay in sight.
    const dialog = box.closest('dialog');
    const actions = dialog?.querySelector('.actions:has(.button), .foot-bar');
    if (!dialog || !actions) return;
    const hasRoomOver = dialog.getBoundingClientRect().top > box.offsetHeight;
    const staysInSight = getComputedStyle(actions).position === 'sticky';
    box.classList.toggle('above-actions', staysInSight && !hasRoomOver);
    const { top } = actions.getBoundingClientRect();
    // The sum that a button pays stands on its bar.
    const sum = dialog.querySelector('.stays-in-sight')?.getBoundingClientRect();
    const isCovered = sum && sum.top < top && sum.bottom > top - box.offsetHeight - 16;
    box.style.setProperty('--actions', `${innerHeight - (isCovered ? sum.top : top)}px`);
  }

  /** Moves the toasts to the other edge, beside the dialog's close button, if they cover what has the focus. */
  private giveWay(box: HTMLElement): void {
    const active = document.activeElement!;
    if (box.contains(active) || active.contains(box)) return;
    const { left, right, top, bottom } = active.getBoundingClientRect();
    const toasts = box.getBoundingClientRect();
    const isBeside = left >= toasts.right || right <= toasts.left;
    if (isBeside || top >= toasts.bottom || bottom <= toasts.top) return;
    box.style.insetBlock = top > innerHeight - bottom ? '0.25rem auto' : 'auto 0.25rem';
    const closeButton = box.closest('dialog')?.querySelector('.close-dialog');
    if (closeButton) box.style.right = `${innerWidth - closeButton.getBoundingClientRect().left}px`;
  }
}
