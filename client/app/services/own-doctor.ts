import { computed, inject, Signal } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { MethodResource, methodResource } from '@app/data/method-resource';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { navigateWhen } from './navigate-when';

/** The signed-in doctor's profile, live, for a screen that only doctors have: others are led away from it. */
export function ownDoctorProfile(): Signal<DoctorProfile | undefined> {
  const { user } = inject(Accounts);
  const router = inject(Router);
  navigateWhen(
    () => !!user() && !user()!.doctorProfile,
    () => router.navigate(['/doctors/overview']),
  );
  return computed(() => user()?.doctorProfile);
}

/** What the platform owes the signed-in doctor, in whole lei: what is begun of the next one doesn't count. */
export function ownFees(): MethodResource<number> {
  const answer = methodResource('getDoctorNotTransferredFees', () => [], { anewWith: inject(Accounts).user });
  const value = computed(() => answer.value() && Math.floor(answer.value()!));
  return { ...answer, value };
}
