/*
 * Keeps the window width in one signal and derives from it which layout bands apply. The width is
 * read at creation and again on each resize, so whatever reads a band updates by itself. The first
 * three bands exclude each other, while the isDailyCo ones divide the same width separately.
 */
import { computed, Injectable, signal } from '@angular/core';

/** The largest width of phones and the smallest width of desktops, in CSS pixels. */
export const MOBILE = 767;
export const COMPUTER = 992;
export const DAILY_CO_MOBILE = 413;
export const DAILY_CO_BETWEEN_MOBILE_TABLET = 460;

@Injectable({ providedIn: 'root' })
export class BreakpointService {
  private readonly width = signal(innerWidth);

  readonly isMobile = computed(() => this.width() <= MOBILE);
  readonly isTablet = computed(() => this.width() > MOBILE && this.width() < COMPUTER);
  readonly isComputer = computed(() => this.width() >= COMPUTER);
  /**
   * Tests the narrower bands first: 800 gives 'tablet', and 992 falls through to 'computer'.
   */
  readonly screen = computed(() => {
    if (this.isMobile()) return 'mobile';
    return this.isTablet() ? 'tablet' : 'computer';
  });

  readonly isDailyCoMobile = computed(() => this.width() <= DAILY_CO_MOBILE);
  readonly isDailyCoTablet = computed(() => this.width() > DAILY_CO_BETWEEN_MOBILE_TABLET);
  readonly isDailyCoBetweenMobileAndTablet = computed(
    () => this.width() >= DAILY_CO_MOBILE && this.width() <= DAILY_CO_BETWEEN_MOBILE_TABLET,
  );

  constructor() {
    addEventListener('resize', () => this.width.set(innerWidth));
  }
}
