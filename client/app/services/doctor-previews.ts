/*
 * Gives a signal with a doctor's preview for an id. The whole app shares one `methodResources`
 * lookup, created with the service.
 */
import { Injectable, Signal } from '@angular/core';
import { methodResources } from '@app/data/method-resource';
import type { UserPreview } from '@model/contract/conversations';

@Injectable({ providedIn: 'root' })
export class DoctorPreviews {
  private readonly previews = methodResources('getDoctorUserPreview');

  of(doctorId: string): Signal<UserPreview | undefined> {
    return this.previews(doctorId).value;
  }
}
