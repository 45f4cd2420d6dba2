import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/** Heads a screen that another one leads to: the way back, and what the screen is called. */
@Component({
  selector: 'back-bar',
  template: `
    <a class="back" [routerLink]="link()">
      <i class="arrow left icon" aria-hidden="true"></i>
      {{ 'Înapoi' | i18n }}
    </a>
    <h1>{{ title() }}</h1>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 1rem;
      margin-bottom: 1rem;
      padding: 0 1rem;
      border-bottom: 1px solid var(--line);
      background: var(--surface);
    }
    .back:not([href]) {
      color: var(--muted);
    }
    .back {
      display: flex;
      align-items: center;
      gap: 0.25rem;
      min-height: 3.25rem;
    }
    h1 {
      margin: 0;
      font-size: 1.1rem;
      text-align: right;
    }
  `,
  imports: [RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class BackBar {
  /** Null while the user has something to finish here first. */
  readonly link = input.required<string | null>();
  /** Translated already. */
  readonly title = input.required<string>();
}
