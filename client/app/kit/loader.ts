import { ChangeDetectionStrategy, Component, DestroyRef, inject, signal } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/** Shorter waits, in milliseconds, are over before screen readers have said so. */
const LONG_WAIT = 700;

/** The kit's loader ("ui active loader") also tells those who don't see it that they have to wait. */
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
    const timer = setTimeout(() => this.isLong.set(true), LONG_WAIT);
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  }
}
