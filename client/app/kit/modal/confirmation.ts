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

/** What a question before a step says, already translated. */
export interface ConfirmationTexts {
  /** Of the dialog's element, for page tags. */
  id?: string;
  /** Without one, the text is the question. */
  title?: string;
  /** Puts the text in a box of its own. */
  icon?: string;
  /** What can't be undone, above the text, in red. */
  warning?: string;
  text?: string;
  /** The text, with its list, stands in a box that warns. */
  isWarning?: boolean;
  /** What the text ends with, in bold. */
  strong?: string;
  list?: readonly string[];
  /** On the button that goes ahead. */
  yes: string;
  yesId?: string;
  yesIcon?: string;
  /** On the button that doesn't; "Anulează" where nothing is said. */
  no?: string;
  noIcon?: string;
  /** What goes ahead can't be undone: its button is red. */
  isDangerous?: boolean;
  /** It is better not to go ahead: the other button is the main one. */
  isDiscouraged?: boolean;
  /** The button that goes ahead is the first one. */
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
  protected isConfirmed = false;

  protected close(isConfirmed: boolean): void {
    this.isConfirmed = isConfirmed;
    this.modal().hide();
  }
}

/**
 * Yields what asks before something that can't be taken back, over whatever is open, without a dialog in every template.
 * It resolves with whether the user wants it; a closed dialog means no, and the dialog closes with the screen that asks.
 * A second press doesn't ask again.
 */
export function confirmation(): (texts: ConfirmationTexts) => Promise<boolean> {
  const application = inject(ApplicationRef);
  const environmentInjector = inject(EnvironmentInjector);
  let dialog: ComponentRef<Confirmation> | undefined;
  let answer: Promise<boolean> | undefined;
  inject(DestroyRef).onDestroy(() => dialog?.instance.modal().hide());

  const ask = (texts: ConfirmationTexts): Promise<boolean> => {
    const asked = (dialog = createComponent(Confirmation, { environmentInjector }));
    asked.setInput('texts', texts);
    document.body.append(asked.location.nativeElement);
    application.attachView(asked.hostView);
    asked.changeDetectorRef.detectChanges();
    return new Promise((resolve) => {
      asked.instance.answer.subscribe((isConfirmed) => {
        dialog = answer = undefined;
        resolve(isConfirmed);
        // The dialog is still closing.
        setTimeout(() => asked.destroy());
      });
      asked.instance.modal().show({ allowMultiple: true, autofocus: false });
    });
  };
  return (texts) => (answer ??= ask(texts));
}
