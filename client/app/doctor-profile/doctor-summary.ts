/*
 * Lists a doctor's titles, specialties and years of experience as label and value pairs, with icon
 * links to the personal website and LinkedIn page. The text rows are computed from the profile and
 * lose their empty entries before the template sees them. Experience has its own block because it
 * goes through the years pipe instead of being translated. The links end up beside the heading,
 * since the section component picks them out by their class.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { LanguageOfPipe } from '@app/pipes/language-of.pipe';
import { shownTitle } from '@app/pipes/specialty-line.pipe';
import { WebAddressPipe } from '@app/pipes/web-address.pipe';
import { YearsPipe } from '@app/pipes/years.pipe';
import type { DoctorProfile } from '@model/records/doctor-profile';
import { getFullPrefixForDoctor } from '@model/rules/doctor-title';
import { ProfileSection } from './profile-section';

@Component({
  selector: 'doctor-summary',
  template: `
    <profile-section [heading]="'Sumar' | i18n">
      @if (profile().social?.personalWebsiteUrl | webAddress; as address) {
        <a
          class="icon-link"
          [href]="address"
          target="_blank"
          rel="noopener"
          [attr.aria-label]="'Site personal' | i18n"
        >
          <i class="globe icon" aria-hidden="true"></i>
        </a>
      }
      @if (profile().social?.linkedInUrl | webAddress; as address) {
        <a class="icon-link" [href]="address" target="_blank" rel="noopener" aria-label="LinkedIn">
          <i class="linkedin icon" aria-hidden="true"></i>
        </a>
      }
      <dl>
        @for (row of rows(); track row.label) {
          <dt>{{ row.label | i18n }}</dt>
          <dd [attr.lang]="row.value | languageOf">{{ row.value | i18n }}</dd>
        }
        @if (profile().summary?.experience; as years) {
          <dt>{{ 'Experiență' | i18n }}</dt>
          <dd>{{ years | years }}</dd>
        }
      </dl>
    </profile-section>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: minmax(min-content, 2fr) 3fr;
      gap: 0.5rem 1rem;
      margin: 0;
    }
    dt {
      color: var(--muted);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
    @media (max-width: 19em) {
      dl {
        display: block;
      }
      dd + dt {
        margin-top: 0.5rem;
      }
    }
    .icon-link {
      display: grid;
      place-content: center;
      width: var(--touch);
      height: var(--touch);
      margin: -0.6rem 0;
      color: var(--muted);
    }
    .icon-link > .icon {
      margin: 0;
    }
  `,
  imports: [LanguageOfPipe, TranslatePipe, WebAddressPipe, YearsPipe, ProfileSection],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorSummary {
  readonly profile = input.required<DoctorProfile>();

  /**
   * Labels and values are untranslated here; the template translates them. Since the template
   * tracks rows by label, the labels must stay distinct.
   */
  protected readonly rows = computed(() => {
    const profile = this.profile();
    // Empty values are dropped by the filter at the end, so a doctor with just a category gets one
    // row. The full prefix is asked for only when the profile has a `titlePrefix`; otherwise that
    // empty value itself removes the row.
    return [
      { label: 'Titlu academic', value: profile.titlePrefix && getFullPrefixForDoctor(profile) },
      { label: 'Titlu profesional', value: shownTitle(profile) },
      { label: 'Specializare', value: profile.category },
      { label: 'Supra-specializări', value: profile.supraCategory },
    ].filter(({ value }) => value);
  });
}
