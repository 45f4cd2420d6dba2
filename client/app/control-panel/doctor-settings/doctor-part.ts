import { computed, Directive, inject, input } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import { Toasts } from '@app/kit/toast/toasts';
import type { User } from '@model/records/user';

/** What the parts of a doctor's settings share: the record as it is stored, and the way to change it. */
@Directive()
export abstract class DoctorPart {
  protected readonly connection = inject(PlatformConnection);
  protected readonly toasts = inject(Toasts);

  readonly doctor = input.required<User>();
  protected readonly profile = computed(() => this.doctor().doctorProfile!);

  /** A message that ends with the doctor's name. */
  protected withName(text: string): string {
    const { firstName, lastName } = this.profile();
    return `${text} Dr. ${firstName} ${lastName}`;
  }
}
