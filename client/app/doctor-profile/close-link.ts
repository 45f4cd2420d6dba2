/*
 * Renders the link from a doctor's page to the overview of doctors, either as a cross in the
 * corner or as a back link above the page. The `inCorner` input picks the icon and the label and,
 * through a class on the host, the styles.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/**
 * Merging keeps the other query parameters of the current URL, while the null values remove `free`
 * and `myDoctor`. The cross has no visible text, so it gets an `aria-label`; for the back link,
 * null leaves the attribute out.
 */
@Component({
  selector: 'close-link',
  template: `
    <a
      [class.way-back]="!inCorner()"
      routerLink="/doctors/overview"
      queryParamsHandling="merge"
      [queryParams]="{ free: null, myDoctor: null }"
      [attr.aria-label]="inCorner() ? ('Închide' | i18n) : null"
    >
      @if (inCorner()) {
        <i class="large close icon" aria-hidden="true"></i>
      } @else {
        <i class="arrow left icon" aria-hidden="true"></i> {{ 'Înapoi' | i18n }}
      }
    </a>
  `,
  styles: `
    :host {
      display: block;
    }
    :host(:not(.in-corner)) {
      margin: -1em calc(0px - var(--gap)) 1em;
      padding: 0 var(--gap);
      border-bottom: 1px solid var(--line);
    }
    :host(.in-corner) {
      position: absolute;
      top: 0.75rem;
      right: 0.75rem;
      z-index: 1;
    }
    :host(.in-corner) > a {
      display: grid;
      place-content: center;
      width: var(--touch);
      height: var(--touch);
      border-radius: 50%;
      color: var(--muted);
    }
    :host(.in-corner) .icon {
      margin: 0;
    }
  `,
  host: { class: 'not-printed', '[class.in-corner]': 'inCorner()' },
  imports: [RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CloseLink {
  /** True for a cross in the page's corner, false for a back link at the top. */
  readonly inCorner = input.required<boolean>();
}
