/*
 * Tests which server calls the directory store makes and what it shows while they wait, succeed or
 * fail. A fake connection queues each call; the tests open a query or scroll, look at the queue,
 * and settle one call at a time. The real view and store run on top of it, so effects have to be
 * flushed with `TestBed.tick()` before expectations can see their results.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { PlatformConnection } from '@app/data/platform-connection';
import { DirectoryStore } from './directory-store';
import { DirectoryQuery, DirectoryView } from './directory-view';

let calls: { name: string; args: unknown[]; resolve(answer?: unknown): void; reject(): void }[];
const call = (name: string, ...args: unknown[]) =>
  new Promise((resolve, reject) => calls.push({ name, args, resolve, reject }));

/**
 * Settles the oldest waiting call with this name and takes it off the queue, so `asked` lists
 * unanswered calls only. An `Error` as the result makes the call fail. A call with this name must
 * be waiting.
 */
async function answer(name: string, result?: unknown): Promise<void> {
  const at = calls.findIndex((waiting) => waiting.name === name);
  const [asked] = calls.splice(at, 1);
  if (result instanceof Error) asked!.reject();
  else asked!.resolve(result);
  // The timeout lets all pending promise callbacks run first, so the tick sees the state they have
  // set.
  await new Promise((resolve) => setTimeout(resolve));
  TestBed.tick();
}
const asked = (name: string) => calls.filter((waiting) => waiting.name === name).map(({ args }) => args);

const doctor = (_id: string, category = 'Cardiologie') => ({ _id, doctorProfile: { category } });
const previewOf = (...categories: string[]) =>
  Object.fromEntries(categories.map((name) => [name, { doctors: [doctor(name, name)], numberOfDoctors: 1 }]));

let view: DirectoryView;
let store: DirectoryStore;
const open = (query: DirectoryQuery, doctorId = 'overview') => {
  view.follow(doctorId, query);
  TestBed.tick();
};
const scroll = (offset: number, furthest: number) => {
  store.onScrollDown(offset, furthest);
  TestBed.tick();
};
/**
 * These signals outlive a single test and `beforeEach` doesn't reset them. Setting a value that
 * they already hold notifies nobody.
 */
const [session, status] = [signal('first'), signal('connected')];
const shown = () => store.currentListDoctors().map(({ _id }) => _id);

beforeEach(() => {
  calls = [];
  TestBed.configureTestingModule({
    providers: [
      DirectoryView,
      DirectoryStore,
      { provide: PlatformConnection, useValue: { call, session, status } },
    ],
  });
  view = TestBed.inject(DirectoryView);
  store = TestBed.inject(DirectoryStore);
});

describe('the list of specialties', () => {
  const batch = 'getDoctorsListCategoryInfo';

  it('ten more specialties load as the user scrolls down', async () => {
    open({});
    // The first batch is still waiting, so scrolling must not request another one.
    scroll(0, 0);
    expect(asked(batch)).toEqual([[0, 10, 6]]);
    expect(store.isLoading()).toBe(true);
    await answer(batch, previewOf('Pediatrie'));
    expect(store.isLoading()).toBe(false);

    // The list can scroll by just 40 pixels, too little to ever pass the limit, so the next batch
    // loads at offset 0.
    scroll(0, 40);
    expect(asked(batch)).toEqual([[10, 20, 6]]);
    await answer(batch, {});

    // With two batches the limit has doubled: 80 pixels are not enough, 101 are.
    scroll(80, 500);
    expect(asked(batch)).toEqual([]);
    scroll(101, 500);
    expect(asked(batch)).toEqual([[20, 30, 6]]);

    // Answers the batches that start at 20, 30, 40, 50 and 60. After the last one, 70 specialties
    // count as loaded, which covers the whole table, so the final scroll requests nothing.
    for (let start = 20; start < 70; start += 10) {
      await answer(batch, start === 50 ? previewOf('Medicină de urgență') : {});
      scroll(1000, 1000);
    }
    expect(asked(batch)).toEqual([]);
    expect(store.doctorsCategories()).toEqual(['Pediatrie', 'Medicină de urgență']);
  });

  it('specialties that failed to load are requested again after a reconnect', async () => {
    open({});
    await answer(batch, previewOf('Urologie'));
    scroll(60, 500);
    await answer(batch, new Error());
    // Scrolling doesn't repeat a failed batch; the new session below does.
    scroll(61, 500);
    expect([store.hasFailed(), store.doctorsCategories(), asked(batch)]).toEqual([true, ['Urologie'], []]);

    session.set('next');
    TestBed.tick();
    expect([store.hasFailed(), asked(batch)]).toEqual([false, [[10, 20, 6]]]);
  });

  it('a group such as "dentists" has a fixed order of specialties, whatever order the server sends', async () => {
    open({ type: 'Stomatologi' });
    await answer(
      'getPredeterminedDoctorsListCategoryInfo',
      previewOf('Ortodonție', 'Stomatologie', 'Farmacie'),
    );
    // "Farmacie" is dropped because it isn't in this group.
    expect(store.doctorsCategories()).toEqual(['Stomatologie', 'Ortodonție']);
  });
});

describe("a specialty's doctors", () => {
  const doctors = 'getDoctorsByCategory';

  it('the doctors of each specialty are requested only once', async () => {
    open({ specialty: 'Cardiologie' });
    open({ specialty: 'Urologie' });
    // This answers the request for "Cardiologie", the older of the two, while "Urologie" is open.
    await answer(doctors, [doctor('inima')]);
    expect(shown()).toEqual([]);
    expect(store.isLoading()).toBe(true);
    await answer(doctors, [doctor('rinichi', 'Urologie')]);
    expect(shown()).toEqual(['rinichi']);

    open({ specialty: 'Cardiologie' });
    expect(shown()).toEqual(['inima']);
    expect(asked(doctors)).toEqual([]);
  });

  it.each([
    ['an empty response', [], true],
    ['an error', new Error(), false],
  ])(
    'after %s, the doctors are requested again when the user reopens the specialty',
    async (_answer, result, isEmpty) => {
      open({ specialty: 'Cardiologie' });
      await answer(doctors, result);
      expect([store.isLoading(), store.isEmpty(), store.hasFailed()]).toEqual([false, isEmpty, !isEmpty]);
      // Leaving the specialty matters: the store asks again when the shown resource changes, not
      // when an answer arrives.
      open({});
      open({ specialty: 'Cardiologie' });
      await answer(doctors, [doctor('inima')]);
      expect(shown()).toEqual(['inima']);
    },
  );

  it("an administrator can't move another doctor in the list until the new order has loaded", async () => {
    const move = 'moveDoctorUpInDoctorList';
    open({ specialty: 'Cardiologie' });
    await answer(doctors, [doctor('a'), doctor('b')]);
    void store.moveDoctor('Up', 'Cardiologie', 1);
    // Ignored, because the first move is still running.
    void store.moveDoctor('Up', 'Cardiologie', 1);
    expect(asked(move)).toHaveLength(1);
    await answer(move);
    // The move succeeded but the reload failed: the old order stays visible, and moving stays
    // locked because its indexes may be outdated.
    await answer(doctors, new Error());
    expect([shown(), store.isMovingDoctor(), store.hasFailed()]).toEqual([['a', 'b'], true, true]);
    store.askAgain();
    await answer(doctors, [doctor('b'), doctor('a')]);
    expect([shown(), store.isMovingDoctor()]).toEqual([['b', 'a'], false]);
  });
});
