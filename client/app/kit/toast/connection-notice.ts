import { computed, effect, inject, Injectable, signal } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';

const NOTICE_DELAY_MS = 4000;

@Injectable({ providedIn: 'root' })
export class ConnectionNotice {
  private readonly status = inject(PlatformConnection).status;
  private readonly isConnected = computed(() => this.status() === 'connected');
  readonly isNeeded = signal(false);

  constructor() {
    effect((onCleanup) => {
      if (this.isConnected()) return this.isNeeded.set(false);
      const timer = setTimeout(() => this.isNeeded.set(true), NOTICE_DELAY_MS);
      onCleanup(() => clearTimeout(timer));
    });
  }
}
