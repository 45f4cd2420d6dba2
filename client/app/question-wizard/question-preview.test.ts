/*
 * Renders the component with two answers by one doctor, opens and closes the first answer, and
 * compares the preview texts and the emitted booleans after each click. The doctor's record goes
 * through the shared Users collection, so it is written before the component is created and
 * cleared after the test.
 */
import { inputBinding, outputBinding, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { Users } from '@app/data/collections';
import type { Question } from '@model/records/question';
import { QuestionPreviewComponent } from './question-preview';

afterEach(() => Users.write('D1', undefined));

it('while one answer to a question is expanded, the collapsed answers show no preview of their text', async () => {
  Users.write('D1', {
    _id: 'D1',
    doctorProfile: {
      prefix: 'Dr.',
      firstName: 'Ana',
      lastName: 'Pop',
      category: 'Cardiologie',
      titleCategory: 'Altă titulatură',
    },
  });
  const question = signal<Question>({
    _id: 'Q1',
    acceptedBy: 'D1',
    answers: ['Unu', 'Doi'].map((answer) => ({ doctorId: 'D1', answer })),
  });
  const changes: boolean[] = [];
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  const fixture = TestBed.createComponent(QuestionPreviewComponent, {
    bindings: [
      inputBinding('question', question),
      outputBinding<boolean>('accordionChangingEvent', (preview) => changes.push(preview)),
    ],
  });
  await fixture.whenStable();
  const element = fixture.nativeElement as HTMLElement;
  const items = element.querySelectorAll('details');
  const previews = () => [...element.querySelectorAll('.preview')].map(({ textContent }) => textContent);
  expect(previews()).toEqual(['Unu', 'Doi']);
  // Runs of whitespace are collapsed because the template spreads the name over several lines. The
  // category is expected here, but titleCategory isn't.
  expect(element.querySelector('.doctor')!.textContent.replace(/\s+/g, ' ').trim()).toBe(
    'Dr. Ana Pop Cardiologie',
  );

  // Waits until exactly the expected events have arrived, then empties the list, so that the next
  // press is compared only with its own events.
  const press = async (item: number, expected: boolean[]) => {
    items[item]!.querySelector('summary')!.click();
    await vi.waitFor(() => expect(changes).toEqual(expected));
    changes.length = 0;
    await fixture.whenStable();
  };
  await press(0, [false]);
  expect(previews()).toEqual([]);
  await press(0, [true]);
  expect(previews()).toEqual(['Unu', 'Doi']);
});
