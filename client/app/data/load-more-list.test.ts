/*
 * Runs `loadMoreList` against a fake connection that records each subscription, so that the tests
 * decide when one becomes ready and see which are still held. `TestBed.tick()` lets changed
 * arguments reach the connection. `Questions` is shared and isn't emptied between tests, so each
 * list relies on `belongs` to select its own records.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Question } from '@model/records/question';
import { questionFilters } from '@model/tables/limits';
import { lastChangedFirst } from '@model/rules/sort-order';
import { Questions } from './collections';
import { loadMoreList } from './load-more-list';
import { PlatformConnection } from './platform-connection';

let asked: { args: unknown[]; ready: ReturnType<typeof signal<boolean>>; isHeld: boolean }[];
const held = () => asked.filter(({ isHeld }) => isHeld).map(({ args }) => args[0]);

beforeEach(() => {
  asked = [];
  const subscribe = (_name: string, ...args: unknown[]) => {
    const request = { args, ready: signal(false), isHeld: true };
    asked.push(request);
    // Stopping only clears the flag. The entry stays in `asked`, so the indexes in the tests
    // remain valid.
    return { ready: request.ready, isRefused: signal(false), stop: () => (request.isHeld = false) };
  };
  TestBed.configureTestingModule({
    providers: [{ provide: PlatformConnection, useValue: { subscribe } }],
  });
});

test('a list shows ten records at first, and up to ten more each time the user asks for more', () => {
  const list = TestBed.runInInjectionContext(() =>
    loadMoreList({
      publication: 'questions',
      // The limit comes first because `held` reads the first argument. `loadMoreList` identifies a
      // list by its arguments for limit 0, so a larger limit still means the same list.
      args: (limit) => [limit, questionFilters.PATIENT, ''],
      records: Questions,
      belongs: (question: Question) => question.owner === 'ana',
      order: lastChangedFirst,
    }),
  );
  const bring = (_id: string, owner: string, day: number) =>
    Questions.write(_id, { _id, owner, updatedAt: new Date(2026, 0, day) });
  TestBed.tick();
  // Newer than all of Ana's questions, so it would come first if `belongs` didn't exclude it.
  bring('foreign', 'ion', 30);
  expect([list.records(), list.isLoading()]).toEqual([undefined, true]);

  for (let day = 1; day <= 11; day++) bring(`q${day}`, 'ana', day);
  asked[0]!.ready.set(true);
  const shown = () => list.records()!.map(({ _id }) => _id);
  // Eleven records match but the limit cuts them to ten, and a full page (10 >= 10) counts as
  // having more.
  expect([shown()[0], shown().length, list.hasMore()]).toEqual(['q11', 10, true]);

  list.showMore();
  TestBed.tick();
  expect(asked[1]!.args[0]).toBe(20);
  expect([shown().length, list.isLoading()]).toEqual([10, true]);
  // The smaller subscription is held until the larger one is ready, so the visible records keep
  // their source.
  expect(held()).toEqual([10, 20]);
  asked[1]!.ready.set(true);
  TestBed.tick();
  expect(held()).toEqual([20]);
  // Now 11 records are fewer than the limit of 20, so there are no more.
  expect([shown().length, list.hasMore()]).toEqual([11, false]);
});

test.each([
  [true, 'stay visible'],
  [false, 'disappear'],
])(
  'with `keepsFormer: %s`, the results of the previous search %s while a new search is loading',
  (keepsFormer) => {
    const search = signal('dor');
    const list = TestBed.runInInjectionContext(() =>
      loadMoreList({
        publication: 'questions',
        args: (limit) => [limit, questionFilters.PATIENT, search()],
        records: Questions,
        belongs: ({ title }) => title?.startsWith(search()),
        order: () => [],
        keepsFormer,
      }),
    );
    for (const title of ['dor', 'zbor']) Questions.write(title, { _id: title, title });
    const shown = () => [list.records()?.map(({ _id }) => _id), list.isFormer()];
    TestBed.tick();
    asked[0]!.ready.set(true);
    expect(shown()).toEqual([['dor'], false]);
    search.set('zbor');
    TestBed.tick();
    expect(shown()).toEqual(keepsFormer ? [['dor'], true] : [undefined, false]);
    // Unlike after `showMore`, the two subscriptions don't overlap: `keepsFormer` keeps the old
    // records on screen, not their subscription.
    expect(held()).toEqual([10]);
    // 'zbor' has been in the collection from the start, but is shown only once its own
    // subscription is ready.
    asked[1]!.ready.set(true);
    expect(shown()).toEqual([['zbor'], false]);
  },
);
