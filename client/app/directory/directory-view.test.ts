import { TestBed } from '@angular/core/testing';
import { DirectoryView } from './directory-view';

/** An address, and how the browser came there. */
type Step = [doctorId: string, query?: Record<string, string>, trigger?: 'back'];

function viewAfter(...steps: Step[]): DirectoryView {
  const view = TestBed.configureTestingModule({ providers: [DirectoryView] }).inject(DirectoryView);
  steps.forEach(([doctorId, query = {}, trigger]) => view.follow(doctorId, query, trigger === 'back'));
  return view;
}

const heart = { specialty: 'Cardiologie' };
const search = { isSearching: 'true' };

it.each<[string, Step[], string]>([
  [
    'leaving a doctor leads back to the specialty',
    [['overview', heart], ['d1', heart], ['overview']],
    'Cardiologie',
  ],
  [
    'leaving a doctor found by a search leads back to it',
    [['overview', search], ['d1'], ['overview']],
    'search',
  ],
  [
    'the second press of "Doctors" leads to the start',
    [['overview', heart], ['d1', heart], ['overview'], ['overview', heart], ['overview']],
    'start',
  ],
  ['the browser leads back to the start', [['overview'], ['d1', heart], ['overview', {}, 'back']], 'start'],
  ['a doctor of whom a link tells opens over the start', [['d1']], 'start'],
  ['a text in the address is searched for', [['overview', { search: 'abc' }]], 'search'],
  ['no known group is the start', [['overview', { type: 'Vrăjitori' }]], 'start'],
])('%s', (_what, steps, expected) => {
  expect(viewAfter(...steps).name()).toBe(expected);
});

it.each([
  ['Ortodonție', undefined, 'Stomatologi'],
  ['Diabet zaharat, nutriție și boli metabolice', 'Nutriție', 'Nutriție'],
  ['Cardiologie', undefined, undefined],
  ['Cardiologie', 'Nutriție', undefined],
])('%s in the group %s leads back to %s', (specialty, type, expected) => {
  const view = viewAfter(['overview', { specialty, ...(type && { type }) }]);
  expect(view.previousQuery()).toEqual(expected ? { type: expected } : {});
});

it.each([
  ['a group', { type: 'Stomatologi' }],
  ['a group of one specialty', { type: 'Psihologi', specialty: 'Psihologie' }],
  ['the start', {}],
])('the text of a search stays with what it has found, until %s is chosen', (_what, query) => {
  const view = viewAfter(['overview', search]);
  view.searchText.set('cardio');
  view.chosenIn.set('search');
  view.follow('overview', heart);
  expect(view.searchText()).toBe('cardio');
  view.follow('overview', query);
  expect(view.searchText()).toBe('');
});

it('the text of a search that was given up leaves with it', () => {
  const view = viewAfter(['overview', heart], ['overview', search]);
  view.searchText.set('ana');
  view.follow('overview', heart, true);
  expect(view.searchText()).toBe('');
});

it('a text in the address gives way to what is typed', () => {
  const address = { search: 'abc' };
  const view = viewAfter(['overview', address]);
  view.searchText.set('abcd');
  view.follow('d1', {});
  view.follow('overview', address);
  expect(view.searchText()).toBe('abcd');
});
