import { computed, inject, Signal } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { MethodResource, methodResource } from '@app/data/method-resource';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { navigateWhen } from './navigate-when';

/** Creates a signal with the signed-in doctor's profile. Users who aren't doctors are redirected. */
export function ownDoctorProfile(): Signal<DoctorProfile | undefined> {
  const { loadedUser, user } = inject(Accounts);
  const router = inject(Router);
  navigateWhen(
    () => !!loadedUser() && !loadedUser()!.doctorProfile,
    () => router.navigate(['/doctors/overview']),
  );
  return computed(() => user()?.doctorProfile);
}

/** Loads the fees that the platform owes the signed-in doctor, rounded down to whole lei. */
export function ownFees(): MethodResource<number> {
  const answer = methodResource('getDoctorNotTransferredFees', () => [], { reloadOn: inject(Accounts).user });
  const value = computed(() => answer.value() && Math.floor(answer.value()!));
  return { ...answer, value };
}
