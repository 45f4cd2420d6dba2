/*
 * Draws the bar above an open conversation: a link back to the list, then the other party. The
 * role picks the branch: patients get the doctor's portrait, name and subtitle, doctors get the
 * patient's preview with animal details added, and other roles get nothing more. The question and
 * the doctor come in as inputs, while the state of the list comes from `DataService`, so that the
 * back link can reopen the same tab and search.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { Accounts } from '@app/data/accounts';
import { cachedForUser } from '@app/services/cached-for-user';
import { DataService } from '@app/services/data.service';
import type { UserPreview } from '@model/contract/conversations';
import type { Question } from '@model/records/question';
import { questionFilters } from '@model/tables/limits';
import { PatientPreview } from './patient-preview';

@Component({
  selector: 'conversation-header',
  host: { class: 'stays-in-sight' },
  template: `
    <header>
      <div class="ui text container">
        <a
          class="back not-printed"
          routerLink="/conversations"
          [queryParams]="{ filter: tab(), search: search() }"
          [attr.aria-label]="'Înapoi' | i18n"
        >
          <i class="arrow left icon" aria-hidden="true"></i>
        </a>
        @switch (role()) {
          @case ('patient') {
            @let profile = doctorPreview()?.doctorProfile;
            <doctor-portrait size="43" [picture]="profile?.profilePicture" />
            <div class="doctor">
              <a
                [routerLink]="doctorPreview() ? ['/doctors', doctorPreview()!._id] : null"
                [queryParams]="{ specialty: question().preference }"
              >
                {{ profile?.prefix | i18n }} {{ profile?.firstName | i18n }} {{ profile?.lastName | i18n }}
              </a>
              <span class="muted">{{ subtitle() }}</span>
            </div>
          }
          @case ('doctor') {
            @let animal = question().patientDetails?.veterinary;
            <patient-preview [question]="question()">
              @if (animal?.animalType; as kind) {
                <span><i class="paw icon" aria-hidden="true"></i> {{ kind }}</span>
              }
              @if (animal?.weight; as weight) {
                <span><i class="weight icon" aria-hidden="true"></i> {{ weight }} kg</span>
              }
            </patient-preview>
          }
        }
      </div>
    </header>
  `,
  styles: `
    :host {
      position: sticky;
      top: var(--menu-height);
      z-index: 3;
      display: block;
      margin-top: -1rem;
      border-bottom: 1px solid var(--line);
      background: color-mix(in srgb, var(--surface) 98%, transparent);
      backdrop-filter: blur(8px);
    }
    /* With very large text or in a low window, a sticky header would cover too much of the conversation. */
    @media (max-width: 19em), (max-height: 16rem) {
      :host {
        position: static;
      }
    }
    .ui.container {
      display: flex;
      gap: 0.5rem;
      align-items: center;
      min-height: 4.5rem;
      margin-block: 0;
      padding-block: 0.5rem;
    }
    .back {
      display: grid;
      flex: none;
      place-content: center;
      width: var(--touch);
      height: var(--touch);
      margin-left: calc((1.25rem - var(--touch)) / 2);
      font-size: 1.25rem;
    }
    .back > .icon {
      margin: 0;
    }
    .doctor {
      display: grid;
      flex: 1;
      min-width: 0;
      line-height: 1.4;
      overflow-wrap: anywhere;
    }
    .doctor > a {
      font-weight: 600;
    }
  `,
  imports: [RouterLink, TranslatePipe, DoctorPortrait, PatientPreview],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConversationHeaderComponent {
  readonly question = input.required<Question>();
  /**
   * The parent must bind this input, but the value may be undefined, for example while the doctor
   * is still loading.
   */
  readonly doctorPreview = input.required<UserPreview | undefined>();

  protected readonly role = inject(Accounts).role;
  private readonly translate = inject(TranslateService);
  /** True if the list of conversations has shown the patients' names. */
  private readonly showsName = cachedForUser('several-names', () => undefined);
  /**
   * The muted line under the doctor's name, used in the patient branch. With the specialty
   * "Cardiologie" and a nickname to show, both appear with a middle dot between them. Without a
   * nickname, the line is just "Cardiologie".
   */
  protected readonly subtitle = computed(() => {
    const specialty = this.translate.instant(this.doctorPreview()?.doctorProfile?.category);
    // The nickname is added only next to a specialty, so it never stands alone while the doctor is
    // unknown. `showsName` uses the same key as `hasSeveralNames` in the conversations list. Its
    // own function returns undefined here, so the answer has to come from what the list found out.
    const name = specialty && this.showsName() && this.question().patientDetails?.nickname;
    // `filter(Boolean)` removes a missing specialty or name, so no separator is left at either
    // end.
    return [specialty, name].filter(Boolean).join(' · ');
  });
  /**
   * Only the tab of answered questions needs a parameter in the back link. For DOCTOR_ASSIGNED,
   * `tab` is null, and the list then falls back to the first filter of the role, which for doctors
   * is that same tab. An empty search likewise becomes null and stays out of the URL.
   */
  private readonly list = inject(DataService).currentDataSource;
  /** The search text to restore when the user returns to the list of conversations. */
  protected readonly search = computed(() => this.list().prevSearch || null);
  /** The tab to open when the user returns to the list of conversations. Null for the default tab. */
  protected readonly tab = computed(() =>
    this.list().prevFilter === questionFilters.DOCTOR_ANSWERED ? questionFilters.DOCTOR_ANSWERED : null,
  );
}
