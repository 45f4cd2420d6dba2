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
  [413, ['isMobile', 'isDailyCoMobile', 'isDailyCoBetweenMobileAndTablet']],
  [460, ['isMobile', 'isDailyCoBetweenMobileAndTablet']],
  [461, ['isMobile', 'isDailyCoTablet']],
  [767, ['isMobile', 'isDailyCoTablet']],
  [768, ['isTablet', 'isDailyCoTablet']],
  [991, ['isTablet', 'isDailyCoTablet']],
  [992, ['isComputer', 'isDailyCoTablet']],
])('at a window width of %i pixels, the true breakpoints are %j', (width, expected) => {
  const breakpoints = TestBed.inject(BreakpointService);
  vi.stubGlobal('innerWidth', width);
  dispatchEvent(new Event('resize'));
  expect(bands.filter((band) => breakpoints[band]())).toEqual(expected);
  vi.unstubAllGlobals();
});
