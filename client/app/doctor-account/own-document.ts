/*
 * Manages one of the doctor's own documents: showing it, uploading a file, deleting it and
 * choosing its contract type. The key input selects both the settings and the stored record, and
 * nearly everything else is derived from these two. While an upload is under way, the file being
 * sent takes precedence over the stored one. Uploads are kept in a separate service under the
 * document key, and viewing is left to the parent through an output.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { currentTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { KvDropdownDirective } from '@app/kit/dropdown/dropdown';
import { Loader } from '@app/kit/loader';
import { confirmation } from '@app/kit/modal/confirmation';
import { Toasts } from '@app/kit/toast/toasts';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import type { ShownFile } from '@app/kit/viewers/file-dialog';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { AlternateDocNamePipe } from '@app/pipes/alternate-doc-name.pipe';
import { dataFileChoice } from '@app/services/uploads/data-files';
import { optimisticValue } from '@app/services/optimistic-value';
import { userAction, whenRefused } from '@app/services/user-action';
import { AWS_STORAGE_BASE_URL } from '@model/deployment';
import type { DoctorDocument, DoctorProfile } from '@model/records/doctor-profile';
import { isPdf, ownDocumentSource } from '@model/rules/doctor-files';
import { savedAs } from '@model/rules/file-types';
import { documentIsExpiring } from '@model/rules/documents';
import { HOME_ZONE } from '@model/rules/time-zones';
import type { ContractType } from '@model/tables/contracts';
import { DoctorDocumentKey, DoctorDocumentsSettings } from '@model/tables/documents';
import { acceptedDocuments } from '@app/services/uploads/accepted-papers';
import { DocumentUploads } from './document-uploads';
import { paperDeletion } from './paper-deletion';

/** Returns a text like "05 ian. 2027". */
const formatDate = (date: Date): string =>
  date.toLocaleDateString('ro-RO', { day: '2-digit', month: 'short', year: 'numeric', timeZone: HOME_ZONE });

@Component({
  selector: 'own-document',
  templateUrl: './own-document.html',
  styleUrl: './own-document.css',
  imports: [AlternateDocNamePipe, KvDropdownDirective, KvTooltipDirective, Loader, SystemBrowserDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OwnDocument {
  private readonly accounts = inject(Accounts);
  private readonly confirm = confirmation();
  private readonly connection = inject(PlatformConnection);
  private readonly uploads = inject(DocumentUploads);
  private readonly readFile = dataFileChoice(acceptedDocuments);
  private readonly toasts = inject(Toasts);

  readonly key = input.required<DoctorDocumentKey>();
  readonly profile = input.required<DoctorProfile>();
  readonly viewed = output<ShownFile>();

  protected readonly settings = computed(() => DoctorDocumentsSettings[this.key()]);
  /**
   * A document that was never uploaded becomes an empty record, so the code below can read its
   * fields without checking for absence.
   */
  protected readonly stored = computed((): DoctorDocument => this.profile().documents?.[this.key()] ?? {});
  /**
   * Gives a falsy value when the settings name no file to download. For a name such as "form.pdf"
   * the address ends in "/documents/form.pdf".
   */
  protected readonly blankForm = computed(() => {
    const { downloadFileName } = this.settings();
    return downloadFileName && `${AWS_STORAGE_BASE_URL}/documents/${downloadFileName}`;
  });

  protected readonly sending = computed(() => this.uploads.of(this.key()));
  /**
   * The file being sent comes first, so the doctor sees the new choice at once. When there is no
   * upload any more, the stored address is used again.
   */
  protected readonly source = computed(() => {
    const stored = ownDocumentSource(this.accounts.userId()!, this.stored());
    return this.sending()?.src ?? stored;
  });
  /** False during an upload, because nobody has verified the new file. */
  protected readonly isVerified = computed(
    () => !this.sending() && !!this.source() && !!this.stored().verified,
  );
  /**
   * The call inside refers to the imported rule, not to this field, which would need "this". The
   * result is false during an upload, since the stored dates belong to the file being replaced.
   */
  protected readonly documentIsExpiring = computed(
    () => !this.sending() && documentIsExpiring(this.stored(), currentTime()),
  );

  protected readonly formatDate = formatDate;

  /**
   * Falls back to an empty string when no contract type is stored. The upload below treats that as
   * no choice made.
   */
  private readonly contractTypeChoice = optimisticValue(
    () => this.stored().contractType ?? '',
    'Forma juridică nu a putut fi schimbată.',
  );
  protected readonly contractType = this.contractTypeChoice.value;

  protected readonly fileChange = userAction(async (chooser: HTMLInputElement) => {
    const file = await this.readFile(chooser);
    // Without a file there is nothing to send, and the stored document stays as it is.
    if (!file) return;
    const { contractTypeOptions, isVerificationDoc } = this.settings();
    // Only documents with contract type options carry a type. With options and an empty choice
    // this is undefined and the upload stops below; without options it is also undefined, but the
    // upload goes on.
    const contractType = (contractTypeOptions && this.contractType()) || undefined;
    if (contractTypeOptions && !contractType) {
      return this.toasts.error('Este necesar selectarea formei juridice pentru a urca documentul!');
    }
    // The call is started but not awaited here, because its promise is handed to the uploads
    // service together with the file. Awaiting it first would delay showing the new file until the
    // server had answered.
    const sending = this.connection.call('uploadDoctorDocument', this.key(), {
      type: file.type,
      src: file.src,
      expiryDate: null,
      required: isVerificationDoc ? undefined : !!this.stored().required,
      contractType,
    });
    await this.uploads.show(this.key(), file, sending);
  }, 'Documentul nu a putut fi încărcat.');

  protected readonly deleteFile = userAction(async () => {
    // The server is called only after the doctor has confirmed; a declined question changes
    // nothing.
    if (await this.confirm(paperDeletion)) await this.connection.call('deleteDoctorDocument', this.key());
  }, 'Documentul nu a putut fi șters.');

  private readonly showTypeError = whenRefused(() =>
    this.toasts.error('Eroare la actualizarea tipului contractului!'),
  );
  protected contractTypeSelected(choice: string): void {
    // The dropdown delivers a plain string. The cast performs no check at run time, so the options
    // offered must be valid contract types.
    const contractType = choice as ContractType;
    const saving = this.connection
      .call('updateDocumentContractType', this.key(), contractType, this.accounts.userId()!)
      .catch(this.showTypeError);
    // The new type is handed over together with the running request, so that the choice can be
    // shown before the server has replied.
    void this.contractTypeChoice.save(contractType, saving);
  }

  protected viewFile(title: string): void {
    // Uses the same precedence as the source, so that the address, file name and type describe one
    // file. Call this only when a source exists, as the address is asserted.
    const { type } = this.sending() ?? this.stored();
    this.viewed.emit({ title, address: this.source()!, fileName: savedAs(this.key(), type), type });
  }

  protected readonly isPdf = computed(() => isPdf((this.sending() ?? this.stored()).type));
}
