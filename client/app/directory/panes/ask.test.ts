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
  "the button for asking a question on %s removes everything but the specialty from the URL's query",
  async (page, pane, query, kept) => {
    expect(await addressAfterAsking(pane, page + query, { patientProfile: {} })).toBe(
      `${page}(modal:open-modal)${kept}`,
    );
  },
);

it.each([{ adminProfile: {} }, { doctorProfile: {} }])(
  "doctors and administrators can't open the form for asking a question: %o",
  async (profile) => {
    expect(await addressAfterAsking(DoctorAutoComponent, '/doctors/auto', profile)).toBe('/doctors/auto');
  },
);
