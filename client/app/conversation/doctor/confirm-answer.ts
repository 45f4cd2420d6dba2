/*
 * Shows a warning dialog with the recommended minimum length and reports the doctor's decision. A
 * parent calls `open`; if the doctor insists, the dialog hides and emits an event, and the parent
 * does the sending. The length itself is not checked here, so the parent decides when to ask.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  input,
  output,
  viewChild,
} from '@angular/core';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { closeOnBack } from '@app/services/close-on-back';
import { ANSWER_RECOMMENDED_MIN_CHARS } from '@model/tables/question-kinds';

/** Asks a doctor for more before a short answer goes out. */
@Component({
  selector: 'confirm-answer',
  template: `
    <kv-modal class="small" title="Ești sigur că vrei să trimiți acest răspuns scurt?">
      <modal-content>
        <div class="ui warning message">
          Utilizatorii sunt substanțial mai mulțumiți dacă răspunsurile sunt mai informative, motiv pentru
          care recomandăm ca răspunsul să aibă
          <b> minimum {{ minChars }} de caractere. </b>
        </div>
      </modal-content>
      <modal-actions>
        <button type="button" class="ui button" (click)="sendAnswer()">Da, trimite</button>
        <button closesModal class="primary">
          @if (isVideoMeeting()) {
            Modifică scrisoarea medicală
          } @else {
            Modifică răspuns
          }
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmAnswerComponent {
  readonly confirmAnswerModal = viewChild.required(KvModalComponent);

  /**
   * Changes only the label of the button that leads back to the text. The transform lets the bare
   * attribute count as true.
   */
  readonly isVideoMeeting = input(false, { transform: booleanAttribute });
  readonly confirmAnswerEvent = output();

  protected readonly minChars = ANSWER_RECOMMENDED_MIN_CHARS;

  constructor() {
    // Passes the query itself and not its result, because a required view child can't be read yet
    // in the constructor.
    closeOnBack(this.confirmAnswerModal);
  }

  open(): void {
    this.confirmAnswerModal().show();
  }

  protected sendAnswer(): void {
    // Hides first, since the parent's handler runs synchronously during `emit`.
    this.confirmAnswerModal().hide();
    this.confirmAnswerEvent.emit();
  }
}
