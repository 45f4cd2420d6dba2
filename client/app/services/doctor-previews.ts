import { Injectable, Signal } from '@angular/core';
import { answersOf } from '@app/data/answer-of';
import type { UserPreview } from '@model/contract/conversations';

/** Names and pictures of doctors by their id, each asked for once, however many cards show it. */
@Injectable({ providedIn: 'root' })
export class DoctorPreviews {
  private readonly previews = answersOf('getDoctorUserPreview');

  /** Undefined until the platform has told of the doctor. */
  of(doctorId: string): Signal<UserPreview | undefined> {
    return this.previews(doctorId).value;
  }
}
