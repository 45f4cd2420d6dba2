/*
 * Shows one list of a doctor's career, such as jobs or studies, under a heading, and reveals it in
 * batches. The parent supplies the entries and the limit, and each request for more raises that
 * limit by one batch. Without entries nothing is drawn, not even the heading.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { LanguageOfPipe } from '@app/pipes/language-of.pipe';
import { CAREER_BATCH, CareerEntry } from './career';
import { ProfileSection } from './profile-section';
import { ShowMore } from './show-more';

/**
 * An empty end year means that the entry is ongoing: ['2015', ''] is shown as 2015 - prezent,
 * translated. An entry without title, lines and years leaves an empty list item, which the styles
 * hide so that it adds no gap.
 */
@Component({
  selector: 'career-section',
  template: `
    @if (entries().length) {
      <profile-section [heading]="heading()">
        <ul>
          @for (entry of entries().slice(0, limit()); track $index) {
            <li>
              @if (entry.title) {
                <h3 [attr.lang]="entry.title | languageOf">
                  @if (titleIcon()) {
                    <i class="{{ titleIcon() }} icon" aria-hidden="true"></i>
                  }
                  {{ entry.title | i18n }}
                </h3>
              }
              @for (line of entry.lines; track $index) {
                @if (line) {
                  <p [attr.lang]="line | languageOf">
                    @if (lineIcon()) {
                      <i class="{{ lineIcon() }} icon" aria-hidden="true"></i>
                    }
                    {{ line | i18n }}
                  </p>
                }
              }
              @if (entry.years; as years) {
                <p>{{ years[0] }} - {{ years[1] || 'prezent' | i18n }}</p>
              }
            </li>
          }
        </ul>
        <show-more [hidden]="entries().length - limit()" (more)="showMore()" />
      </profile-section>
    }
  `,
  styles: `
    ul {
      display: grid;
      gap: 0.75rem;
      margin: 0;
      padding: 0;
      list-style: none;
    }
    li:empty {
      display: none;
    }
    h3 {
      margin: 0;
      overflow-wrap: anywhere;
    }
    p {
      margin: 0;
      color: var(--muted);
      overflow-wrap: anywhere;
    }
    .icon {
      color: var(--muted);
    }
  `,
  imports: [LanguageOfPipe, TranslatePipe, ProfileSection, ShowMore],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CareerSection {
  readonly heading = input.required<string>();
  readonly entries = input.required<readonly CareerEntry[]>();
  /**
   * A model, so that the parent can bind it both ways and keep the number of visible entries. With
   * 7 entries and a limit of 3, show-more is told that 4 are hidden.
   */
  readonly limit = model.required<number>();
  readonly titleIcon = input<string>();
  readonly lineIcon = input<string>();

  /**
   * The limit may exceed the number of entries, because slice() stops at the end of the list.
   */
  protected showMore(): void {
    this.limit.update((limit) => limit + CAREER_BATCH);
  }
}
