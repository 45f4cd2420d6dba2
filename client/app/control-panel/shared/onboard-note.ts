/*
 * Lets an administrator edit the note kept about a patient or a doctor. The form follows the
 * loaded user record, and the wording and the role sent to the server depend on whether that
 * record has a doctor profile. Saving sends the note with the current time, tells the parent,
 * marks the form as saved and then closes the dialog if nothing is left unsaved.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { currentTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { followRecord, markSaved } from '@app/kit/form/form-value';
import { KV_MODAL } from '@app/kit/modal/modal';
import { noteOf } from './note-of';
import { UserDialog } from './user-dialog';

@Component({
  selector: 'onboard-note',
  template: `
    <kv-modal class="small" [title]="title()" [isLocked]="saveNote.isBusy()">
      <modal-content>
        <div class="ui form" [formGroup]="form">
          <form-field labelInside [label]="title()" [placeholder]="example()">
            <textarea rows="5" formControlName="note"></textarea>
          </form-field>
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button
          type="button"
          class="ui primary button"
          [busy]="saveNote"
          [disabled]="!user()"
          (click)="saveNote()"
        >
          <i class="check icon" aria-hidden="true"></i>
          Salvează
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, FormField, ReactiveFormsModule, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OnboardNoteComponent extends UserDialog {
  private readonly connection = inject(PlatformConnection);

  /** Needed only if the user's loaded record doesn't contain the note. */
  readonly note = input<string>();
  /**
   * Emits after the server has accepted the note, and before the dialog closes.
   */
  readonly saved = output();

  protected readonly form = new FormGroup({ note: textControl() });

  /**
   * Falls back to patient while the user is still loading; the save button is disabled during that
   * time.
   */
  private readonly role = computed(() => (this.user()?.doctorProfile ? 'doctor' : 'patient'));
  private readonly isPatient = computed(() => this.role() === 'patient');
  protected readonly title = computed(
    () => `Adaugă o notă pentru ${this.isPatient() ? 'pacient' : 'doctor'}`,
  );
  protected readonly example = computed(
    () => `${this.isPatient() ? 'Pacientul' : 'Doctorul'} părea foarte interesat de Kelvora...`,
  );

  constructor() {
    super();
    // Returning undefined means there is no record to follow yet. Once the user is loaded, the
    // note comes from the record, then from the input, then is empty. An empty string in the
    // record counts as a note, so the input doesn't replace it.
    followRecord(this.form, () => {
      const user = this.user();
      return user && { note: noteOf(user)?.note ?? this.note() ?? '' };
    });
  }

  /**
   * The reset comes first, so that text typed for one user doesn't remain in the form when the
   * dialog opens for another.
   */
  override open(userId: string): void {
    this.form.reset();
    super.open(userId, { allowMultiple: true });
  }

  protected readonly saveNote = this.action(async (userId) => {
    // Taken before the call, so that text typed while it runs isn't mistaken for saved text.
    const written = this.form.getRawValue();
    await this.connection.call('updateUserNotes', userId, written.note, this.role(), currentTime());
    this.saved.emit();
    markSaved(this.form, written);
    // A form that isn't pristine after saving keeps the dialog open, so the newer text isn't lost.
    if (this.form.pristine) this.modal().hide();
  }, 'Nota nu a putut fi salvată.');
}
