/*
 * Asks the user to confirm a file and then sends it to a support chat. open() stores the request
 * as one object and shows the dialog; the button passes that object to uploadFile, which also uses
 * it to look up the busy state. On success the dialog closes and whenSent runs. On failure the
 * dialog is open again and the error goes on to userAction.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal, viewChild } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import type { DataFile } from '@app/services/uploads/data-files';
import { userAction } from '@app/services/user-action';
import { isEqual } from '@model/ddp/ejson';

interface Upload {
  chatId: string;
  file: DataFile;
  agentName: string | undefined;
}

@Component({
  selector: 'live-chat-upload',
  template: `
    <kv-modal
      class="small"
      title="{{ 'Confirmi trimiterea fișierului' | i18n }}: {{ upload()?.file?.name }}?"
    >
      <modal-content>
        <div class="ui info message">
          <i class="warning sign icon" aria-hidden="true"></i>
          {{ 'Asigura-te că ai selectat fișierul corect înainte de-al trimite!' | i18n }}
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button
          type="button"
          class="ui primary button"
          [busy]="uploadFile.isDoing(upload()!)"
          (click)="uploadFile(upload()!)"
        >
          <i class="check icon" aria-hidden="true"></i>
          {{ 'Trimite' | i18n }}
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, TranslatePipe, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChatUploadComponent {
  private readonly connection = inject(PlatformConnection);

  readonly whenSent = input<() => void>();
  protected readonly modal = viewChild.required(KvModalComponent);
  /**
   * Undefined until the first open() and kept after the dialog closes, so a finished upload can be
   * compared with the latest request.
   */
  protected readonly upload = signal<Upload | undefined>(undefined);

  open(chatId: string, file: DataFile, agentName?: string): void {
    this.upload.set({ chatId, file, agentName });
    // An agent may be writing in another dialog when a file is refused.
    this.modal().show({ allowMultiple: true });
  }

  protected readonly uploadFile = userAction(async (upload: Upload) => {
    const { chatId, file, agentName } = upload;
    // Drops the prefix of a data URL: data:image/png;base64,AAAA becomes AAAA. Without a comma,
    // indexOf gives -1, the slice starts at 0 and the whole string is sent.
    const content = file.src.slice(file.src.indexOf(',') + 1);
    try {
      await this.connection.call('addFileToChat', chatId, content, file.type, agentName);
    } catch (error) {
      // Reopen the dialog after an error, so that the user can send the file again.
      if (!this.modal().isActive()) this.open(chatId, file, agentName);
      // Rethrowing lets userAction handle the failure and skips the closing step and whenSent.
      throw error;
    }
    // The user may have picked another file during the upload, and the dialog for that one must
    // stay open. whenSent still runs for the file that was sent.
    if (isEqual(this.upload(), upload)) this.modal().hide();
    this.whenSent()?.();
  }, 'A apărut o eroare la încărcarea fișierului.');
}
