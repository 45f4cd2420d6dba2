/*
 * Lets a patient edit the profile in a form that follows the stored record. Saving takes a
 * snapshot of the form, merges it with the record when the request's arguments are built, and goes
 * to the overview after success. A loaded user without a patient profile is sent to that overview
 * at once.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Router, RouterLink } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { BackBar } from '@app/kit/back-bar';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { followRecord } from '@app/kit/form/form-value';
import { PictureEditorComponent } from '@app/kit/picture-editor/picture-editor';
import { navigateWhen } from '@app/services/navigate-when';
import { userAction } from '@app/services/user-action';
import type { PictureReference } from '@model/records/picture';
import { mergeWhenSent } from '@model/rules/three-way-merge';

@Component({
  selector: 'patient-edit-profile',
  templateUrl: './patient-edit-profile.html',
  styles: `
    small {
      display: block;
      margin-top: -0.65rem;
    }
  `,
  imports: [
    BusyDirective,
    ReactiveFormsModule,
    RouterLink,
    TranslatePipe,
    BackBar,
    FormField,
    PictureEditorComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class PatientEditProfileComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly user = inject(Accounts).user;
  private readonly profile = computed(() => this.user()?.patientProfile);
  /**
   * Empty while there is no user or no address; it isn't part of the form and isn't sent by the
   * save.
   */
  protected readonly email = computed(() => this.user()?.emails?.[0]?.address ?? '');

  protected readonly profileForm = new FormGroup({
    profilePicture: new FormControl<PictureReference | null>(null),
    firstName: textControl(Validators.required),
    lastName: textControl(Validators.required),
    phone: textControl(),
  });

  /**
   * The record in the form's shape, serving both to fill the form and as the other side of the
   * merge. Defaults replace only undefined values, and a missing `phone` stays undefined.
   */
  private readonly stored = computed(() => {
    const { profilePicture = null, firstName = '', lastName = '', phone } = this.profile() ?? {};
    return { profilePicture, firstName, lastName, phone };
  });

  constructor() {
    const { loadedUser } = inject(Accounts);
    // Yields undefined without a profile, so the empty defaults of `stored` aren't taken for a
    // real record.
    followRecord(this.profileForm, () => this.profile() && this.stored());
    // Waits for `loadedUser`, because a missing profile means nothing until the account has
    // loaded.
    navigateWhen(
      () => !!loadedUser() && !this.profile(),
      () => this.router.navigateByUrl('/profile/overview'),
    );
  }

  protected readonly updateUserProfile = userAction(async () => {
    // The form's values are read now, but `stored` is passed as a signal, so the merge can read
    // the record later.
    const wanted = mergeWhenSent(this.profileForm.getRawValue(), this.stored);
    // The arguments come from a callback, so the profile is read when they are built rather than
    // when the button is pressed.
    await this.connection.callFromRecords('updatePatientProfile', (withEdits) => {
      // Has no control in the form, so it is carried over from the record to be sent along with
      // the edits.
      const { sharedOnFacebook } = this.profile()!;
      return [{ sharedOnFacebook, ...wanted(withEdits) }, 'atEdit'];
    });
    // Reached only if the call succeeded; the navigation is returned as a function for
    // `userAction` to run.
    return () => this.router.navigateByUrl('/profile/overview');
  }, 'Profilul nu a putut fi salvat.');
}
