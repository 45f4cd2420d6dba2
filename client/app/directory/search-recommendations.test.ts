/*
 * Tests how many search results appear at first, and how the search box behaves while doctors
 * load, fail to load or come from the stored history. The component runs with a fake connection
 * whose answers are sent by hand, and with a fake clock. A test therefore has to trigger the
 * request, answer it and then let time pass, in this order, before it looks at the links.
 */
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { PlatformConnection } from '@app/data/platform-connection';
import { decodeRecord, encodeRecord } from '@app/services/base64-json';
import type { SearchHistoryEntry } from '@model/records/user';
import { SearchRecommendationsComponent, shownAtFirst } from './search-recommendations';
import { SearchedDoctors } from './searched-doctors';

// The numbers are the specialties and doctors found, then the limits for each. Limits may exceed
// what was found: with 2 specialties and 12 doctors, the limits 5 and 8 show 2 + 8 = 10 results.
it.each([
  ['2 specialties and 12 doctors, both specialties are among the first 10 results', 2, 12, 5, 8],
  ['3 specialties and 4 doctors, all 7 appear without a click on "show more"', 3, 4, 5, 7],
  ['5 specialties and 7 doctors, the first 10 results are 5 of each', 5, 7, 5, 5],
  ['7 specialties and 9 doctors, the first 10 results are 5 of each', 7, 9, 5, 5],
  ['6 specialties and 2 doctors, all 8 appear without a click on "show more"', 6, 2, 8, 5],
  ['12 specialties and 2 doctors, both doctors are among the first 10 results', 12, 2, 8, 5],
  ['no specialties, the first 10 results are all doctors', 0, 0, 5, 10],
])('if a search finds %s', (_rule, categories, doctors, ...expected) => {
  // `Object.values` makes the property order matter: specialties first, doctors second.
  expect(Object.values(shownAtFirst(categories, doctors))).toEqual(expected);
});

describe('the doctor search', () => {
  const doctor = {
    _id: 'd1',
    doctorProfile: { firstName: 'Ana', lastName: 'Pop', category: 'Cardiologie', verified: true },
  };
  let sendDoctors: (doctors: object[]) => void;
  let refuse: () => void;
  let fixture: ComponentFixture<SearchRecommendationsComponent>;
  const rows = () => [...fixture.nativeElement.querySelectorAll('a')] as HTMLElement[];
  const texts = () => rows().map(({ textContent }) => textContent.trim().replace(/\s+/g, ' '));
  const stored = () => decodeRecord(localStorage.getItem('searchHistory')) as SearchHistoryEntry[];

  async function type(text: string): Promise<void> {
    fixture.componentRef.setInput('searchTerm', text);
    await fixture.whenStable();
    // Lets timers of up to 300 ms that the input has started run out, so the search has reacted
    // when `type` returns.
    await pass(300);
  }
  // Even `pass(0)` is useful: it lets the callbacks of an answered request run and the page
  // render.
  async function pass(time: number): Promise<void> {
    await vi.advanceTimersByTimeAsync(time);
    await fixture.whenStable();
  }

  beforeEach(() => {
    // Only these are faked; everything else that Angular may use for scheduling stays real.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    localStorage.clear();
    // Each call replaces both functions, so `sendDoctors` and `refuse` answer the latest request
    // only.
    const call = () => new Promise((resolve, reject) => ([sendDoctors, refuse] = [resolve, reject]));
    const connection = {
      call,
      callUnlessImpersonating: vi.fn(),
      session: () => 'one',
      status: () => 'connected',
    };
    TestBed.configureTestingModule({
      providers: [SearchedDoctors, provideRouter([]), { provide: PlatformConnection, useValue: connection }],
    });
  });
  afterEach(() => vi.useRealTimers());

  it('search results show specialties at once, and doctors after they have loaded', async () => {
    fixture = TestBed.createComponent(SearchRecommendationsComponent);
    await type('card');
    // Read before the doctors are sent, which proves that specialties don't wait for them.
    const specialties = texts();
    expect(specialties).toContain('Cardiologie');
    sendDoctors([{ ...doctor, doctorProfile: { ...doctor.doctorProfile, lastName: 'Cardaș' } }]);
    await pass(0);
    expect(texts()).toEqual([...specialties, expect.stringContaining('Cardaș')]);
  });

  it('the search shows "no results" only after the doctors have loaded', async () => {
    fixture = TestBed.createComponent(SearchRecommendationsComponent);
    const text = () => fixture.nativeElement.textContent;
    await type('zzzz');
    refuse();
    await pass(0);
    expect(text()).not.toContain('Niciun rezultat');
    // The click has to start a new request, because the refused promise can't be resolved any
    // more.
    fixture.nativeElement.querySelector('button').click();
    sendDoctors([doctor]);
    await pass(0);
    expect(text()).toContain('Niciun rezultat pentru "zzzz"');
    // The remaining link is the offer for people who don't know the specialty.
    expect(texts()).toEqual(['Nu cunoști specialitatea?']);
  });

  it.each([
    ['even if the stored history is unreadable', '?', []],
    ['even if the stored history contains a damaged entry', encodeRecord([null]), []],
    [
      'even if the stored history contains a deleted doctor',
      encodeRecord([
        { type: 'Doctor', doctorId: 'gone', count: 1 },
        { type: 'Specialty', categoryName: 'Urologie', count: 2 },
      ]),
      ['Urologie'],
    ],
  ])('a clicked specialty appears in the search history %s', async (_what, history, shown) => {
    localStorage.setItem('searchHistory', history);
    fixture = TestBed.createComponent(SearchRecommendationsComponent);
    await pass(0);
    sendDoctors([doctor]);
    await pass(0);
    // Only "d1" was sent, so the entry for the doctor "gone" is left out.
    expect(texts()).toEqual(shown);

    await type('urol');
    rows()[0]!.click();
    // The stored "Urologie" has count 2, and the click makes it 3. Where the history was
    // unreadable or damaged, counting starts at 1.
    const count = shown.length ? 3 : 1;
    expect(stored()[0]).toMatchObject({ type: 'Specialty', categoryName: 'Urologie', count });
    await type('');
    expect(texts()).toEqual(['Urologie']);
  });
});
