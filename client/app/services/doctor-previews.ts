import { Injectable, Signal } from '@angular/core';
import { methodResources } from '@app/data/method-resource';
import type { UserPreview } from '@model/contract/conversations';

/** Names and pictures of doctors by their id, each asked for once, however many cards show it. */
@Injectable({ providedIn: 'root' })
export class DoctorPreviews {
  private readonly previews = methodResources('getDoctorUserPreview');

  /** Undefined until the platform has told of the doctor. */
  of(doctorId: string): Signal<UserPreview | undefined> {
    return this.previews(doctorId).value;
  }
}
