/*
 * Lists medical tests with a label for each way in which they are interpreted. It draws two lists
 * one after the other: the tests themselves, then blank rows that hold space for tests still to
 * come. The component doesn't load or compare anything, so the parent decides when the blank rows
 * go away.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import type { DoctorMedicalTest } from '@model/records/doctor-profile';
import type { OfferedTest } from '@model/rules/offered-tests';
import { ProfileSection } from './profile-section';

/**
 * The blank rows copy the structure of a real row, with a non-breaking space for the name and the
 * same minimum height for the labels, so that the page shifts less when the tests arrive. They are
 * hidden from screen readers and tracked by position, because nothing in them differs.
 */
@Component({
  selector: 'interpreted-tests',
  template: `
    <profile-section [heading]="'Interpretare analize' | i18n">
      <ul>
        @for (offered of tests(); track offered.test._id) {
          <li>
            <b>{{ offered.test.name | bilingual }}</b>
            <span>
              @for (interpretation of offered.interpretations; track interpretation._id) {
                <span class="ui basic circular label">
                  @if (interpretation.icon) {
                    <i class="{{ interpretation.icon }}" aria-hidden="true"></i>
                  }
                  {{ interpretation.name | bilingual }}
                </span>
              }
            </span>
          </li>
        }
        @for (test of awaited(); track $index) {
          <li aria-hidden="true"><b>&nbsp;</b><span></span></li>
        }
      </ul>
    </profile-section>
  `,
  styles: `
    ul {
      display: grid;
      gap: 0.75rem;
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li > span {
      display: flex;
      flex-wrap: wrap;
      gap: 0.35rem;
      min-height: 2rem;
      margin-top: 0.25rem;
    }
    .label {
      margin: 0;
      padding-inline: 0.5em;
    }
    .label > .icon {
      margin-right: 0.25em;
    }
  `,
  imports: [TranslatePipe, BilingualPipe, ProfileSection],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InterpretedTests {
  /**
   * Test ids must be unique in this list, as the rows are tracked by them.
   */
  readonly tests = input.required<readonly OfferedTest[]>();
  /** Each entry reserves a row while `tests` are loading. */
  readonly awaited = input.required<readonly DoctorMedicalTest[]>();
}
