/*
 * Shows a doctor's availability as a small coloured marker whose tooltip puts the same status into
 * words. Outside a practice page the colour is the status stored in the profile; on a practice
 * page it is worked out from whether the doctor takes questions there. Nothing is drawn while the
 * status is empty.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { DoctorProfileStatusTextPipe } from '@app/pipes/doctor-profile-status-text.pipe';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { takesQuestions } from '@model/rules/question-doctors';

/**
 * The status doubles as a CSS class, so a value without a matching rule below leaves the marker
 * without a background. The `free` class turns the dot into a pill wide enough for its text, and a
 * red pill uses a different red than a red dot.
 */
@Component({
  selector: 'doctor-status',
  template: `
    @if (status(); as status) {
      <span
        kvPosition="right center"
        [kvTooltip]="{ status } | doctorProfileStatusText | i18n"
        [class]="status"
        [class.free]="isFree()"
        >{{ isFree() ? ('Gratuit' | i18n) : '' }}</span
      >
    }
  `,
  styles: `
    span {
      display: inline-block;
      width: 0.8rem;
      height: 0.8rem;
      border-radius: 1rem;
    }
    .free {
      width: auto;
      height: auto;
      padding: 0.1rem 0.7rem;
      color: #fff;
      font-size: var(--text-small);
      font-weight: 600;
      vertical-align: middle;
    }
    .green {
      background: var(--success);
    }
    .orange {
      background: var(--warning);
    }
    .red {
      background: var(--danger);
    }
    .red:not(.free) {
      background: var(--unavailable);
    }
  `,
  imports: [TranslatePipe, KvTooltipDirective, DoctorProfileStatusTextPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorStatus {
  readonly profile = input.required<DoctorProfile>();
  readonly isPractice = input.required<boolean>();

  protected readonly status = computed(() => {
    if (!this.isPractice()) return this.profile().status;
    return takesQuestions(this.profile(), true) ? 'green' : 'red';
  });
  /**
   * On a practice page this is false even if the profile has free answers, so the marker stays a
   * plain dot there.
   */
  protected readonly isFree = computed(() => !this.isPractice() && !!this.profile().freeAnswer);
}
