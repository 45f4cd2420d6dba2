/*
 * Checks which bands hold at the edges of each range of window widths. Each case stubs the global
 * innerWidth and fires a resize event, and the names of the bands that are true must equal the
 * expected list, in the order of the bands array.
 */
import { TestBed } from '@angular/core/testing';
import { BreakpointService } from './breakpoint.service';

const bands = [
  'isMobile',
  'isTablet',
  'isComputer',
  'isDailyCoMobile',
  'isDailyCoBetweenMobileAndTablet',
  'isDailyCoTablet',
] as const;

it.each([
  [413, 'small phone', ['isMobile', 'isDailyCoMobile', 'isDailyCoBetweenMobileAndTablet']],
  [460, 'medium phone', ['isMobile', 'isDailyCoBetweenMobileAndTablet']],
  [461, 'large phone', ['isMobile', 'isDailyCoTablet']],
  [767, 'large phone', ['isMobile', 'isDailyCoTablet']],
  [768, 'tablet', ['isTablet', 'isDailyCoTablet']],
  [991, 'tablet', ['isTablet', 'isDailyCoTablet']],
  [992, 'desktop', ['isComputer', 'isDailyCoTablet']],
])('a window that is %i pixels wide counts as a %s', (width, _device, expected) => {
  const breakpoints = TestBed.inject(BreakpointService);
  // Must come before the event, because the service reads innerWidth while it handles resize.
  vi.stubGlobal('innerWidth', width);
  dispatchEvent(new Event('resize'));
  expect(bands.filter((band) => breakpoints[band]())).toEqual(expected);
  vi.unstubAllGlobals();
});
