/*
 * Renders a download link and a close button, with the parent's projected content between them.
 * The host has no box of its own (`display: contents`), so the buttons take part directly in the
 * parent's layout.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { SystemBrowserDirective } from './system-browser';

/** The buttons under every viewer; those that stand inside the element come between the two. */
@Component({
  selector: 'viewer-actions',
  template: `
    <a class="ui primary button" systemBrowser [href]="address()" [download]="fileName()">
      <i class="download icon"></i>
      {{ saveLabel() }}
    </a>
    <ng-content />
    <button type="button" class="ui button" (click)="closed.emit()">
      <i class="close icon"></i>
      {{ 'Închide' | i18n }}
    </button>
  `,
  styles: `
    :host {
      display: contents;
    }
    @media (max-width: 767px) {
      .button {
        flex: auto;
        padding-inline: 0.75rem;
      }
    }
  `,
  imports: [TranslatePipe, SystemBrowserDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ViewerActionsComponent {
  /**
   * Where `window.cordova` exists, the directive on the link cancels the click and opens this
   * address itself, so `fileName` has no effect there.
   */
  readonly address = input.required<string>();
  /** Under which the file is saved. */
  readonly fileName = input.required<string>();
  /**
   * Printed without the `i18n` pipe, unlike the close label, so pass translated text.
   */
  readonly saveLabel = input.required<string>();
  /**
   * Only reports the click; the parent has to close the viewer.
   */
  readonly closed = output();
}
