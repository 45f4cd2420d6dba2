/*
 * Switches between a preview of the doctor's profile and its edit form, and protects unsaved
 * changes. The stored profile fills a form, and the form's dirty flag then decides whether new
 * data may replace it, whether the doctor may leave and whether a question appears before the
 * preview. Two save actions share one private method: one leaves the page afterwards, the other
 * shows the preview first and saves meanwhile.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { DoctorProfileComponent } from '@app/doctor-profile/doctor-profile';
import { BackBar } from '@app/kit/back-bar';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import { currentPath } from '@app/services/current-path';
import { Drafts } from '@app/services/drafts';
import { ownDoctorProfile } from '@app/services/own-doctor';
import { userAction } from '@app/services/user-action';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { haveSameForm, lockVerifiedFields, ProfileForm, profileForm, profileToSave } from './profile-form';
import { ABOUT_DRAFT, ProfileFields } from './profile-fields';

/** Shows doctors a preview of their public profile, or the form to edit the profile. */
@Component({
  selector: 'doctor-edit-profile',
  templateUrl: './doctor-edit-profile.html',
  styles: `
    .tabs {
      margin-bottom: 1rem;
    }
    .tabs > button {
      white-space: normal;
    }
  `,
  imports: [BackBar, DoctorProfileComponent, ProfileFields, ...KV_MODAL],
  host: { '(window:beforeunload)': 'askBeforeUnload($event)' },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorEditProfileComponent {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly drafts = inject(Drafts);
  private readonly router = inject(Router);
  private readonly path = currentPath();
  private readonly toasts = inject(Toasts);
  private readonly saveDoctorProfileModal = viewChild.required(KvModalComponent);
  private readonly fields = viewChild(ProfileFields);

  protected readonly isInAccount = computed(() => this.path() === '/profile/edit-doctor');
  protected readonly profile = ownDoctorProfile();
  protected readonly email = computed(() => this.accounts.user()?.emails?.[0]?.address ?? '');
  protected readonly editProfileState = signal(false);

  /**
   * Compares profiles by their form content, so an update that doesn't affect the form leaves the
   * current form object, and whatever is bound to it, in place.
   */
  private readonly stored = computed<Partial<DoctorProfile>>(() => this.profile() ?? {}, {
    equal: haveSameForm,
  });
  /** The form is refilled when the stored profile changes, unless the doctor has unsaved changes. */
  protected readonly edit = linkedSignal<
    Partial<DoctorProfile>,
    { form: ProfileForm; filled: Partial<DoctorProfile> }
  >({
    source: this.stored,
    // The dirty flag is not a signal, so it is examined only when the stored profile changes. The
    // profile that filled the form is kept beside it, because saving needs both and they must
    // belong together.
    computation: (filled, before) =>
      before?.value.form.dirty ? before.value : { form: profileForm(filled), filled },
  });
  protected readonly doctorProfileForm = computed(() => this.edit().form);

  protected readonly updateDoctorProfile = userAction(async () => {
    await this.save();
    return () => this.endEdit();
  }, 'Profilul nu a putut fi salvat.');

  /** Opens the preview immediately, and saves the form in the background. */
  protected readonly saveDoctorProfile = userAction(async () => {
    // Remembered before the save, since the preview marks the form as pristine and a new stored
    // profile may then put another form in its place.
    const form = this.doctorProfileForm();
    this.showPreview();
    try {
      await this.save();
    } catch (error) {
      // The preview has already cleared the dirty flag. Setting it again after a failure makes the
      // warnings about unsaved changes work as before.
      form.markAsDirty();
      throw error;
    }
  }, 'Profilul nu a putut fi salvat.');

  constructor() {
    // Lock the verified fields if an administrator verifies the doctor while the form is open.
    effect(() => {
      const profile = this.profile();
      // Also reads the current form, so a refilled form is locked as well.
      if (profile?.verified) lockVerifiedFields(this.doctorProfileForm(), profile);
    });
  }

  canDeactivate(): boolean {
    return !this.doctorProfileForm().dirty;
  }

  /** Returns false, so that the router guard keeps the doctor on the page. */
  switchState(toEdit: boolean): false {
    const form = this.doctorProfileForm();
    const hasChanges = !toEdit && form.dirty;
    // Valid changes open the question and leave the view as it is; the answer decides what
    // follows. Invalid changes only cause a warning, and the preview opens with the form still
    // dirty. Going to the edit form never asks.
    if (hasChanges && form.valid) {
      this.saveDoctorProfileModal().show();
      return false;
    }
    if (hasChanges) {
      this.toasts.warning(
        'Modificările tale nu sunt salvate. Corectează-le în „Editare Profil” sau renunță la ele cu „Anulează”.',
        'Există erori în formular!',
      );
    }
    this.editProfileState.set(toEdit);
    return false;
  }

  /** Keeps the edits in the hidden form. The next save includes them, unless the stored profile has changed. */
  protected dontSaveDoctorProfile(): void {
    // The fields component may not be rendered, in which case there is no draft to discard through
    // it.
    this.fields()?.discardDraft();
    this.showPreview();
  }

  private showPreview(): void {
    this.editProfileState.set(false);
    this.saveDoctorProfileModal().hide();
    this.doctorProfileForm().markAsPristine();
  }

  protected endEdit(): Promise<boolean> {
    // Must come before the navigation, because canDeactivate refuses to leave while the form is
    // dirty.
    this.doctorProfileForm().markAsPristine();
    return this.router.navigateByUrl('/profile/overview');
  }

  protected askBeforeUnload(event: Event): void {
    // Cancelling this event makes the browser ask before it closes or reloads the page.
    if (!this.canDeactivate()) event.preventDefault();
  }

  private async save(): Promise<void> {
    // Takes the form and its original values together before anything is awaited, so a refill
    // during the save can't mix two versions. The current profile is read later, when the callback
    // runs.
    const { form, filled } = this.edit();
    await this.connection.callFromRecords('updateDoctorProfile', (withEdits) => [
      profileToSave(form, filled, this.profile()!, withEdits),
    ]);
    // Runs only after a successful save, so a failed one keeps the stored draft.
    this.drafts.remove(ABOUT_DRAFT);
  }
}
