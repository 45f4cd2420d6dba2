import { ChangeDetectionStrategy, Component, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';

/** Reminds a doctor of the papers that patients need, before an answer without files goes out. */
@Component({
  selector: 'confirm-documents-upload',
  template: `
    <kv-modal class="small" [title]="'Ai încărcat toate documentele necesare?' | i18n">
      <modal-content>
        <div class="ui warning message">
          {{ 'Dacă este necesar, nu uita că poți atașa documente precum' | i18n }}:
          <ul>
            <li>
              <b>{{ 'Rețete' | i18n }}</b>
            </li>
            <li>
              <b>{{ 'Trimiteri' | i18n }}</b>
            </li>
            <li>
              <b>{{ 'Recomandări scrise' | i18n }}</b>
            </li>
          </ul>
        </div>
      </modal-content>
      <modal-actions>
        <button type="button" class="ui button" (click)="confirmDocumentsUploadModal().hide()">
          {{ 'Încarcă documente' | i18n }}
        </button>
        <button
          id="confirm-documents-upload-button"
          type="button"
          class="ui primary button"
          (click)="sendAnswer()"
        >
          {{ 'Da, trimite' | i18n }}
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConfirmDocumentsUploadComponent {
  readonly confirmDocumentsUploadModal = viewChild.required(KvModalComponent);
  readonly confirmDocumentsUploadEvent = output();

  open(): void {
    this.confirmDocumentsUploadModal().show();
  }

  protected sendAnswer(): void {
    this.confirmDocumentsUploadModal().hide();
    this.confirmDocumentsUploadEvent.emit();
  }
}
