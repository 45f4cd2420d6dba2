/*
 * Builds a confirmation dialog on demand, outside any template, and turns its closing into a
 * promise of true or false. The returned function creates the component, attaches it to the page
 * and the application, and shows its modal. Both buttons store their answer and hide the modal;
 * the modal's hide event then emits that answer, which resolves the promise and destroys the
 * component. While a dialog is open, further calls get the same pending promise.
 */
import {
  ApplicationRef,
  ChangeDetectionStrategy,
  Component,
  ComponentRef,
  createComponent,
  DestroyRef,
  EnvironmentInjector,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KV_MODAL, KvModalComponent } from './modal';

export interface ConfirmationTexts {
  id?: string;
  title?: string;
  icon?: string;
  /**
   * Shown as an error message with `text` below it, but only if there is no `icon`.
   */
  warning?: string;
  text?: string;
  isWarning?: boolean;
  /**
   * Bold words after `text`, left out if there is an `icon` or a `warning`.
   */
  strong?: string;
  /**
   * Shown only together with `text` and without `icon`.
   */
  list?: readonly string[];
  /** The text of the confirming button. */
  yes: string;
  yesId?: string;
  yesIcon?: string;
  /** The text of the cancel button, by default "Anulează". */
  no?: string;
  noIcon?: string;
  /**
   * Makes the confirming button red and leaves neither button highlighted as primary, whatever
   * `isDiscouraged` says.
   */
  isDangerous?: boolean;
  /** Highlights the cancel button instead of the confirming button. */
  isDiscouraged?: boolean;
  yesFirst?: boolean;
}

@Component({
  selector: 'confirmation',
  template: `
    <kv-modal
      class="small"
      [attr.id]="texts().id"
      [title]="texts().title ?? ''"
      [label]="texts().text ?? ''"
      (onModalHide)="answer.emit(isConfirmed)"
    >
      <modal-content>
        @if (texts().icon; as icon) {
          <div class="ui icon {{ texts().isDangerous ? 'warning' : 'info' }} message">
            <i class="{{ icon }} icon" aria-hidden="true"></i>
            <div class="header">{{ texts().text }}</div>
          </div>
        } @else if (texts().warning) {
          <div class="ui error message">
            <div class="header">
              <i class="exclamation triangle icon" aria-hidden="true"></i> {{ texts().warning }}
            </div>
            <p>{{ texts().text }}</p>
          </div>
        }
        @if (texts().text && !texts().icon) {
          <div [class]="texts().isWarning && 'ui warning message'">
            @if (!texts().warning) {
              <p>
                {{ texts().text }} <b>{{ texts().strong }}</b>
              </p>
            }
            @if (texts().list; as list) {
              <ul>
                @for (item of list; track $index) {
                  <li>{{ item }}</li>
                }
              </ul>
            }
          </div>
        }
      </modal-content>
      <modal-actions>
        @for (isYes of texts().yesFirst ? [true, false] : [false, true]; track isYes) {
          <button
            type="button"
            class="ui button"
            [attr.id]="isYes ? texts().yesId : null"
            [class.primary]="isYes !== !!texts().isDiscouraged && !texts().isDangerous"
            [class.negative]="isYes && texts().isDangerous"
            (click)="close(isYes)"
          >
            @if (isYes ? texts().yesIcon : texts().noIcon; as icon) {
              <i class="{{ icon }} icon" aria-hidden="true"></i>
            }
            {{ isYes ? texts().yes : (texts().no ?? ('Anulează' | i18n)) }}
          </button>
        }
      </modal-actions>
    </kv-modal>
  `,
  styles: `
    .message > ul {
      margin-bottom: 0;
      font-weight: 600;
    }
  `,
  imports: [TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class Confirmation {
  readonly texts = input.required<ConfirmationTexts>();
  readonly answer = output<boolean>();
  readonly modal = viewChild.required(KvModalComponent);
  /**
   * Stays false if the dialog closes in any other way than by the confirming button, so that
   * counts as a no.
   */
  protected isConfirmed = false;

  protected close(isConfirmed: boolean): void {
    // Must come before `hide()`, which emits `onModalHide` synchronously and so sends the answer
    // at once.
    this.isConfirmed = isConfirmed;
    this.modal().hide();
  }
}

/**
 * Creates the function that opens a confirmation dialog, and resolves with true if the user confirms. The dialog closes
 * with the calling component.
 */
export function confirmation(): (texts: ConfirmationTexts) => Promise<boolean> {
  const application = inject(ApplicationRef);
  const environmentInjector = inject(EnvironmentInjector);
  let dialog: ComponentRef<Confirmation> | undefined;
  // Set as long as a question is open. Another call then returns this promise, and its own texts
  // are ignored.
  let answer: Promise<boolean> | undefined;
  inject(DestroyRef).onDestroy(() => dialog?.instance.modal().hide());

  const ask = (texts: ConfirmationTexts): Promise<boolean> => {
    const asked = (dialog = createComponent(Confirmation, { environmentInjector }));
    asked.setInput('texts', texts);
    // The element must be in the document before `show`, which does nothing for a disconnected
    // dialog; the promise would then never resolve.
    document.body.append(asked.location.nativeElement);
    application.attachView(asked.hostView);
    // Renders the template now, because `modal()` is a required view query that has no result
    // before the first change detection.
    asked.changeDetectorRef.detectChanges();
    return new Promise((resolve) => {
      asked.instance.answer.subscribe((isConfirmed) => {
        // Cleared before resolving, so that the caller can ask a new question right after the
        // answer, and a later destruction of the caller doesn't touch this dialog.
        dialog = answer = undefined;
        resolve(isConfirmed);
        // Wait until the dialog has closed.
        setTimeout(() => asked.destroy());
      });
      // Keeps the dialog that asked open underneath.
      asked.instance.modal().show({ allowMultiple: true, autofocus: false });
    });
  };
  return (texts) => (answer ??= ask(texts));
}
