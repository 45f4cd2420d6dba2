/*
 * Checks which page `ReturnUrl` opens after a login and after a sign-up. Each row lists the
 * addresses visited in order, the expected result of `urlAfterLogin`, and the router's URL once
 * `openPageAfterSignUp` has finished. A single wildcard route accepts every address, so no real
 * page is needed.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { RouterExtService } from '@app/services/router-ext.service';
import { ReturnUrl } from './return-url';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Screen {}

// In the rows with `redirect` the two results differ: a login opens the requested page, while a
// sign-up goes back to `/help`. In the payment row, `%26` is decoded to `&`, where the pattern for
// the order id stops, so `token=T` is dropped.
it.each([
  ['a login opens the home page if no page was open before', ['/login'], '/', '/?successfulSignup=true'],
  [
    'a login or sign-up returns to the page that was open before',
    ['/doctors/D1?search=a', '/login'],
    '/doctors/D1?search=a',
    '/doctors/D1?search=a&successfulSignup=true',
  ],
  [
    'switching between login and sign-up does not change the page that opens afterwards',
    ['/help', '/login', '/signup/auto', '/login?nameError=true'],
    '/help',
    '/help?successfulSignup=true',
  ],
  [
    "a user who logs in from /doctors/<id>/<practice> is redirected to the doctor's practice page, /dr/<practice>",
    ['/doctors/D1/ana.pop', '/login/D1'],
    '/dr/ana.pop',
    '/doctors/D1/ana.pop?successfulSignup=true',
  ],
  [
    "a user who signs up from /doctors/<id>/<practice> is redirected to the doctor's practice page, /dr/<practice>",
    ['/doctors/D1/ana.pop?specialty=Urologie', '/signup/D1'],
    '/dr/ana.pop?specialty=Urologie',
    '/dr/ana.pop?specialty=Urologie&successfulSignup=true',
  ],
  [
    "a user who logs in or signs up from /doctors/<id>/<doctor-name> returns to the doctor's page",
    ['/doctors/D1/dr-ana-pop', '/signup'],
    '/doctors/D1/dr-ana-pop',
    '/doctors/D1/dr-ana-pop?successfulSignup=true',
  ],
  [
    'a login after a password reset opens the home page',
    ['/reset-password/token', '/login'],
    '/',
    '/?successfulSignup=true',
  ],
  [
    'a login after an e-mail verification opens the home page',
    ['/verify-mail/token', '/login'],
    '/',
    '/?successfulSignup=true',
  ],
  [
    'a visitor who opens a page that requires a login sees that page after logging in',
    ['/help', '/login?redirect=conversations/Q1?a=1'],
    '/conversations/Q1',
    '/help?successfulSignup=true',
  ],
  [
    'a login after a card payment returns to the conversation with only the order id in the URL',
    ['/help', '/login?redirect=conversations/Q1?orderId=O1%26token=T'],
    '/conversations/Q1?orderId=O1',
    '/help?successfulSignup=true',
  ],
])('%s', async (_title, visited, afterLogin, afterSignUp) => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', component: Screen }])] });
  // `ReturnUrl` asks this service for the previous URL, so it is created before the navigations
  // start.
  TestBed.inject(RouterExtService);
  const router = TestBed.inject(Router);
  const returnUrl = TestBed.inject(ReturnUrl);
  // Each navigation is awaited, because starting the next one too early would cancel it.
  for (const address of visited) await router.navigateByUrl(address);

  // Checked before the sign-up, which leaves the login page and so changes the URL that this
  // result depends on.
  expect(returnUrl.urlAfterLogin()).toBe(afterLogin);
  await returnUrl.openPageAfterSignUp();
  expect(router.url).toBe(afterSignUp);
});
