import { computed, effect, inject, Injectable, signal } from '@angular/core';
import { PlatformConnection } from '@app/data/platform-connection';

/** Each notice appears after this many milliseconds without a connection. Some networks block WebSockets. */
const notices = [
  [4000, 'Se restabilește conexiunea ...'],
  [20_000, 'Fără conexiune. Încearcă altă rețea.'],
] as const;

@Injectable({ providedIn: 'root' })
export class ConnectionNotice {
  private readonly status = inject(PlatformConnection).status;
  private readonly isConnected = computed(() => this.status() === 'connected');
  /** Empty while connected. */
  readonly text = signal('');

  constructor() {
    effect((onCleanup) => {
      if (this.isConnected()) return this.text.set('');
      const timers = notices.map(([delay, text]) => setTimeout(() => this.text.set(text), delay));
      onCleanup(() => timers.forEach(clearTimeout));
    });
  }
}
