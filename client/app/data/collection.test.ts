import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { User } from '@model/records/user';
import { Collection, liveQuery, Order } from './collection';

const People = new Collection<User>('people');
const personOf = (n: number, lastName: string): User => ({
  _id: `u${n}`,
  roles: [n % 2 ? 'patient' : 'doctor'],
  patientProfile: { firstName: 'Ana', lastName },
});

/** How often a row has been drawn. */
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
  readonly people = liveQuery(People, ({ roles }) => roles?.includes('patient'), {
    'patientProfile.lastName': 1,
  });
}

test('in a list of thousands one changed record redraws its own row, and another record none', async () => {
  for (let n = 0; n < 4000; n++) People.write(`u${n}`, personOf(n, `Pop ${n}`));
  const fixture = TestBed.createComponent(List);
  await fixture.whenStable();
  const list = fixture.nativeElement as HTMLElement;
  expect([list.childElementCount, drawings]).toEqual([2000, 2000]);

  const start = performance.now();
  People.write('u1', personOf(1, 'Popa'));
  People.write('u2', personOf(2, 'Popa'));
  await fixture.whenStable();
  expect(drawings).toBe(2001);
  expect(list.lastElementChild!.textContent).toBe('Popa');
  expect(performance.now() - start).toBeLessThan(1000);
}, 60_000);

test('records are sorted by one key after another, those without it first', () => {
  const names = new Collection<User>('names');
  ['Pop Ion', 'Dan', 'Pop Ana', 'Ene'].forEach((name, n) => {
    const [lastName, firstName] = name.split(' ');
    names.write(`n${n}`, { _id: `n${n}`, patientProfile: { lastName, firstName } } as User);
  });
  names.write('none', { _id: 'none' });
  const sortedBy = (order: Order) => names.find(() => true, order).map(({ _id }) => _id);
  expect(sortedBy({ 'patientProfile.lastName': 1, 'patientProfile.firstName': 1 })).toEqual([
    'none',
    'n1',
    'n3',
    'n2',
    'n0',
  ]);
  expect(sortedBy({ 'patientProfile.lastName': -1 })).toEqual(['n0', 'n2', 'n3', 'n1', 'none']);
});
