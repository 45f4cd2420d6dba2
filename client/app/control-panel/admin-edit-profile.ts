/*
 * Lets an administrator edit their own name and picture. The form follows the stored profile
 * through `followRecord`, and saving merges the form's values with that record instead of sending
 * them as they stand. `stored` serves both, so the form and the merge see the record in the same
 * shape. After a successful save, the page moves to the profile overview.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Router, RouterLink } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { BackBar } from '@app/kit/back-bar';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { followRecord } from '@app/kit/form/form-value';
import { PictureEditorComponent } from '@app/kit/picture-editor/picture-editor';
import { userAction } from '@app/services/user-action';
import type { PictureReference } from '@model/records/picture';
import { mergeWhenSent } from '@model/rules/three-way-merge';

@Component({
  selector: 'admin-edit-profile',
  templateUrl: './admin-edit-profile.html',
  imports: [BackBar, BusyDirective, FormField, PictureEditorComponent, ReactiveFormsModule, RouterLink],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class AdminEditProfileComponent {
  private readonly connection = inject(PlatformConnection);
  private readonly router = inject(Router);
  private readonly user = inject(Accounts).user;
  protected readonly profile = computed(() => this.user()?.adminProfile);
  protected readonly email = computed(() => this.user()?.emails?.[0]?.address ?? '');

  protected readonly profileForm = new FormGroup({
    profilePicture: new FormControl<PictureReference | null>(null),
    firstName: textControl(Validators.required),
    lastName: textControl(Validators.required),
  });

  /**
   * Undefined means that the profile isn't there yet. Missing fields get the same empty values as
   * the new form, null or '', so that an absent name doesn't look different from an untouched
   * input.
   */
  private readonly stored = () => {
    const profile = this.profile();
    if (!profile) return undefined;
    const { profilePicture = null, firstName = '', lastName = '' } = profile;
    return { profilePicture, firstName, lastName };
  };

  constructor() {
    followRecord(this.profileForm, this.stored);
  }

  protected readonly updateUserProfile = userAction(async () => {
    // The form's values are taken here, at the time of saving, but `stored` is passed as a
    // function, which leaves the reading of the record to the merge.
    const wanted = mergeWhenSent(this.profileForm.getRawValue(), this.stored);
    await this.connection.callFromRecords('updateAdminProfile', (withEdits) => [wanted(withEdits), 'atEdit']);
    // The navigation is returned as a function instead of being run here. If the call fails, this
    // line isn't reached and the form stays open.
    return () => this.router.navigateByUrl('/profile/overview');
  }, 'Profilul nu a putut fi salvat.');
}
