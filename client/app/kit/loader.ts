/*
 * Renders a status element that stays empty at first and gets its hidden text only after 700 ms,
 * so a load that ends sooner isn't announced.
 */
import { ChangeDetectionStrategy, Component, DestroyRef, inject, signal } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

const ANNOUNCEMENT_DELAY_MS = 700;

/** Announces the loader ("ui active loader") to screen readers. */
@Component({
  selector: '.ui.loader',
  template: `
    @if (isLong()) {
      <span class="visually-hidden">{{ 'Se încarcă ...' | i18n }}</span>
    }
  `,
  host: { role: 'status' },
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Loader {
  protected readonly isLong = signal(false);

  constructor() {
    const timer = setTimeout(() => this.isLong.set(true), ANNOUNCEMENT_DELAY_MS);
    // Otherwise the timer would still fire after the loader is gone.
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  }
}
