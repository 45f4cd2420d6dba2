import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { currentTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { followRecord, markSaved } from '@app/kit/form/form-value';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { userAction } from '@app/services/user-action';
import type { Chat } from '@model/records/chat';
import { colleaguesNote } from './colleagues-note';

interface Subject {
  userId: string;
  role: Chat['ownerType'];
  /** The note as it is stored: read as a signal, it is followed. */
  stored(): string | null | undefined;
}

/** Lets an administrator write down what the others should know about a patient or a doctor. */
@Component({
  selector: 'onboard-note',
  template: `
    <kv-modal class="small" [title]="title()">
      <modal-content>
        <div class="ui form" [formGroup]="form">
          <form-field labelInside [label]="title()" [placeholder]="example()">
            <textarea rows="5" formControlName="note"></textarea>
          </form-field>
        </div>
      </modal-content>
      <modal-actions>
        <button closesModal></button>
        <button type="button" class="ui primary button" [busy]="saveNote" (click)="saveNote()">
          <i class="check icon" aria-hidden="true"></i>
          Salvează
        </button>
      </modal-actions>
    </kv-modal>
  `,
  imports: [BusyDirective, FormField, ReactiveFormsModule, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class OnboardNoteComponent {
  private readonly connection = inject(PlatformConnection);

  /** The platform has the note. */
  readonly onNoteSave = output<string>();
  protected readonly modal = viewChild.required(KvModalComponent);
  private readonly subject = signal<Subject>({ userId: '', role: 'patient', stored: () => null });
  protected readonly form = new FormGroup({ note: textControl() });

  private readonly isPatient = computed(() => this.subject().role === 'patient');
  protected readonly title = computed(
    () => `Adaugă o notă pentru ${this.isPatient() ? 'pacient' : 'doctor'}`,
  );
  protected readonly example = computed(
    () => `${this.isPatient() ? 'Pacientul' : 'Doctorul'} părea foarte interesat de Kelvora...`,
  );

  constructor() {
    const stored = () => this.subject().stored();
    followRecord(this.form, () => ({ note: stored() ?? '' }));
    const colleagues = colleaguesNote(this.form.controls.note, stored);
    effect(() => this.modal().notice.set(colleagues()));
  }

  open(subject: Subject): void {
    this.form.reset();
    this.subject.set(subject);
    this.modal().show({ allowMultiple: true });
  }

  protected readonly saveNote = userAction(async () => {
    const subject = this.subject();
    const written = this.form.getRawValue();
    await this.connection.call('updateUserNotes', subject.userId, written.note, subject.role, currentTime());
    this.onNoteSave.emit(written.note);
    // Another one may have been opened meanwhile.
    if (this.subject() !== subject) return;
    markSaved(this.form, written);
    if (this.form.pristine) this.modal().hide();
  }, 'Nota nu a putut fi salvată.');
}
