/*
 * Shows a doctor's schedule week by week and asks before the doctor leaves with changes that would
 * be lost. The component provides its own `WeeklySchedule`, which holds the days and saves them,
 * so this state ends with the page. The flat list of days from there is cut into weeks, and the
 * week names derive from these. On leaving, `canDeactivate` must settle the fate of unsaved
 * changes before the page is destroyed, because destruction starts a last save.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { liveTime } from '@app/data/clock';
import { KvAccordionComponent, KvAccordionItemComponent } from '@app/kit/accordion/accordion';
import { BackBar } from '@app/kit/back-bar';
import { BusyDirective } from '@app/kit/busy';
import { Loader } from '@app/kit/loader';
import { LoadFailure } from '@app/kit/load-failure';
import { confirmation } from '@app/kit/modal/confirmation';
import { ClockTimePipe } from '@app/pipes/clock-time.pipe';
import { HomeTimeNotePipe } from '@app/pipes/meeting-time.pipe';
import { userAction } from '@app/services/user-action';
import { SUPPORT_PHONE } from '@model/deployment';
import { DAYS_OF_WEEK, FIRST_EDITABLE_WEEK, ScheduleDay, SHOWN_WEEKS } from '@model/rules/weekly-schedule';
import { ImportWeeks } from './import-weeks';
import { ScheduleDayRow } from './schedule-day';
import { WeeklySchedule } from './weekly-schedule';

/**
 * Reads the date in UTC, so that the browser's time zone can't shift it to a neighbouring day.
 */
const formatDate = ({ date }: ScheduleDay) =>
  date.toLocaleDateString('ro-RO', { day: 'numeric', month: 'short', timeZone: 'UTC' });

@Component({
  selector: 'doctor-video-meetings-schedule',
  templateUrl: './doctor-video-meetings-schedule.html',
  styles: `
    h2 > .field-error {
      display: block;
    }
    import-weeks {
      display: block;
      padding: 0.75rem 0;
      border-top: 1px solid var(--line);
    }
    .foot-bar {
      display: flex;
      align-items: center;
      justify-content: space-between;
      box-sizing: border-box;
      /* Keep the space while the bar is empty, so that the page doesn't move when the message disappears. */
      min-height: 5rem;
      margin-top: 1rem;
      color: var(--danger);
    }
    .foot-bar > button {
      flex: none;
    }
    .foot-bar:empty {
      visibility: hidden;
    }
  `,
  providers: [WeeklySchedule],
  imports: [
    BackBar,
    BusyDirective,
    ClockTimePipe,
    HomeTimeNotePipe,
    ImportWeeks,
    KvAccordionComponent,
    KvAccordionItemComponent,
    Loader,
    LoadFailure,
    RouterLink,
    ScheduleDayRow,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorVideoMeetingsScheduleComponent {
  private readonly confirm = confirmation();
  private readonly user = inject(Accounts).user;
  protected readonly schedule = inject(WeeklySchedule);
  /**
   * Calls `save` without a delay, unlike the automatic save after an edit.
   */
  protected readonly retry = userAction(
    () => this.schedule.save(),
    () => undefined,
  );
  protected readonly now = computed(liveTime());
  /**
   * Stays false while there is no user or no doctor profile, so the state isn't reported before it
   * is known.
   */
  protected readonly isOffline = computed(() => {
    const profile = this.user()?.doctorProfile;
    return !!profile && profile.status !== 'green';
  });
  protected readonly supportPhone = SUPPORT_PHONE;
  protected readonly currentWeek = FIRST_EDITABLE_WEEK;

  /**
   * Undefined until the days have loaded. Week 1 drops the first 7 days and keeps the next 7,
   * which are indexes 7 to 13 of the flat list.
   */
  protected readonly weeks = computed(() => {
    const days = this.schedule.days();
    return (
      days &&
      Array.from({ length: SHOWN_WEEKS }, (_, week) => days.slice(week * DAYS_OF_WEEK).slice(0, DAYS_OF_WEEK))
    );
  });
  /**
   * Has the same indexes as `weeks`, and is empty until the days have loaded.
   */
  protected readonly weekNames = computed(
    () => this.weeks()?.map((week) => `${formatDate(week[0]!)} - ${formatDate(week.at(-1)!)}`) ?? [],
  );

  async canDeactivate(): Promise<boolean> {
    if (!this.schedule.wouldLoseChanges()) return true;
    const hasInvalidTimes = this.schedule.wrongWeeks().size > 0;
    const isLeaving = await this.confirm({
      title: 'Programul nu este salvat',
      text: `${hasInvalidTimes ? 'Un interval orar greșit oprește salvarea. ' : ''}Dacă pleci acum, pierzi modificările.`,
      yes: 'Pleacă fără salvare',
      no: hasInvalidTimes ? 'Corectează' : 'Rămâi pe pagină',
      isDangerous: true,
    });
    // Discard before the page is destroyed: the schedule saves remaining changes on destruction,
    // which would store what the doctor has just agreed to lose.
    if (isLeaving) this.schedule.discardChanges();
    return isLeaving;
  }
}
