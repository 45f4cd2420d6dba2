import { computed, Directive, inject, input } from '@angular/core';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { User } from '@model/records/user';
import { fullName } from '@model/rules/full-name';

/** What the parts of a doctor's settings share: the record as it is stored, and the way to change it. */
@Directive()
export abstract class DoctorPart {
  protected readonly connection = inject(PlatformConnection);
  protected readonly toasts = inject(Toasts);

  readonly doctor = input.required<User>();
  protected readonly profile = computed(() => this.doctor().doctorProfile!);

  /** As it is by now, also while the screen still shows what was. */
  protected latestProfile(): DoctorProfile {
    return Users.get(this.doctor()._id)?.doctorProfile ?? this.profile();
  }

  /** A message that ends with the doctor's name. */
  protected withName(text: string): string {
    return `${text} Dr. ${fullName(this.doctor())}`;
  }
}
