/*
 * Finds the doctor behind a practice's user name and shows that doctor's profile, or else a
 * not-found message, a retry offer or a placeholder. The search result drives both the template
 * and the effects: an id means found, null means no such doctor, and undefined means there is no
 * answer yet. Once a doctor is found, the visit is recorded with the signed-in user's doctors and
 * in the browser's local storage.
 */
import { ChangeDetectionStrategy, Component, effect, inject, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { EmptyState } from '@app/kit/empty-state';
import { LoadFailure } from '@app/kit/load-failure';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { safeLocalStorage } from '@app/data/browser-storage';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import { HelpersService } from '@app/services/helpers.service';
import { SOURCE, sourceKeeper } from '@app/services/source-keeper';
import { AwaitedDoctor } from './awaited-doctor';
import { DoctorProfileComponent } from './doctor-profile';

/** A doctor's practice page. The URL contains the user name of the practice. */
@Component({
  selector: 'virtual-practice',
  template: `
    @if (doctorId(); as id) {
      <doctor-profile [virtualPracticeDoctorId]="id" [screen]="screen()" />
    } @else if (doctorId() === null) {
      <div class="ui text container">
        <empty-state
          namesScreen
          picture="people"
          title="{{ 'Nu s-a găsit doctorul cu identificatorul' | i18n }}: {{ virtualPracticeUsername() }}"
        >
          <p>
            {{
              'Poate că doctorul și-a schimbat linkul. Îl poți căuta după nume în lista de doctori.' | i18n
            }}
          </p>
          <a class="ui primary button" routerLink="/doctors/overview">{{ 'Caută doctorul' | i18n }}</a>
        </empty-state>
      </div>
    } @else if (search.hasFailed()) {
      <load-failure (retry)="search.reload()" />
    } @else {
      <awaited-doctor [isCentred]="screen() !== 'computer'" />
    }
  `,
  styles: `
    @media (min-width: 992px) {
      doctor-profile,
      awaited-doctor {
        display: block;
        width: min(100% - 2rem, var(--page-width));
        margin: 0 auto;
      }
    }
  `,
  imports: [AwaitedDoctor, EmptyState, LoadFailure, RouterLink, TranslatePipe, DoctorProfileComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class VirtualPracticeComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly keepSource = sourceKeeper();
  protected readonly screen = inject(BreakpointService).screen;

  readonly virtualPracticeUsername = input.required<string>();
  /** Emits the id of the practice's doctor, or null if no doctor was found. */
  readonly onDoctorIdLoad = output<string | null>();

  protected readonly search = methodResource('getDoctorIdByVirtualPracticeUsername', () => [
    this.virtualPracticeUsername(),
  ]);
  /**
   * Keep null and undefined apart: null shows the not-found message, while undefined leads to the
   * failure or loading view.
   */
  protected readonly doctorId = this.search.value;

  /**
   * The effects are separate so that each reruns only for the signals it reads itself.
   */
  constructor() {
    const helpers = inject(HelpersService);
    effect(() => {
      // The doctor's page sets its own title.
      if (this.doctorId()) return;
      // Reached both during the search and when no doctor was found, so the page has a general
      // title in the meantime.
      helpers.setMetaTags(
        'Cabinet virtual | Kelvora',
        'Poți contacta direct doctorul tău cu ajutorul Cabinetului virtual',
      );
    });
    // Doesn't wait for the search, so visits with an unknown user name are tracked too. A change
    // of user name counts as a new visit.
    effect(() => {
      this.analytics.segmentTrack('Virtual Practice', {
        virtualPracticeUsername: this.virtualPracticeUsername(),
      });
    });
    effect(() => {
      const doctorId = this.doctorId();
      // A plain truthiness check would swallow null, which the parent needs in order to learn that
      // the search found nobody.
      if (doctorId !== undefined) this.onDoctorIdLoad.emit(doctorId);
    });
    effect(() => {
      const doctorId = this.doctorId();
      if (!doctorId) return;
      // Reading `userId` makes this effect depend on it, so a visitor who signs in while on the
      // page gets the doctor saved then.
      if (this.accounts.userId()) this.connection.callUnlessImpersonating('saveMyDoctor', doctorId);
      this.saveSource();
    });
  }

  /**
   * Adds this practice to the comma-separated list of sources, keeping the earlier ones and their
   * order. For the user name `ana.maria.pop` the tag is `cv-anamaria.pop`.
   */
  private saveSource(): void {
    const stored = safeLocalStorage.get(SOURCE);
    const sources = stored ? stored.split(',') : [];
    // Remove only the first dot, because the stored tags have this format.
    const tag = `cv-${this.virtualPracticeUsername().replace('.', '')}`;
    // The effect can run more than once for the same practice, for instance after signing in, and
    // this keeps the tag from being added twice.
    if (sources.includes(tag)) return;
    this.keepSource([...sources, tag].join(','));
  }
}
