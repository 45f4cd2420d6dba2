import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { RouterExtService } from '@app/services/router-ext.service';
import { ReturnUrl } from './return-url';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Screen {}

it.each([
  [['/login'], '/', '/?successfulSignup=true'],
  [['/doctors/D1?search=a', '/login'], '/doctors/D1?search=a', '/doctors/D1?search=a&successfulSignup=true'],
  [['/help', '/login', '/signup/auto', '/login?nameError=true'], '/help', '/help?successfulSignup=true'],
  [['/doctors/D1/ana.pop', '/login/D1'], '/dr/ana.pop', '/doctors/D1/ana.pop?successfulSignup=true'],
  [
    ['/doctors/D1/ana.pop?specialty=Urologie', '/signup/D1'],
    '/dr/ana.pop?specialty=Urologie',
    '/dr/ana.pop?specialty=Urologie&successfulSignup=true',
  ],
  [
    ['/doctors/D1/dr-ana-pop', '/signup'],
    '/doctors/D1/dr-ana-pop',
    '/doctors/D1/dr-ana-pop?successfulSignup=true',
  ],
  [['/reset-password/token', '/login'], '/', '/?successfulSignup=true'],
  [['/verify-mail/token', '/login'], '/', '/?successfulSignup=true'],
  [['/help', '/login?redirect=conversations/Q1?a=1'], '/conversations/Q1', '/help?successfulSignup=true'],
])(
  'after a visit to the URLs %j, a login opens %s, and a sign-up opens %s',
  async (visited, afterLogin, afterSignUp) => {
    TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', component: Screen }])] });
    TestBed.inject(RouterExtService);
    const router = TestBed.inject(Router);
    const wayBack = TestBed.inject(ReturnUrl);
    for (const address of visited) await router.navigateByUrl(address);

    expect(wayBack.afterLogin()).toBe(afterLogin);
    await wayBack.afterSignUp();
    expect(router.url).toBe(afterSignUp);
  },
);
