/*
 * Checks that live queries over a `Collection` change when they must and otherwise keep their
 * former result. The first test renders a list through Angular and counts drawn rows, while the
 * other two read the signals directly. Records are written straight into the collections, without
 * a connection. `personOf` ties the role to the number: odd numbers are patients and even ones
 * doctors, which decides what the conditions select.
 */
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { User } from '@model/records/user';
import { newestFirst } from '@model/rules/sort-order';
import { Collection, liveQuery, liveRecord } from './collection';

const People = new Collection<User>('people');
const personOf = (n: number, lastName: string): User => ({
  _id: `u${n}`,
  roles: [n % 2 ? 'patient' : 'doctor'],
  patientProfile: { firstName: 'Ana', lastName },
});

/**
 * Grows whenever a row's template is evaluated, across all rows. It is never reset, so the test
 * compares running totals.
 */
let drawings = 0;

@Component({
  selector: 'person-row',
  template: '{{ drawn() }}',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class PersonRow {
  readonly person = input.required<User>();
  protected drawn(): string | undefined {
    drawings++;
    return this.person().patientProfile?.lastName;
  }
}

@Component({
  selector: 'test-host',
  template: `
    @for (person of people(); track person._id) {
      <person-row [person]="person" />
    }
  `,
  imports: [PersonRow],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class List {
  /**
   * The sort key is 1 for 'Popa' and 0 for other names, so a patient renamed to 'Popa' moves to
   * the end.
   */
  readonly people = liveQuery(
    People,
    ({ roles }) => roles?.includes('patient'),
    ({ patientProfile }) => [Number(patientProfile?.lastName === 'Popa')],
  );
}

test('in a long list, a changed record redraws only its own row', async () => {
  for (let n = 0; n < 4000; n++) People.write(`u${n}`, personOf(n, `Pop ${n}`));
  const fixture = TestBed.createComponent(List);
  await fixture.whenStable();
  const list = fixture.nativeElement as HTMLElement;
  expect([list.childElementCount, drawings]).toEqual([2000, 2000]);

  const start = performance.now();
  People.write('u1', personOf(1, 'Popa'));
  // `u2` is a doctor, so the condition leaves it out, and only `u1` adds a drawing: 2000 + 1.
  People.write('u2', personOf(2, 'Popa'));
  await fixture.whenStable();
  expect(drawings).toBe(2001);
  expect(list.lastElementChild!.textContent).toBe('Popa');
  expect(performance.now() - start).toBeLessThan(10_000);
}, 60_000);

test('a changed record updates only the live queries that it matches', () => {
  const people = new Collection<User>('many');
  for (let n = 0; n < 1000; n++) people.write(`u${n}`, personOf(n, `Pop ${n}`));
  const isNamed = (lastName: string) => (person: User) =>
    person.patientProfile?.lastName.startsWith(lastName);
  const queries = Array.from({ length: 20 }, (_, n) => liveQuery(people, isNamed(`Pop ${n}`), newestFirst));
  const before = queries.map((query) => query());

  people.write('new', personOf(1, 'Ene'));
  // Compares the arrays by identity: if the same records match, the query must return the very
  // same array, or everything that depends on it would run again.
  expect(queries.map((query) => query()).every((found, n) => found === before[n])).toBe(true);
  people.write('new', personOf(1, 'Pop 19'));
  // 'Pop 19' starts with both 'Pop 1' and 'Pop 19', so only queries 1 and 19 return a new array.
  expect(queries.map((query) => query()).flatMap((found, n) => (found === before[n] ? [] : n))).toEqual([
    1, 19,
  ]);
  // 'Pop 20' matches too, but a `Map` iterates in insertion order, so `u2` is found first.
  expect(liveRecord(people, isNamed('Pop 2'))()).toBe(people.get('u2'));
});

test('a live query updates when a signal in its condition changes', () => {
  const people = new Collection<User>('few');
  const wanted = signal('Ene');
  const meets = ({ roles, patientProfile }: User) =>
    roles?.[0] === 'patient' && patientProfile?.lastName === wanted();
  const all = liveQuery(people, meets);
  const one = liveRecord(people, meets);
  const expectFound = (...ids: string[]) => {
    expect(all().map(({ _id }) => _id)).toEqual(ids);
    expect(one()?._id).toBe(ids[0]);
  };
  // The collection is still empty, so the condition hasn't run and `wanted` isn't a dependency
  // yet. It becomes one when a patient is checked.
  expectFound();
  people.write('u1', personOf(1, 'Pop'));
  expectFound();
  people.write('u2', personOf(2, 'Pop'));
  expectFound();
  wanted.set('Pop');
  expectFound('u1');
  people.write('u3', personOf(3, 'Pop'));
  expectFound('u1', 'u3');
  people.write('u1', undefined);
  expectFound('u3');
  for (let n = 0; n < 500; n++) people.write('u4', personOf(4, `Pop ${n}`));
  people.write('u3', personOf(3, 'Dan'));
  expectFound();
  wanted.set('Dan');
  expectFound('u3');
});
