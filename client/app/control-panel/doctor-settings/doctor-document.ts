/*
 * Handles one document of a doctor: upload, generation, deletion, viewing, verification, expiry
 * date and contract details. The key input selects both the fixed settings and the stored record,
 * and what is shown is derived from these two. Actions send the key and the doctor's id to the
 * server, then read the result from the records instead of keeping a copy. The two switches share
 * one queue, and several actions call requireSeen() on the file before they change anything.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input, output, viewChild } from '@angular/core';
import { currentTime } from '@app/data/clock';
import type { ConnectionError } from '@app/data/connection-errors';
import { paperDeletion } from '@app/doctor-account/paper-deletion';
import { BusyDirective } from '@app/kit/busy';
import { iban } from '@app/kit/form/form-rules';
import { confirmation } from '@app/kit/modal/confirmation';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import type { ShownFile } from '@app/kit/viewers/file-dialog';
import { SystemBrowserDirective } from '@app/kit/viewers/system-browser';
import { AlternateDocNamePipe } from '@app/pipes/alternate-doc-name.pipe';
import { SavedField, TextChange } from '@app/services/saved-field';
import { acceptedFromStaff } from '@app/services/uploads/accepted-papers';
import { dataFileChoice } from '@app/services/uploads/data-files';
import { errorReasonToast, userAction, whenRefused } from '@app/services/user-action';
import { AWS_STORAGE_BASE_URL } from '@model/deployment';
import type { DoctorDocument } from '@model/records/doctor-profile';
import { documentSource, staffCopyOf } from '@model/rules/doctor-files';
import { normalizeIban } from '@model/rules/iban';
import { ContractType } from '@model/tables/contracts';
import { DoctorDocumentKey, DoctorDocumentsSettings } from '@model/tables/documents';
import { documentState } from '../shared/document-state';
import { RowLabelComponent } from '../shared/row-label';
import { seenFile } from '../shared/seen-file';
import { StoredSwitch } from '../stored-switch';
import { DoctorPart } from './doctor-part';
import { ExpiryDate } from './expiry-date';
import { StoredSelect } from './stored-select';

const documentsWithExpiryDate: readonly DoctorDocumentKey[] = ['identityCard', 'permit'];

@Component({
  selector: 'doctor-document',
  templateUrl: './doctor-document.html',
  styleUrl: './doctor-document.css',
  imports: [
    AlternateDocNamePipe,
    BusyDirective,
    DatePipe,
    ExpiryDate,
    KvTooltipDirective,
    RowLabelComponent,
    SavedField,
    StoredSelect,
    StoredSwitch,
    SystemBrowserDirective,
  ],
  host: {
    class: 'ui segment',
    role: 'group',
    '[attr.aria-labelledby]': 'key()',
    '[class.unasked]': '!settings().isVerificationDoc && !document().required',
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorDocumentComponent extends DoctorPart {
  private readonly confirm = confirmation();
  private readonly readFile = dataFileChoice(acceptedFromStaff);
  private readonly showError = errorReasonToast('A aparut o eroare neprevazuta!');

  readonly key = input.required<DoctorDocumentKey>();
  readonly viewed = output<ShownFile>();

  protected readonly settings = computed(() => DoctorDocumentsSettings[this.key()]);
  /**
   * Goes through stored(), so a document that was never uploaded is an empty object and its fields
   * can be read without a check.
   */
  protected readonly document = computed(() => this.stored());
  protected readonly isActiveContract = computed(() => this.profile().activeContractDocument === this.key());
  protected readonly takesExpiryDate = computed(() => documentsWithExpiryDate.includes(this.key()));
  /**
   * Without a download file name the result is that falsy name itself, so no address is built.
   */
  protected readonly blankForm = computed(() => {
    const { downloadFileName } = this.settings();
    return downloadFileName && `${AWS_STORAGE_BASE_URL}/documents/${downloadFileName}`;
  });
  protected readonly state = computed(() => documentState(this.document(), currentTime()));
  /**
   * A missing contract type counts as no legal entity.
   */
  protected readonly isOfLegalEntity = computed(() => {
    const { contractType } = this.document();
    return !!contractType && contractType !== ContractType.PERSOANA_FIZICA;
  });
  private readonly expiryDate = viewChild(ExpiryDate);
  /**
   * Without an ExpiryDate child the comparison is undefined === false, which gives false. So only
   * a field that is present and not valid counts as lacking.
   */
  protected readonly lacksExpiryDate = computed(() => this.expiryDate()?.isValid() === false);

  protected readonly file = seenFile(() => this.document().fileId);

  protected readonly ibanRule = iban;

  private stored(): DoctorDocument {
    return this.latestProfile().documents?.[this.key()] ?? {};
  }

  protected readonly fileChange = userAction(async (chooser: HTMLInputElement) => {
    // Resolves to nothing if there is no file to send, and the action then ends without a message.
    const file = await this.readFile(chooser);
    if (!file) return;
    // Read after the file has been chosen, because the record can change while the chooser is
    // being handled. The upload sends these values along: `required` for each document, the
    // contract fields only if the settings have contract types. The expiry date is sent as null,
    // so the old file's date isn't carried over to the new one.
    const { required = false, contractType, IBAN, IBANUpdatedAt, verified = false } = this.stored();
    await this.connection.call(
      'uploadDoctorDocument',
      this.key(),
      {
        type: file.type,
        src: file.src,
        expiryDate: null,
        required,
        ...(this.settings().contractTypeOptions && { contractType, IBAN, IBANUpdatedAt, verified }),
      },
      this.doctor()._id,
    );
    // Called only after a successful upload, so that a failed one leaves the seen state as it was.
    // Deletion, verification and the expiry date rely on that state through requireSeen().
    this.file.see();
    this.toasts.success('Document urcat cu succes!');
  }, errorReasonToast('Eroare la upload'));

  protected readonly deleteFile = userAction(async () => {
    if (!(await this.confirm(paperDeletion))) return;
    // Comes after the confirmation, so it applies to the file as it is when the deletion is about
    // to be sent, not when the dialog was opened.
    this.file.requireSeen();
    await this.connection.call('deleteDoctorDocument', this.key(), this.doctor()._id);
  }, 'Documentul nu a putut fi șters.');

  protected readonly autogenerateDoctorDocument = userAction(async () => {
    await this.connection.call('autogenerateDoctorDocument', this.key(), this.doctor()._id);
    this.file.see();
    this.toasts.success('Documentul a fost generat cu success.');
  }, errorReasonToast('A aparut o eroare la generare!'));

  protected readonly toggleActiveContract = userAction(async () => {
    // The message follows the state that the server returns, as the call only asks for a reversal
    // and doesn't say which state is wanted.
    const isActive = await this.connection.call('toggleActiveContract', this.doctor()._id, this.key());
    if (isActive) this.toasts.success('Contractul a fost marcat: ACTIV');
    else this.toasts.warning('Contractul a fost marcat: INACTIV');
  }, this.showError);

  /**
   * The end of the queue, shared by toggleRequired and toggleVerified. It starts resolved, so the
   * first save doesn't wait for another.
   */
  private latestToggle = Promise.resolve();
  /** Saves the switches one after the other: the server reverses the stored value, so each save needs the previous one. */
  private oneByOne(toggle: (doctorId: string, isOn: boolean) => Promise<void>): typeof toggle {
    return (doctorId, isOn) => {
      const run = () => toggle(doctorId, isOn);
      // After a lost response, wait for the latest stored value.
      const runAfterError = async ({ restored }: Partial<ConnectionError>) => {
        await restored?.();
        return run();
      };
      // Both outcomes of the previous save lead to this one, so a failure doesn't block the queue.
      // Example: a switch stored as off is clicked on, then off. The second save waits, finds true
      // stored, and reverses it to false. Run at once, it could still find false, skip its call
      // and leave the switch on.
      return (this.latestToggle = this.latestToggle.then(run, runAfterError));
    };
  }

  protected readonly toggleRequired = this.oneByOne(async (doctorId, isOn) => {
    // The server method reverses the stored value, so call it only if the value has to change.
    if (!!this.stored().required === isOn) return;
    // The hint is only for switching on while the contract documents aren't forced to be visible,
    // as read from the latest profile after the call.
    const showHint = () => {
      if (isOn && !this.latestProfile().forceShowContract)
        this.toasts.info('Doctorul îl vede după ce activezi „Documente contract vizibile” în „Setări”.');
    };
    await this.connection.call('toggleDocumentRequired', doctorId, this.key()).then(showHint, this.showError);
  });

  protected readonly toggleVerified = this.oneByOne(async (doctorId, isOn) => {
    // Inside the queued function, so the check happens when this save gets its turn, not at the
    // click.
    this.file.requireSeen();
    const toggle = () => this.connection.call('toggleDocumentVerified', doctorId, this.key());
    // Skips the call if the stored value is already the wanted one, since a reversal would then
    // produce the opposite.
    if (!!this.stored().verified !== isOn) await toggle();
    // Read again after the call. The messages below depend on what is stored now, not on `isOn`.
    const { verified, contractType } = this.stored();
    if (verified && this.file.news()) {
      // The file was replaced during the server call, so withdraw the verification.
      await toggle();
      this.file.requireSeen();
    }
    if (!verified) {
      this.toasts.info('Documentul a fost marcat: NEVERIFICAT ');
      return;
    }
    this.toasts.success('Documentul a fost marcat: VERIFICAT');
    // Not awaited: the reminder reports its own success or failure, and a slow one doesn't hold up
    // the next switch in the queue.
    if (this.takesExpiryDate()) void this.createReminder();
    // The remaining messages are for contracts only.
    if (!this.settings().contractTypeOptions) return;
    this.toasts.success('Contractul a fost marcat: ACTIV');
    if (!contractType) this.toasts.warning('Tipul contractului NU a fost setat!');
  });

  private readonly createReminder = userAction(async () => {
    await this.connection.call('createDocumentExpiryEventMethod', this.doctor()._id, this.key());
    this.toasts.success('A fost creat un eveniment de reminder cu succes.', 'Eveniment reminder creat!');
  }, errorReasonToast('Eroare la creare eveniment!'));

  /**
   * Shows no message of its own. A rejection, from the seen check or from the call, goes back to
   * the caller, which has to report it.
   */
  protected readonly updateExpiryDate = async (date: Date) => {
    this.file.requireSeen();
    await this.connection.call('updateDocumentExpiryDate', this.key(), date, this.doctor()._id);
  };

  private readonly showTypeError = whenRefused(() =>
    this.toasts.error('Eroare la actualizarea tipului contractului!'),
  );
  protected readonly contractTypeSelected = async (choice: string | null) => {
    const contractType = choice as ContractType;
    // The two handlers are given to one then(), so the error handler covers only the failed call
    // and not an error in the success message.
    await this.connection
      .call('updateDocumentContractType', this.key(), contractType, this.doctor()._id)
      .then(
        () => this.toasts.success(`S-a actualizat tipul contractului: ${contractType}`),
        this.showTypeError,
      );
  };

  protected readonly updateLegalEntityName: TextChange = {
    save: (name) => this.connection.call('updateLegalEntityName', this.key(), name, this.doctor()._id),
    success: (name) => `S-a actualizat numele entității juridice: ${name}`,
    failure: () => 'Eroare la actualizarea numelui entității juridice!',
  };
  /**
   * The text is normalized both for the call and for the message, so the message shows the IBAN as
   * it was sent, not as it was typed.
   */
  protected readonly updateIBAN: TextChange = {
    save: (text) =>
      this.connection.call('updateDocumentIBAN', this.key(), normalizeIban(text), this.doctor()._id),
    success: (text) => `S-a actualizat IBAN-ul pentru ${this.key()}: ${normalizeIban(text)}`,
    failure: () => 'Eroare la actualizarea IBAN-ului!',
  };

  /**
   * Marks the file as seen, then hands its details to the parent, which opens the viewer. The
   * document must have a source address, because the `!` takes it for granted.
   */
  protected viewFile(): void {
    const { type } = this.document();
    this.file.see();
    const { displayName } = this.settings();
    const doctorId = this.doctor()._id;
    this.viewed.emit({
      title: displayName,
      address: documentSource(doctorId, this.document())!,
      fileName: staffCopyOf(doctorId, displayName, type),
      type,
    });
  }
}
