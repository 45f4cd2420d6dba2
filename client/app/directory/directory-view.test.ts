/*
 * Tests how the directory view turns a series of navigations into the list to show, the target of
 * the back arrow and the search text. Each step stands for one navigation and goes through
 * `follow`, which compares it with the doctor and query of the step before, so the order of the
 * steps is part of every case.
 */
import { TestBed } from '@angular/core/testing';
import { DirectoryView } from './directory-view';

/**
 * Without a query, the step has an empty one, like a plain link to the list.
 */
type Step = [doctorId: string, query?: Record<string, string>, trigger?: 'back'];

/**
 * Starts from a new view without a doctor or query. "back" is passed as the third argument of
 * `follow`, which stops it from keeping the former query.
 */
function viewAfter(...steps: Step[]): DirectoryView {
  const view = TestBed.configureTestingModule({ providers: [DirectoryView] }).inject(DirectoryView);
  steps.forEach(([doctorId, query = {}, trigger]) => view.follow(doctorId, query, trigger === 'back'));
  return view;
}

const heart = { specialty: 'Cardiologie' };
const search = { isSearching: 'true' };

// An empty query keeps the former one only if the doctor changes too. So going from "d1" to
// "overview" keeps "Cardiologie", but a second "overview" in a row leads to "start".
it.each<[string, Step[], string]>([
  [
    "closing a doctor's page shows the specialty from which it was opened",
    [['overview', heart], ['d1', heart], ['overview']],
    'Cardiologie',
  ],
  [
    "closing a doctor's page that was opened from the search shows the search again",
    [['overview', search], ['d1'], ['overview']],
    'search',
  ],
  [
    'while a specialty is open, a click on "Doctors" in the menu shows all specialties',
    [['overview', heart], ['d1', heart], ['overview'], ['overview', heart], ['overview']],
    'start',
  ],
  [
    `if a doctor's page was opened from the list of specialties, the browser's "back" returns to this list`,
    [['overview'], ['d1', heart], ['overview', {}, 'back']],
    'start',
  ],
  [
    "a visitor who comes from another site to a doctor's page sees the list of all specialties beside it",
    [['d1']],
    'start',
  ],
  ['a search text in the URL opens the search', [['overview', { search: 'abc' }]], 'search'],
  [
    'an unknown group of specialties in the URL shows all specialties',
    [['overview', { type: 'Vrăjitori' }]],
    'start',
  ],
])('%s', (_what, steps, expected) => {
  expect(viewAfter(...steps).name()).toBe(expected);
});

it.each([
  ['a group of specialties, such as "dentists" for orthodontics', 'Ortodonție', undefined, 'Stomatologi'],
  [
    'the group of specialties from which the user opened the page',
    'Diabet zaharat, nutriție și boli metabolice',
    'Nutriție',
    'Nutriție',
  ],
  ['all specialties if the specialty belongs to no group', 'Cardiologie', undefined, undefined],
  ['all specialties if the group in the URL lacks this specialty', 'Cardiologie', 'Nutriție', undefined],
])("the back arrow on a specialty's page leads to %s", (_target, specialty, type, expected) => {
  // Without a type, the first group that contains the specialty is taken. With a known type, only
  // that group is checked, so "Cardiologie" in "Nutriție" finds none and the query is empty.
  const view = viewAfter(['overview', { specialty, ...(type && { type }) }]);
  expect(view.previousQuery()).toEqual(expected ? { type: expected } : {});
});

it.each([
  ['the list of dentists', { type: 'Stomatologi' }],
  ['the list of psychologists', { type: 'Psihologi', specialty: 'Psihologie' }],
  ['the list of all specialties', {}],
])('opening %s from the menu clears the old search text', (_what, query) => {
  const view = viewAfter(['overview', search]);
  view.searchText.set('cardio');
  view.chosenIn.set('search');
  // A specialty without a type, chosen in the search, counts as a search result and keeps the
  // text. The queries above either have a type or lack a specialty, so they clear it.
  view.follow('overview', heart);
  expect(view.searchText()).toBe('cardio');
  view.follow('overview', query);
  expect(view.searchText()).toBe('');
});

it(`the browser's "back" from the search clears the search text`, () => {
  const view = viewAfter(['overview', heart], ['overview', search]);
  view.searchText.set('ana');
  // `chosenIn` is unset here, so the specialty doesn't count as a search result.
  view.follow('overview', heart, true);
  expect(view.searchText()).toBe('');
});

it("closing a doctor's page does not change the search text that the patient has typed", () => {
  const address = { search: 'abc' };
  const view = viewAfter(['overview', address]);
  view.searchText.set('abcd');
  // This empty query is ignored because the doctor changes, so "abc" remains the last search. The
  // next step brings no new search and leaves "abcd" alone.
  view.follow('d1', {});
  view.follow('overview', address);
  expect(view.searchText()).toBe('abcd');
});
