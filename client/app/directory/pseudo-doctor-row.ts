/*
 * Shows a pseudo-doctor as a row, in the styles of `doctor-row.css`. The first name and the
 * description go through the `i18n` pipe, as they are texts to translate and not a person's data.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { DoctorProfile } from '@model/records/doctor-profile';

@Component({
  selector: 'pseudo-doctor-row',
  template: `
    <doctor-portrait size="64" [picture]="profile().profilePicture" />
    <div>
      <strong>
        @if (responseTime()) {
          <span class="status"></span>
        }
        {{ profile().firstName | i18n }}
      </strong>
      <span class="muted">{{ profile().about | i18n }}</span>
      @if (responseTime()) {
        <span><i class="clock icon" aria-hidden="true"></i> {{ responseTime() | i18n }}</span>
      }
    </div>
  `,
  styleUrl: './doctor-row.css',
  imports: [TranslatePipe, DoctorPortrait],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PseudoDoctorRow {
  readonly profile = input.required<DoctorProfile>();
  /**
   * If null, undefined or empty, both the status mark and the line with the clock disappear.
   */
  readonly responseTime = input<string | null>();
}
