/*
 * Renders the conversation header once per case and checks the text and link targets a user would
 * see. The cases share `open`, which replaces `Accounts` with fixed signals, so the role and the
 * patient details decide what the template draws.
 */
import { inputBinding, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import type { PatientDetails } from '@model/records/question';
import type { UserRole } from '@model/records/user';
import { ConversationHeaderComponent } from './conversation-header';

/**
 * Without `provideRouter`, `RouterLink` could not be created or compute an `href`. Leaving out
 * `patientDetails` gives an anonymous patient.
 */
async function open(role: UserRole, patientDetails?: PatientDetails) {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      { provide: Accounts, useValue: { role: signal(role), userId: signal('u1') } },
    ],
  });
  const question = signal({ _id: 'Q1', owner: 'abcdef', preference: 'Cardiologie', patientDetails });
  const doctorPreview = signal({
    _id: 'D1',
    doctorProfile: { prefix: 'Dr.', firstName: 'Ana', lastName: 'Pop', category: 'Cardiologie' },
  });
  // Both inputs are required, so they are bound at creation, before the first change detection
  // reads them.
  const fixture = TestBed.createComponent(ConversationHeaderComponent, {
    bindings: [inputBinding('question', question), inputBinding('doctorPreview', doctorPreview)],
  });
  await fixture.whenStable();
  const element = fixture.nativeElement as HTMLElement;
  // The line breaks and indentation of the template end up in `textContent`, so runs of whitespace
  // are collapsed before comparing.
  return {
    text: element.textContent.replace(/\s+/g, ' ').trim(),
    links: [...element.querySelectorAll('a')].map((link) => link.getAttribute('href')),
  };
}

it("patients can open the doctor's page from the header of a conversation", async () => {
  const { text, links } = await open('patient');
  expect(text).toBe('Dr. Ana Pop Cardiologie');
  // The back link has no query string, because the router drops parameters that are null.
  expect(links).toEqual(['/conversations', '/doctors/D1?specialty=Cardiologie']);
});

it.each<[string, string, PatientDetails | undefined]>([
  ['a code instead of a name if the patient is anonymous', 'Anonim ABCD', undefined],
  ["the patient's mood", 'Anonim ABCD🙂 Bine dispus', { emotionalState: 0 }],
  [
    "the patient's nickname, gender, age and city",
    'Mara Femeie 36 ani Ploiești',
    { nickname: 'Mara', gender: 'female', age: 36, city: 'Ploiești' },
  ],
  ['the gender and age of a baby', 'Mara Femeie 0 ani', { nickname: 'Mara', gender: 'female', age: 0 }],
  [
    'the species and weight of an animal',
    'Maia Femelă 5 ani Câine 8.5 kg',
    {
      nickname: 'Maia',
      gender: 'femela',
      age: 5,
      veterinary: { animalType: 'Câine', breed: 'Bichon', weight: 8.5, sterilised: 'yes' },
    },
  ],
  ['no mood if the stored mood is unknown', 'Anonim ABCD 7 ani', { age: 7, emotionalState: 99 }],
  ['the age of a baby whose gender is unknown', 'Anonim ABCD 0 ani', { age: 0 }],
])('in the header of a conversation, doctors see %s', async (_what, expected, details) => {
  const { text, links } = await open('doctor', details);
  // An age of 0 must still appear, as "0 ani". The breed and the sterilisation are passed in but
  // are not expected in the header.
  expect(text).toBe(expected);
  expect(links).toEqual(['/conversations']);
});

it('the header of a conversation does not show names to administrators', async () => {
  expect(await open('admin')).toEqual({ text: '', links: ['/conversations'] });
});
