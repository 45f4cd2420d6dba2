import { TestBed } from '@angular/core/testing';
import { DirectoryView } from './directory-view';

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
    'a second click on "Doctors" shows all specialties',
    [['overview', heart], ['d1', heart], ['overview'], ['overview', heart], ['overview']],
    'start',
  ],
  [
    `the browser's "back" from a doctor's page shows all specialties again`,
    [['overview'], ['d1', heart], ['overview', {}, 'back']],
    'start',
  ],
  ["after a direct link to a doctor's page, no specialty is selected", [['d1']], 'start'],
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
  ['Ortodonție', undefined, 'Stomatologi'],
  ['Diabet zaharat, nutriție și boli metabolice', 'Nutriție', 'Nutriție'],
  ['Cardiologie', undefined, undefined],
  ['Cardiologie', 'Nutriție', undefined],
])(
  'the back arrow of a specialty leads to the group that contains it, if any: %s, opened from %s, leads to %s',
  (specialty, type, expected) => {
    const view = viewAfter(['overview', { specialty, ...(type && { type }) }]);
    expect(view.previousQuery()).toEqual(expected ? { type: expected } : {});
  },
);

it.each([
  ['a group of specialties', { type: 'Stomatologi' }],
  ['a group of one specialty', { type: 'Psihologi', specialty: 'Psihologie' }],
  ['the start page', {}],
])(
  'after opening a specialty from the search results, the search text stays until the user opens %s',
  (_what, query) => {
    const view = viewAfter(['overview', search]);
    view.searchText.set('cardio');
    view.chosenIn.set('search');
    view.follow('overview', heart);
    expect(view.searchText()).toBe('cardio');
    view.follow('overview', query);
    expect(view.searchText()).toBe('');
  },
);

it(`the browser's "back" from the search clears the search text`, () => {
  const view = viewAfter(['overview', heart], ['overview', search]);
  view.searchText.set('ana');
  view.follow('overview', heart, true);
  expect(view.searchText()).toBe('');
});

it("closing a doctor's page does not change the search text that the patient has typed", () => {
  const address = { search: 'abc' };
  const view = viewAfter(['overview', address]);
  view.searchText.set('abcd');
  view.follow('d1', {});
  view.follow('overview', address);
  expect(view.searchText()).toBe('abcd');
});
