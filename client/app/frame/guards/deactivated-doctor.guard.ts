import { inject, untracked } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { PlatformConnection } from '@app/data/platform-connection';

/** The doctors page without a doctor, and the pseudo-doctors. */
const alwaysOpen = ['overview', 'auto', 'interpret-medical-test', 'dynamic'];

/** The page opens at once; that of a deactivated doctor goes away when the server says so. */
export const deactivatedDoctorGuard: CanActivateFn = ({ params }) => {
  const router = inject(Router);
  const { doctorId } = params;
  if (alwaysOpen.includes(doctorId)) return true;
  inject(PlatformConnection)
    .call('checkIfDoctorIsDeactivated', doctorId)
    .then((isDeactivated) => {
      const underWay = untracked(router.currentNavigation);
      const address = String(underWay?.extractedUrl ?? router.url);
      // The user may have gone on to another page by now.
      if (!isDeactivated || !address.startsWith(`/doctors/${doctorId}`)) return;
      void router.navigateByUrl('/not-found', { replaceUrl: !underWay });
    })
    .catch(() => undefined);
  return true;
};
