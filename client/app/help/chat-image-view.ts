/*
 * Shows a file attached to a support chat in a dialog and lets an admin delete it from there.
 * open() records which attachment is on screen and then opens the viewer on its address. The
 * delete button hides the dialog and sends the recorded values to the server, so open() has to run
 * before deleteChatFile().
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal, viewChild } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { FileDialog } from '@app/kit/viewers/file-dialog';
import { errorToast } from '@app/services/user-action';
import { absoluteUrl } from '@model/deployment';
import type { ChatMessage } from '@model/records/chat';
import { savedAs } from '@model/rules/file-types';

@Component({
  selector: 'chat-image-view',
  template: `
    <file-dialog #dialog picturesOnly [saveLabel]="'Descarcă' | i18n">
      @if (isAdmin()) {
        <button type="button" class="ui negative button" (click)="dialog.hide(); deleteChatFile()">
          <i class="close icon" aria-hidden="true"></i>
          {{ 'Șterge' | i18n }}
        </button>
      }
    </file-dialog>
  `,
  imports: [FileDialog, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ChatImageViewComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly role = inject(Accounts).role;
  private readonly translate = inject(TranslateService);
  private readonly viewer = viewChild.required(FileDialog);
  /**
   * The order matters, because the tuple is spread as the arguments of the deleteChatFile call.
   */
  private readonly shown = signal<[chatId: string, index: number, fileId: string] | undefined>(undefined);
  private readonly showError = errorToast('Fișierul nu a putut fi șters.');
  protected readonly isAdmin = computed(() => this.role() === 'admin');

  open(chatId: string, index: number, { fileId = '', type }: ChatMessage): void {
    this.shown.set([chatId, index, fileId]);
    this.viewer().open({
      title: this.translate.instant('Fișier atașat'),
      address: absoluteUrl(`media/chats/${chatId}/${fileId}`),
      fileName: savedAs(fileId, type),
      type,
    });
  }

  protected deleteChatFile(): void {
    // The assertion relies on open() having set the tuple before the dialog with the button
    // appears. The dialog is already hidden when the call fails, so the toast is what tells the
    // admin.
    this.connection.call('deleteChatFile', ...this.shown()!).catch(this.showError);
  }
}
