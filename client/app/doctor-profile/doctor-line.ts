/*
 * Renders a doctor as one row with portrait, name and a muted list of details, followed by
 * whatever content the parent projects into it. The `parts` input selects the profile fields for
 * that list, which `details` collects and the template translates one by one and marks with their
 * language.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { LanguageOfPipe } from '@app/pipes/language-of.pipe';
import type { User } from '@model/records/user';
import { DoctorPortrait } from '@app/kit/doctor-portrait';

/**
 * The order matters: details appear in the order of this list, not in that of the profile.
 */
export type DoctorParts = readonly ('category' | 'titleCategory' | 'supraCategory' | 'about')[];
export const ALL_PARTS: DoctorParts = ['category', 'titleCategory', 'supraCategory', 'about'];

@Component({
  selector: 'doctor-line',
  template: `
    <doctor-portrait size="40" [picture]="doctor().doctorProfile?.profilePicture" />
    <span>
      <b>{{ doctor() | displayName }}</b>
      <span class="muted">
        @for (detail of details(); track $index) {
          <span [attr.lang]="detail | languageOf">{{ detail | i18n }}</span>{{ $last ? '' : ', ' }}
        }
      </span>
      <ng-content />
    </span>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      gap: 0.75rem;
      align-items: center;
      min-width: 0;
      text-align: left;
    }
    span {
      display: grid;
      min-width: 0;
    }
    .muted > span {
      display: inline;
    }
    .muted {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
      overflow-wrap: anywhere;
      white-space: normal;
    }
  `,
  imports: [DisplayNamePipe, DoctorPortrait, LanguageOfPipe, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorLine {
  readonly doctor = input.required<User>();
  readonly parts = input<DoctorParts>(ALL_PARTS);

  protected readonly details = computed(() => {
    const { doctorProfile } = this.doctor();
    // An empty or missing field becomes an empty array, which `flatMap` drops, so no stray comma
    // appears. With a category and an "about" text but no titles, four parts give two details.
    return this.parts().flatMap((part) => doctorProfile?.[part] || []);
  });
}
