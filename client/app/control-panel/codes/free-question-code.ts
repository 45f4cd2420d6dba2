/*
 * Generates a free question code for a user, with an optional doctor, question type and number of
 * days. The dialog opens either for a user id or for a question, whose owner and doctor it then
 * takes over. The doctor's id waits in `acceptedBy` until the list of doctors is there, when an
 * effect turns it into `selectedDoctor`. After generation, the returned id goes into `codeId`,
 * which feeds the subscription that `generatedCode` reads from.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Accounts } from '@app/data/accounts';
import { Codes, Questions } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { subscribeTo } from '@app/data/subscribe-to';
import { DoctorLine } from '@app/doctor-profile/doctor-line';
import { DoctorSelect } from '@app/doctor-profile/doctor-select';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { formValue } from '@app/kit/form/form-value';
import { NumberFieldDirective } from '@app/kit/form/number-field';
import { OpensInPlace } from '@app/kit/form/opens-in-place';
import { IconButton } from '@app/kit/icon-button';
import { KV_MODAL } from '@app/kit/modal/modal';
import { KvSwitchDirective } from '@app/kit/switch';
import { displayName, firstEmail } from '@app/pipes/display-name.pipe';
import type { User } from '@model/records/user';
import { DiscountType } from '@model/tables/codes';
import { QuestionType } from '@model/tables/question-kinds';
import { onlineDoctors } from '../shared/online-doctors';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';

@Component({
  selector: 'free-question-code-generate',
  templateUrl: './free-question-code.html',
  styles: `
    .chosen {
      display: flex;
      gap: 0.5rem;
      align-items: center;
      margin-top: 0.75rem;
    }
  `,
  imports: [
    IconButton,
    BusyDirective,
    DoctorLine,
    DoctorSelect,
    FormField,
    KvSwitchDirective,
    NumberFieldDirective,
    OpensInPlace,
    ReactiveFormsModule,
    UserHeading,
    ...KV_MODAL,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FreeQuestionCodeComponent extends UserDialog {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);

  /**
   * The condition is true only while the dialog has a user id.
   */
  protected readonly doctors = onlineDoctors('doctors', () => !!this.userId());
  /**
   * Undefined if no doctor is chosen, which is sent to the server as null.
   */
  protected readonly selectedDoctor = signal<User | undefined>(undefined);
  /** The id of the doctor to preselect once the doctors have loaded. */
  protected readonly acceptedBy = signal<string | undefined>(undefined);

  protected readonly questionTypes = Object.values(QuestionType);
  /**
   * An empty `noDaysAvailable` passes validation, because Angular's `min` ignores null.
   */
  protected readonly freeQuestionForm = new FormGroup({
    questionType: new FormControl<QuestionType | null>(null),
    permanent: new FormControl(true, { nonNullable: true }),
    noDaysAvailable: new FormControl<number | null>(null, Validators.min(1)),
  });
  protected readonly permanent = formValue(this.freeQuestionForm.controls.permanent);

  /**
   * Undefined from the opening of the dialog until the server returns an id, so a code generated
   * earlier isn't shown for the next user.
   */
  protected readonly codeId = signal<string | undefined>(undefined);
  private readonly codeSubscription = subscribeTo('codeById', () => [this.codeId()]);
  /**
   * Reads the local collection only when the subscription is ready, and is undefined before that.
   */
  protected readonly generatedCode = computed(() =>
    this.codeSubscription.ready() ? Codes.get(this.codeId()) : undefined,
  );
  /** Prefers the e-mail address, because a patient may have several accounts with the same name. */
  protected readonly account = computed(() => {
    const user = this.user();
    return user && (firstEmail(user) || displayName(user));
  });
  protected readonly error = signal(false);

  constructor() {
    super();
    // Load the codes, so that `connection.call` can find the new code if the server's response is lost.
    subscribeTo('codes', () => (this.userId() ? [DiscountType.ADMIN, 'true', 'unused', '', 0, 1] : null));
    // The doctors and the id can arrive in either order. Both signals are read before the early
    // return, so the effect depends on both from its first run.
    effect(() => {
      const doctors = this.doctors();
      const acceptedBy = this.acceptedBy();
      if (!doctors || !acceptedBy) return;
      // Cleared after one use. Otherwise, a later change in the list of doctors would overwrite a
      // doctor chosen by hand.
      this.acceptedBy.set(undefined);
      this.selectedDoctor.set(doctors.find(({ _id }) => _id === acceptedBy));
    });
    // A permanent code has no number of days, so the field is emptied and disabled. Angular leaves
    // disabled controls out of the form's validation, so an earlier invalid entry can't block the
    // form.
    effect(() => {
      const { noDaysAvailable } = this.freeQuestionForm.controls;
      if (this.permanent()) {
        noDaysAvailable.reset();
        noDaysAvailable.disable();
      } else noDaysAvailable.enable();
    });
  }

  showModal(userId: string): void {
    this.error.set(false);
    this.codeId.set(undefined);
    this.selectedDoctor.set(undefined);
    this.acceptedBy.set(undefined);
    this.open(userId);
  }

  /**
   * Does nothing if the question isn't in the local collection or has no owner.
   */
  showModalByQuestionId(questionId: string): void {
    const { owner, acceptedBy } = Questions.get(questionId) ?? {};
    if (!owner) return;
    this.showModal(owner);
    // Must follow `showModal`, which clears `acceptedBy`.
    this.acceptedBy.set(acceptedBy);
  }

  protected readonly generateFreeQuestionCode = this.action(
    async (userId) => {
      this.error.set(false);
      // `getRawValue` includes disabled controls, whereas the form's `value` would lack
      // `noDaysAvailable` for a permanent code.
      const { questionType, permanent, noDaysAvailable } = this.freeQuestionForm.getRawValue();
      // The days are sent only for a code that isn't permanent: with the switch off and 30
      // entered, the last argument is 30, and with the switch on it is null.
      const codeId = await this.connection.call(
        'generateFreeQuestionCode',
        userId,
        this.accounts.userId()!,
        this.selectedDoctor()?._id ?? null,
        questionType,
        permanent ? null : noDaysAvailable,
      );
      // The dialog gets only the id here. The code itself arrives through the subscription that
      // depends on it.
      this.codeId.set(codeId);
    },
    () => this.error.set(true),
  );
}
