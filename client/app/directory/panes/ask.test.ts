import { ChangeDetectionStrategy, Component, signal, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { DynamicDoctorService } from '@app/services/dynamic-doctor.service';
import { DoctorAutoComponent } from './doctor-auto';
import { DynamicDoctorComponent } from './dynamic-doctor';
import { InterpretMedicalTestComponent } from './interpret-medical-test';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class Screen {}

async function addressAfterAsking(pane: Type<unknown>, address: string, profile: object) {
  const user = signal<object | undefined>(undefined);
  const subscription = { ready: signal(false), isRefused: signal(false), stop: () => {} };
  const [session, status] = [signal('first'), signal('connected')];
  const connection = { subscribe: () => subscription, callUnlessImpersonating: () => {}, session, status };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'doctors/:doctorId', component: Screen },
        { path: ':state', outlet: 'modal', component: Screen },
      ]),
      { provide: Accounts, useValue: { user, userId: signal('me'), role: signal(undefined) } },
      { provide: PlatformConnection, useValue: connection },
    ],
  });
  const router = TestBed.inject(Router);
  await router.navigateByUrl(address);
  TestBed.inject(DynamicDoctorService).setSpecialty('Urologie');
  const fixture = TestBed.createComponent(pane);
  await fixture.whenStable();
  fixture.nativeElement.querySelector('#askQuestionButton').click();
  await fixture.whenStable();
  // The user's record arrives only after the click on the button.
  user.set({ _id: 'me', ...profile });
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
    expect(await addressAfterAsking(pane, page + query, { patientProfile: {} })).toBe(
      `${page}(modal:open-modal)${kept}`,
    );
  },
);

it.each([
  ['an administrator', { adminProfile: {} }],
  ['a doctor', { doctorProfile: {} }],
])("%s can't open the form in which patients ask questions", async (_who, profile) => {
  expect(await addressAfterAsking(DoctorAutoComponent, '/doctors/auto', profile)).toBe('/doctors/auto');
});
