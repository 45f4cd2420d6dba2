/*
 * Tests pipes whose text depends on more than their argument: the time, the language, the user's
 * role or time zone, or a record that loads later. Small OnPush screens are rendered where the
 * redraw itself is under test; elsewhere a pipe is built by hand and transform is called directly.
 * The clock is faked for each test, so a test moves time itself and then waits for the screen to
 * settle before it reads the text. The last test checks what safeHtml leaves of an HTML string.
 */
import { ChangeDetectionStrategy, Component, input, inputBinding, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { TranslateService } from '@app/i18n/translate.service';
import { Accounts } from '@app/data/accounts';
import { Users } from '@app/data/collections';
import type { Question } from '@model/records/question';
import { DAY, HOUR } from '@model/tables/durations';
import { AskQuestionTimeByRolePipe } from './ask-question-time-by-role.pipe';
import { ConsultationTimePipe } from './consultation-time.pipe';
import { ConversationExpiryTimePipe } from './conversation-expiry-time.pipe';
import { AgoPipe } from './human-relative-time.pipe';
import { HomeTimeNotePipe } from './meeting-time.pipe';
import { ProfilePicturePipe } from './profile-picture.pipe';
import { RelativeDatePipe } from './relative-date.pipe';
import { SafeHtmlPipe } from './safe-html.pipe';
import { TimeLeftUntilPipe } from './time-left-until.pipe';

const now = new Date('2024-06-12T10:00+03:00');
const later = (milliseconds: number) => new Date(now.getTime() + milliseconds);

// Only Date and intervals are faked, and advanceTimersByTime moves both. Other timers stay real,
// so waiting for a screen to settle doesn't depend on the test advancing the clock.
beforeEach(() => vi.useFakeTimers({ now, toFake: ['Date', 'setInterval', 'clearInterval'] }));
afterEach(() => vi.useRealTimers());

/**
 * This screen has no inputs and its fields never change, so under OnPush a new text has to be
 * triggered by the pipes. The undefined date in front checks that a missing date adds no text.
 */
@Component({
  template: `
    {{ undefined | ago }}{{ answered | ago }}, {{ answered | relativeDate }},
    {{ question | conversationExpiryTime }}, {{ start | timeLeftUntil }}
  `,
  imports: [AgoPipe, RelativeDatePipe, ConversationExpiryTimePipe, TimeLeftUntilPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class Times {
  readonly answered = later(-DAY);
  readonly question: Question = { _id: 'question', updatedAt: now };
  readonly start = later(1.5 * HOUR);
}

@Component({
  template: '{{ start() | timeLeftUntil }}',
  imports: [TimeLeftUntilPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class Countdown {
  readonly start = input.required<Date>();
}

@Component({
  template: `{{ 'ana' | profilePicture }}`,
  imports: [ProfilePicturePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class Picture {}

@Component({
  template: '<div [innerHTML]="html | safeHtml"></div>',
  imports: [SafeHtmlPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class News {
  readonly html = `
    <style>.note { color: red; }</style>
    <p class="note" style="color: red" onclick="run()">Știri</p>
    <a href="https://example.org/" target="_blank">link</a><a href="javascript:run()">script</a>
    <img src="https://example.org/a.png" onerror="run()">
    <iframe src="https://example.org/video" allowfullscreen srcdoc="<script>run()</script>"></iframe>
    <iframe src="javascript:run()"></iframe><script>run()</script><svg onload="run()"></svg>`;
}

/**
 * Waits for pending change detection, because text read at once could still be the old one.
 */
const textOf = async (fixture: ComponentFixture<unknown>): Promise<string> => {
  await fixture.whenStable();
  return fixture.nativeElement.textContent.trim();
};

it('texts such as "one day ago" are translated as soon as the user switches the language', async () => {
  const screen = TestBed.createComponent(Times);
  const translate = TestBed.inject(TranslateService);

  // The conversation has 14 days and 14 hours left, shown as 15 days, and the 1.5 hours until the
  // start are shown as 2 hours.
  expect(await textOf(screen)).toBe('Acum o zi, Ieri, 15 zile, 2 ore');
  await translate.use('en');
  expect(await textOf(screen)).toBe('one day ago, Yesterday, 15 days, 2 hours');
  await translate.use('ro');
  expect(await textOf(screen)).toBe('Acum o zi, Ieri, 15 zile, 2 ore');
});

it('displayed times are updated while a screen stays open', async () => {
  const screen = TestBed.createComponent(Times);
  expect(await textOf(screen)).toBe('Acum o zi, Ieri, 15 zile, 2 ore');
  // A day later, 13 days and 14 hours remain, shown as 14 days. The answer is now two days old and
  // named by its weekday, and the consultation's start has passed.
  vi.advanceTimersByTime(DAY);
  expect(await textOf(screen)).toBe('Acum 2 zile, Marți, 14 zile, Consultația video a expirat.');
  screen.destroy();
  expect(vi.getTimerCount()).toBe(0);
});

it('the remaining time counts down until the video consultation starts', async () => {
  const countdownTo = (start: Date) =>
    TestBed.createComponent(Countdown, { bindings: [inputBinding('start', () => start)] });
  const soon = countdownTo(later(2500));
  const minute = countdownTo(later(59_600));
  // 2.5 seconds are shown as 3, and 59.6 as 60 seconds rather than as a minute.
  expect(await textOf(soon)).toBe('3 secunde');
  expect(await textOf(minute)).toBe('60 secunde');
  // Half a second remains and is shown as one second; the next step takes the rest to -0.5
  // seconds, which counts as expired.
  vi.advanceTimersByTime(2000);
  expect(await textOf(soon)).toBe('o secundă');
  vi.advanceTimersByTime(1000);
  expect(await textOf(soon)).toBe('Consultația video a expirat.');

  // The two open screens share a single interval, which must end once both are destroyed.
  expect(vi.getTimerCount()).toBe(1);
  soon.destroy();
  minute.destroy();
  expect(vi.getTimerCount()).toBe(0);
});

// Elapsed time is counted from the update at 10:00 Romanian time, so the limit of 14 days and 14
// hours falls at midnight.
it.each([
  ['half an hour before', 14 * DAY + 13.5 * HOUR, '30 minute'],
  ['30 seconds before', 14 * DAY + 14 * HOUR - 30_000, '30 secunde'],
  ['a second after', 14 * DAY + 14 * HOUR + 1000, 'A expirat'],
])('%s it expires, a conversation shows the text $2', (_moment, elapsed, timeLeft) => {
  vi.setSystemTime(later(elapsed));
  const pipe = TestBed.runInInjectionContext(() => new ConversationExpiryTimePipe());
  expect(pipe.transform({ _id: 'question', updatedAt: now })).toBe(timeLeft);
});

it("users outside Romania's time zone see consultation times in Romanian time and in their own local time", () => {
  const [pipe, note] = TestBed.runInInjectionContext(() => [
    new ConsultationTimePipe(),
    new HomeTimeNotePipe(),
  ]);
  const time = { date: '12.06.2024', hour: '18', minute: '00' };
  // 18:00 in Romania is 15:00 UTC. Athens shows the same clock time, so nothing is added, while in
  // Tokyo the next day has begun, so both pipes write the date as well.
  for (const [zone, text, homeTime] of [
    ['Europe/Athens', '12.06.2024 18:00', undefined],
    ['America/New_York', '12.06.2024 18:00, ora României (la tine: 11:00)', '18:00'],
    ['Asia/Tehran', '12.06.2024 18:00, ora României (la tine: 18:30)', '18:00'],
    ['Asia/Tokyo', '12.06.2024 18:00, ora României (la tine: 13.06.2024 00:00)', '12.06.2024 18:00'],
    // Browsers use this name for an unknown time zone.
    ['Etc/Unknown', '12.06.2024 18:00, ora României (la tine: 15:00)', '18:00'],
  ]) {
    vi.stubEnv('TZ', zone);
    expect(pipe.transform({ ...time })).toBe(text);
    const start = new Date('2024-06-12T18:00+03:00');
    expect(note.transform(start)).toBe(homeTime && `la tine (ora României: ${homeTime})`);
  }
  vi.unstubAllEnvs();
});

it('patients see when they paid for a question, and doctors see when the question was assigned to them', () => {
  // Four distinct moments, 1 to 4 milliseconds after now, so that each expected Date shows which
  // field it came from.
  const [created, paid, assigned, taken] = [1, 2, 3, 4].map(later);
  const role = signal('patient');
  const accounts = { role, userId: () => 'me' };
  TestBed.configureTestingModule({ providers: [{ provide: Accounts, useValue: accounts }] });
  // The pipe calls inject() in a field initializer, which throws outside an injection context.
  const pipe = TestBed.runInInjectionContext(() => new AskQuestionTimeByRolePipe());
  const question: Question = {
    _id: 'question',
    createdAt: created,
    transactions: [{ updatedAt: paid }],
    assignedDoctors: [{ doctorId: 'other' }, { doctorId: 'me', assignedAt: assigned }],
    assignedAt: taken,
  };

  expect(pipe.transform(question)).toBe(paid);
  expect(pipe.transform({ ...question, transactions: [] })).toBe(created);
  role.set('doctor');
  // A doctor's own entry in assignedDoctors counts until the question has answers; from then on
  // the question's assignedAt wins. A doctor without an entry gets the payment time, as a patient
  // does.
  expect(pipe.transform(question)).toBe(assigned);
  expect(pipe.transform({ ...question, answers: [{ doctorId: 'me' }] })).toBe(taken);
  expect(pipe.transform({ ...question, assignedDoctors: [] })).toBe(paid);
});

it("a user's picture appears once the user's record has loaded", async () => {
  const screen = TestBed.createComponent(Picture);
  expect(await textOf(screen)).toBe('');
  const profile = { firstName: 'Ana', lastName: 'Pop', profilePicture: 'picture' };
  // The pipe's argument stays 'ana', so only the record's arrival in Users can bring the picture
  // up.
  Users.write('ana', { _id: 'ana', roles: ['patient'], patientProfile: profile });
  expect(await textOf(screen)).toBe('picture');
  Users.write('ana', undefined);
});

it('scripts, styles and frames are removed from the HTML of news', async () => {
  const screen = TestBed.createComponent(News);
  await screen.whenStable();
  const news: HTMLElement = screen.nativeElement;

  expect(news.querySelector('p')?.className).toBe('note');
  expect(news.querySelector('a')?.getAttribute('target')).toBe('_blank');
  expect(news.querySelector('img')?.src).toBe('https://example.org/a.png');
  // In this pattern, "script:" finds javascript: addresses, and "style" finds both the element and
  // the attribute.
  expect(news.innerHTML).not.toMatch(/run\(\)|script:|srcdoc|style|iframe/);
});
