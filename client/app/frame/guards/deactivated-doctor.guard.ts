import { inject } from '@angular/core';
import { CanActivateFn, Router } from '@angular/router';
import { PlatformConnection } from '@app/data/platform-connection';

/** Values of the route parameter `doctorId` that aren't ids of doctors. */
const alwaysOpen = ['overview', 'auto', 'interpret-medical-test', 'dynamic'];

/** Opens the doctor's page at once, and redirects if the server then reports that the doctor is deactivated. */
export const deactivatedDoctorGuard: CanActivateFn = ({ params }) => {
  const router = inject(Router);
  const { doctorId } = params;
  if (alwaysOpen.includes(doctorId)) return true;
  inject(PlatformConnection)
    .call('checkIfDoctorIsDeactivated', doctorId)
    .then((isDeactivated) => {
      const underWay = router.currentNavigation();
      const address = String(underWay?.extractedUrl ?? router.url);
      if (!isDeactivated || !address.startsWith(`/doctors/${doctorId}`)) return;
      void router.navigateByUrl('/not-found', { replaceUrl: !underWay });
    })
    .catch(() => undefined);
  return true;
};
