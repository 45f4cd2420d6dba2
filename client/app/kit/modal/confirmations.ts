import {
  ApplicationRef,
  ChangeDetectionStrategy,
  Component,
  createComponent,
  EnvironmentInjector,
  inject,
  Injectable,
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
  title: string;
  text?: string;
  /** On the button that goes ahead. */
  yes: string;
  /** On the button that doesn't; "Anulează" where nothing is said. */
  no?: string;
  /** What goes ahead can't be undone: its button is red. */
  isDangerous?: boolean;
}

@Component({
  selector: 'confirmation',
  template: `
    <kv-modal
      class="tiny"
      [attr.id]="texts().id"
      [title]="texts().title"
      (onModalHide)="answer.emit(isConfirmed)"
    >
      <modal-content>
        @if (texts().text) {
          <p>{{ texts().text }}</p>
        }
      </modal-content>
      <modal-actions>
        <button type="button" class="ui button" (click)="modal().hide()">
          {{ texts().no ?? ('Anulează' | i18n) }}
        </button>
        <button
          type="button"
          class="ui button"
          [class.primary]="!texts().isDangerous"
          [class.negative]="texts().isDangerous"
          (click)="confirm()"
        >
          {{ texts().yes }}
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class Confirmation {
  readonly texts = input.required<ConfirmationTexts>();
  readonly answer = output<boolean>();
  readonly modal = viewChild.required(KvModalComponent);
  protected isConfirmed = false;

  protected confirm(): void {
    this.isConfirmed = true;
    this.modal().hide();
  }
}

/** Asks before something that can't be taken back, over whatever is open, without a dialog in every template. */
@Injectable({ providedIn: 'root' })
export class Confirmations {
  private readonly application = inject(ApplicationRef);
  private readonly environmentInjector = inject(EnvironmentInjector);

  /** The questions that are open, by their titles. */
  private readonly asked = new Map<string, Promise<boolean>>();

  /** Resolves with whether the user wants it; a closed dialog means no. A second press doesn't ask again. */
  ask(texts: ConfirmationTexts): Promise<boolean> {
    const { title } = texts;
    const answer = this.asked.get(title) ?? this.show(texts).finally(() => this.asked.delete(title));
    this.asked.set(title, answer);
    return answer;
  }

  private show(texts: ConfirmationTexts): Promise<boolean> {
    const dialog = createComponent(Confirmation, { environmentInjector: this.environmentInjector });
    dialog.setInput('texts', texts);
    document.body.append(dialog.location.nativeElement);
    this.application.attachView(dialog.hostView);
    dialog.changeDetectorRef.detectChanges();
    return new Promise((resolve) => {
      dialog.instance.answer.subscribe((isConfirmed) => {
        resolve(isConfirmed);
        // The dialog is still closing.
        setTimeout(() => dialog.destroy());
      });
      dialog.instance.modal().show({ allowMultiple: true, autofocus: false });
    });
  }
}
