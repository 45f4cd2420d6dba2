/*
 * Shows a round question mark button that opens a dialog with the explanation placed between the
 * component's tags. The title serves both as the dialog's heading and as the button's accessible
 * name.
 */
import { ChangeDetectionStrategy, Component, input, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';

/**
 * The parent creates the projected content together with the component, even if the dialog is
 * never opened. `type="button"` keeps a click from submitting a surrounding form.
 */
@Component({
  selector: 'explanation',
  template: `
    <button
      type="button"
      class="open"
      aria-haspopup="dialog"
      title="{{ tooltip() || ('Ajutor' | i18n) }}"
      [attr.aria-label]="title()"
      (click)="modal().show()"
    >
      <i class="question circle icon" aria-hidden="true"></i>
    </button>
    <kv-modal class="tiny" [title]="title()">
      <modal-content>
        @if (icon()) {
          <i class="{{ icon() }} icon" aria-hidden="true"></i>
        }
        <div><ng-content /></div>
      </modal-content>
    </kv-modal>
  `,
  styles: `
    .open {
      width: var(--touch);
      height: var(--touch);
      border: 0;
      border-radius: 50%;
      background: none;
      color: var(--muted);
      cursor: pointer;
    }
    .open > .icon {
      margin: 0;
      font-size: var(--text-normal);
    }
    modal-content {
      display: flex;
      align-items: flex-start;
      gap: 1.25rem;
    }
    modal-content > div {
      min-width: 0;
    }
    modal-content > .icon {
      width: auto;
      height: auto;
      margin: 0;
      color: var(--primary);
      font-size: 4rem;
    }
    @media (max-width: 767px) {
      modal-content {
        flex-direction: column;
        align-items: stretch;
      }
      modal-content > .icon {
        align-self: center;
        font-size: 5rem;
      }
    }
  `,
  imports: [TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HelpButton {
  /** Expects translated text. */
  readonly title = input.required<string>();
  /**
   * If this is empty, hovering shows the translated "Ajutor"; screen readers get `title` as the
   * name in both cases.
   */
  readonly tooltip = input('');
  /**
   * Without it, no icon element is drawn and the text takes the full width.
   */
  readonly icon = input<string>();

  /**
   * Can be read only once the view exists; earlier reads throw.
   */
  protected readonly modal = viewChild.required(KvModalComponent);

  /**
   * Lets a parent close the dialog, for example from a button within the projected content,
   * because `modal` itself is protected.
   */
  hide(): void {
    this.modal().hide();
  }
}
