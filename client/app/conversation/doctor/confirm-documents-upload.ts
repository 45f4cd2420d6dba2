/*
 * Shows a reminder about prescriptions, referrals and written recommendations, and lets the doctor
 * send anyway. The parent opens it and does the sending when the event arrives. Whether files are
 * attached is not checked here, so the parent must decide when the reminder applies.
 */
import { ChangeDetectionStrategy, Component, output, viewChild } from '@angular/core';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { closeOnBack } from '@app/services/close-on-back';

/** Reminds a doctor of the papers that patients need, before an answer without files goes out. */
@Component({
  selector: 'confirm-documents-upload',
  template: `
    <kv-modal class="small" title="Ai încărcat toate documentele necesare?">
      <modal-content>
        <div class="ui warning message">
          Dacă este necesar, nu uita că poți atașa documente precum:
          <ul>
            <li>
              <b>Rețete</b>
            </li>
            <li>
              <b>Trimiteri</b>
            </li>
            <li>
              <b>Recomandări scrise</b>
            </li>
          </ul>
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal>Încarcă documente</button>
        <button
          id="confirm-documents-upload-button"
          type="button"
          class="ui primary button"
          (click)="sendAnswer()"
        >
          Da, trimite
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmDocumentsUploadComponent {
  readonly confirmDocumentsUploadModal = viewChild.required(KvModalComponent);
  readonly confirmDocumentsUploadEvent = output();

  constructor() {
    // The dialog does not exist yet at this point, so the query is passed on unread.
    closeOnBack(this.confirmDocumentsUploadModal);
  }

  open(): void {
    this.confirmDocumentsUploadModal().show();
  }

  /**
   * Runs only for the button that sends. The other one just closes the dialog, and without an
   * event the parent sends nothing.
   */
  protected sendAnswer(): void {
    this.confirmDocumentsUploadModal().hide();
    this.confirmDocumentsUploadEvent.emit();
  }
}
