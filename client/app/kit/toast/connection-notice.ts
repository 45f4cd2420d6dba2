import { computed, effect, inject, Injectable, signal } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';

/** Most gaps are closed before anybody notices them. */
const QUIET_TIME = 4000;

/** Whether people should know that there is no connection at the moment. */
@Injectable({ providedIn: 'root' })
export class ConnectionNotice {
  private readonly status = inject(PlatformConnection).status;
  private readonly isConnected = computed(() => this.status() === 'connected');
  readonly isNeeded = signal(false);

  constructor() {
    effect((onCleanup) => {
      if (this.isConnected()) return this.isNeeded.set(false);
      const timer = setTimeout(() => this.isNeeded.set(true), QUIET_TIME);
      onCleanup(() => clearTimeout(timer));
    });
  }
}
