/*
 * Base for the parts of the doctor settings: it supplies the server connection, the toasts and the
 * doctor's profile. Templates can follow profile(), while code that runs after a server call reads
 * latestProfile().
 */
import { computed, Directive, inject, input } from '@angular/core';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { User } from '@model/records/user';
import { fullName } from '@model/rules/full-name';

@Directive()
export abstract class DoctorPart {
  protected readonly connection = inject(PlatformConnection);
  protected readonly toasts = inject(Toasts);

  readonly doctor = input.required<User>();
  /**
   * The `!` requires a doctor with a profile. DoctorSettingsComponent renders its tabs only for
   * such users.
   */
  protected readonly profile = computed(() => this.doctor().doctorProfile!);

  /** The `doctor` input can be outdated until the next change detection. */
  protected latestProfile(): DoctorProfile {
    return Users.get(this.doctor()._id)?.doctorProfile ?? this.profile();
  }

  protected withName(text: string): string {
    return `${text} Dr. ${fullName(this.doctor())}`;
  }
}
