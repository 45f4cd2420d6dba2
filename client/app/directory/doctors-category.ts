/*
 * Previews a specialty's doctors as a short line of portraits, followed by the number of those
 * that don't fit. The screen width sets the number of places, which limits the portraits, reaches
 * the stylesheet as `--places`, and decides on which side the last tooltip opens.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { DoctorProfileStatusTextPipe } from '@app/pipes/doctor-profile-status-text.pipe';
import type { PreviewedDoctor } from '@model/contract/directory';
import { COMPACT_DOCTORS_LIST_MOBILE_LIMIT, COMPACT_DOCTORS_LIST_TABLET_LIMIT } from '@model/tables/limits';

@Component({
  selector: 'doctors-category',
  template: `
    @for (doctor of shown(); track doctor._id) {
      <span class="doctor">
        @if (doctor.doctorProfile.profilePicture; as picture) {
          <doctor-portrait size="64" [picture]="picture" />
        }
        @if (doctor.doctorProfile.status; as status) {
          <span
            class="status"
            [class.red]="status === 'red'"
            [kvTooltip]="doctor.doctorProfile | doctorProfileStatusText | i18n"
            [kvPosition]="$index === places() - 1 ? 'left center' : 'right center'"
          ></span>
        }
      </span>
    }
    @if (further() > 0) {
      <span class="further">+ {{ further() }}</span>
    }
  `,
  styleUrl: './doctors-category.css',
  host: { '[style.--places]': 'places()' },
  imports: [TranslatePipe, KvTooltipDirective, DoctorProfileStatusTextPipe, DoctorPortrait],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorsCategoryComponent {
  private readonly isTablet = inject(BreakpointService).isTablet;

  readonly doctors = input.required<readonly PreviewedDoctor[]>();
  readonly numberOfDoctors = input<number>();

  /**
   * Follows the window, unlike the number of previews that the store requests. After a phone is
   * turned, there may be fewer doctors than places.
   */
  protected readonly places = computed(() =>
    this.isTablet() ? COMPACT_DOCTORS_LIST_TABLET_LIMIT : COMPACT_DOCTORS_LIST_MOBILE_LIMIT,
  );
  protected readonly shown = computed(() => this.doctors().slice(0, this.places()));
  /**
   * With 40 doctors and 6 portraits, this is 34. If the total is missing or 0, the received
   * doctors are counted instead, so the result is never negative in that case.
   */
  protected readonly further = computed(
    () => (this.numberOfDoctors() || this.doctors().length) - this.shown().length,
  );
}
