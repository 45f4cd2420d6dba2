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
import { lockChecked, ProfileForm, profileForm, profileIn, showAlike } from './profile-form';
import { ABOUT_DRAFT, ProfileFields } from './profile-fields';

/** A doctor's public profile: as patients see it, and the form that changes it. */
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
  /** The form tab is open, not the preview. */
  protected readonly editProfileState = signal(false);

  private readonly stored = computed<Partial<DoctorProfile>>(() => this.profile() ?? {}, {
    equal: showAlike,
  });
  /** Follows the record until the doctor changes something, and again once that is saved. */
  protected readonly edit = linkedSignal<
    Partial<DoctorProfile>,
    { form: ProfileForm; filled: Partial<DoctorProfile> }
  >({
    source: this.stored,
    computation: (filled, before) =>
      before?.value.form.dirty ? before.value : { form: profileForm(filled), filled },
  });
  protected readonly doctorProfileForm = computed(() => this.edit().form);

  protected readonly updateDoctorProfile = userAction(async () => {
    await this.save();
    return () => this.endEdit();
  }, 'Profilul nu a putut fi salvat.');

  /** From the dialog: the preview is there at once, and shows the changes when they are stored. */
  protected readonly saveDoctorProfile = userAction(async () => {
    const form = this.doctorProfileForm();
    this.turnToPreview();
    try {
      await this.save();
    } catch (error) {
      form.markAsDirty();
      throw error;
    }
  }, 'Profilul nu a putut fi salvat.');

  constructor() {
    // The platform may check the doctor while the form is being filled in.
    effect(() => {
      const profile = this.profile();
      if (profile?.verified) lockChecked(this.doctorProfileForm(), profile);
    });
  }

  canDeactivate(): boolean {
    return !this.doctorProfileForm().dirty;
  }

  /**
   * Turns to the form or to the preview. On the way to the preview, changes that could be saved are asked about. Others
   * hold the doctor back until they are mended or given up, which has to be said.
   */
  switchState(toEdit: boolean): false {
    const form = this.doctorProfileForm();
    const hasChanges = !toEdit && form.dirty;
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

  protected dontSaveDoctorProfile(): void {
    this.fields()?.discardDraft();
    this.turnToPreview();
  }

  /** The changes stay in the form, but hold nobody back. */
  private turnToPreview(): void {
    this.editProfileState.set(false);
    this.saveDoctorProfileModal().hide();
    this.doctorProfileForm().markAsPristine();
  }

  protected endEdit(): Promise<boolean> {
    this.doctorProfileForm().markAsPristine();
    return this.router.navigateByUrl('/profile/overview');
  }

  protected askBeforeUnload(event: Event): void {
    if (!this.canDeactivate()) event.preventDefault();
  }

  private async save(): Promise<void> {
    const { form, filled } = this.edit();
    await this.connection.callFromRecords('updateDoctorProfile', (own) => [
      profileIn(form, filled, this.profile()!, own),
    ]);
    this.drafts.remove(ABOUT_DRAFT);
  }
}
