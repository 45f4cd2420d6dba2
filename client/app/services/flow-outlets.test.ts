/*
 * Runs `FlowOutlets` against a real router and requests flows while a page navigation is still
 * under way. The final URL tells whether both the page and the flow got what they asked for. One
 * empty component serves as every page and flow, because only the URL is compared.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { FlowOutlets } from './flow-outlets';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Screen {}

it('the login dialog can be closed and reopened while another page is loading', async () => {
  // The 5 ms keep the navigation to a page running while the flow calls are made.
  const loadComponent = () => new Promise<typeof Screen>((resolve) => setTimeout(() => resolve(Screen), 5));
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: ':state', outlet: 'needToLogin', component: Screen },
        { path: 'doctors', component: Screen },
        { path: 'profile', loadComponent },
        { path: 'help', loadComponent },
      ]),
    ],
  });
  const [flows, router] = [TestBed.inject(FlowOutlets), TestBed.inject(Router)];
  await router.navigateByUrl('/doctors');
  await flows.open('needToLogin', 'entry');
  expect(router.url).toBe('/doctors(needToLogin:entry)');

  // Not awaited, so that the navigation to the profile starts before the closing is done.
  const closed = flows.close('needToLogin');
  await Promise.all([router.navigate(['/profile']), closed]);
  expect(router.url).toBe('/profile');

  await flows.open('needToLogin', 'entry');
  const opened = router.navigate(['/help']);
  await Promise.all([opened, flows.close('needToLogin'), flows.open('needToLogin', 'entry')]);
  expect(router.url).toBe('/help(needToLogin:entry)');
});

it.each([
  ['doesn’t open for another doctor', 'open-modal', {}, '/doctors/second'],
  [
    'opens for its own doctor',
    'open-modal',
    { myDoctor: 'first' },
    '/doctors/second(modal:open-modal)?myDoctor=first',
  ],
  ['opens at its next step', 'confirm-payment', {}, '/doctors/second(modal:confirm-payment)'],
])('a form that is requested while another page loads %s', async (_rule, state, query, url) => {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: ':state', outlet: 'modal', component: Screen },
        { path: 'doctors/:doctorId', component: Screen },
      ]),
    ],
  });
  const [flows, router] = [TestBed.inject(FlowOutlets), TestBed.inject(Router)];
  await router.navigateByUrl('/doctors/first');
  // The page navigation starts first, so `open` notes the first doctor as its target and then
  // waits. By then the second doctor is shown, which stops a new form unless `myDoctor` still
  // names the first.
  await Promise.all([router.navigateByUrl('/doctors/second'), flows.open('modal', state, query)]);
  expect(router.url).toBe(url);
});
