/*
 * Checks the URL that results from clicking the ask button on each pseudo-doctor page while the
 * user's data is still loading. The accounts and the connection are stubs made of signals, so the
 * helper decides when the record and the role arrive. The real router runs with two small routes,
 * which makes `router.url` the only thing to compare.
 */
import { ChangeDetectionStrategy, Component, signal, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { DynamicDoctorService } from '@app/services/dynamic-doctor.service';
import type { UserRole } from '@model/records/user';
import { DoctorAutoComponent } from './doctor-auto';
import { DynamicDoctorComponent } from './dynamic-doctor';
import { InterpretMedicalTestComponent } from './interpret-medical-test';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Screen {}

/**
 * Resolves to the final URL. The record must come after the click, because the wait inside the
 * click handler is part of what is tested.
 */
async function addressAfterAsking(pane: Type<unknown>, address: string, asker: UserRole) {
  const user = signal<object | undefined>(undefined);
  const role = signal<UserRole | undefined>(undefined);
  const subscription = { ready: signal(false), isRefused: signal(false), stop: () => {} };
  const [session, status] = [signal('first'), signal('connected')];
  const connection = { subscribe: () => subscription, callUnlessImpersonating: () => {}, session, status };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'doctors/:doctorId', component: Screen },
        { path: ':state', outlet: 'modal', component: Screen },
      ]),
      { provide: Accounts, useValue: { user, userId: signal('me'), role } },
      { provide: PlatformConnection, useValue: connection },
    ],
  });
  const router = TestBed.inject(Router);
  await router.navigateByUrl(address);
  // Without a specialty, `DynamicDoctorComponent` would redirect to the overview before the click.
  TestBed.inject(DynamicDoctorService).setSpecialty('Urologie');
  const fixture = TestBed.createComponent(pane);
  await fixture.whenStable();
  fixture.nativeElement.querySelector('#askQuestionButton').click();
  await fixture.whenStable();
  // The user's record arrives only after the click on the button, in two parts.
  user.set({ _id: 'me' });
  // The role is still undefined here, so the click has to keep waiting. Code that looked for
  // `patientProfile` now would find none and drop the click.
  await fixture.whenStable();
  // For "patient" the key becomes `patientProfile`, the one that the pane looks for.
  user.set({ _id: 'me', [`${asker}Profile`]: {} });
  role.set(asker);
  await fixture.whenStable();
  return router.url;
}

it.each([
  ['/doctors/auto', DoctorAutoComponent, '?free=true&search=x', ''],
  ['/doctors/interpret-medical-test', InterpretMedicalTestComponent, '?free=true&search=x', ''],
  [
    '/doctors/dynamic',
    DynamicDoctorComponent,
    '?free=true&myDoctor=d&specialty=Urologie',
    '?specialty=Urologie',
  ],
])(
  'when the question form opens on %s, all query parameters except the specialty are removed from the URL',
  async (page, pane, query, kept) => {
    expect(await addressAfterAsking(pane, page + query, 'patient')).toBe(`${page}(modal:open-modal)${kept}`);
  },
);

it.each([
  ['an administrator', 'admin'],
  ['a doctor', 'doctor'],
] as const)("%s can't open the form in which patients ask questions", async (_who, role) => {
  // The unchanged URL shows that no modal outlet was opened.
  expect(await addressAfterAsking(DoctorAutoComponent, '/doctors/auto', role)).toBe('/doctors/auto');
});
