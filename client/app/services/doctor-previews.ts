import { effect, inject, Injectable, Signal, signal, untracked } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';
import type { UserPreview } from '@model/contract/conversations';

/** Names and pictures of doctors by their id, each asked for once, however many cards show it. */
@Injectable({ providedIn: 'root' })
export class DoctorPreviews {
  private readonly connection = inject(PlatformConnection);
  private readonly previews = new Map<string, Signal<UserPreview | undefined>>();
  private readonly failed = new Set<() => void>();

  constructor() {
    // Each new connection asks for what the last one could not tell.
    effect(() => {
      if (!this.connection.session()) return;
      const retries = [...this.failed];
      this.failed.clear();
      untracked(() => retries.forEach((retry) => retry()));
    });
  }

  /** Undefined until the platform has told of the doctor. */
  of(doctorId: string): Signal<UserPreview | undefined> {
    const known = this.previews.get(doctorId);
    if (known) return known;
    const preview = signal<UserPreview | undefined>(undefined);
    const ask = () =>
      void this.connection.call('getDoctorUserPreview', doctorId).then(
        (answer) => preview.set(answer),
        () => this.failed.add(ask),
      );
    this.previews.set(doctorId, preview);
    untracked(ask);
    return preview;
  }
}
