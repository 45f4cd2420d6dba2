/*
 * Runs the two router services against one small route tree, with a redirect and with a query
 * parameter named like a route parameter.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { RouterExtService } from './router-ext.service';
import { RouterParamSeervice } from './router-param.service';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Screen {}

it('the router services return the previous URL and all current parameters', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'dr/:username', component: Screen, children: [{ path: ':tab', component: Screen }] },
        { path: 'old', redirectTo: 'dr/pop/about' },
      ]),
    ],
  });
  // Both services listen to router events from their constructors, so they must exist before the
  // first navigation.
  const addresses = TestBed.inject(RouterExtService);
  const { params } = TestBed.inject(RouterParamSeervice);
  const router = TestBed.inject(Router);
  expect([addresses.getPreviousUrl(), params()]).toEqual([undefined, {}]);

  await router.navigateByUrl('/old');
  expect([addresses.getPreviousUrl(), params()]).toEqual(['/', { username: 'pop', tab: 'about' }]);

  await router.navigateByUrl('/dr/pop/prices?free=1&tab=other');
  // The previous URL is '/old', the address asked for, not its redirect target. `tab` is 'other',
  // not 'prices', because the root route's query parameters win.
  expect([addresses.getPreviousUrl(), params()]).toEqual([
    '/old',
    { username: 'pop', tab: 'other', free: '1' },
  ]);
});
