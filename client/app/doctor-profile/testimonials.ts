/*
 * Shows patients' praise as quotations, each with a name and its age. Entries that aren't
 * `visibleToAll` may be in the list; they are skipped here, so the parent need not filter them.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FilterEmailPipe } from '@app/pipes/filter-email.pipe';
import { AgoPipe } from '@app/pipes/human-relative-time.pipe';
import type { PublicTestimonial } from '@model/contract/doctor-profile';

/**
 * A nickname left empty by the email filter is replaced with the translated word for anonymous.
 * `enchantedFeedbackText` takes precedence over the patient's own text, which is used when the
 * former is empty. The quotation is marked as Romanian whatever the interface language, and
 * `pre-line` keeps its line breaks.
 */
@Component({
  selector: 'testimonials',
  template: `
    @for (testimonial of testimonials(); track $index) {
      @if (testimonial.visibleToAll) {
        <figure>
          <figcaption>
            <b>{{ (testimonial.nickname | filterEmail) || ('anonim' | i18n) }}</b>
            <span class="muted">{{ testimonial.createdAt | ago }}</span>
          </figcaption>
          <blockquote lang="ro">
            {{ testimonial.enchantedFeedbackText || testimonial.userFeedbackText }}
          </blockquote>
        </figure>
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 1rem;
    }
    figure,
    blockquote {
      margin: 0;
    }
    figure {
      padding-left: 1rem;
      border-left: 3px solid var(--line);
    }
    blockquote {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
    figcaption {
      display: flex;
      flex-wrap: wrap;
      gap: 0 0.75rem;
      margin-bottom: 0.35rem;
    }
  `,
  imports: [TranslatePipe, FilterEmailPipe, AgoPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class Testimonials {
  /**
   * Shown in the order given. Entries are tracked by position, so their identity isn't kept if the
   * order changes.
   */
  readonly testimonials = input.required<readonly PublicTestimonial[]>();
}
