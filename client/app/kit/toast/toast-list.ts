import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Toasts } from './toasts';

/**
 * Shows the toasts. It stands in the frame and in the topmost dialog, since nothing outside an open dialog
 * can be tapped or is read out.
 */
@Component({
  selector: 'toast-list',
  template: `
    <div class="toasts" role="status" aria-live="polite">
      @for (toast of toasts.list(); track toast) {
        <div class="ui {{ toast.kind }} message">
          <button
            type="button"
            class="close-toast"
            [attr.aria-label]="'Închide' | i18n"
            (click)="toasts.dismiss(toast)"
          >
            <i class="close icon"></i>
          </button>
          @if (toast.title) {
            <div class="header">{{ toast.title }}</div>
          }
          <p>{{ toast.text }}</p>
        </div>
      }
    </div>
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ToastList {
  protected readonly toasts = inject(Toasts);
}
