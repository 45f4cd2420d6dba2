/*
 * Shows a static error page with a link back to the start page. As a default export, the component
 * can be lazy-loaded by a route without naming the class. Its Romanian texts are passed to the
 * `i18n` pipe as keys.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';

@Component({
  selector: 'not-found',
  template: `
    <div class="ui text container">
      <div class="ui center aligned segment">
        <h1>{{ 'Pagină invalidă' | i18n }}</h1>
        <div class="ui divider"></div>
        <p>{{ 'Ne pare rău, pagina pe care o căutați nu a fost găsită.' | i18n }}</p>
        <p>{{ 'Vă rugăm să verificați adresa URL și să încercați din nou.' | i18n }}</p>
        <a routerLink="/" class="ui primary button">{{ 'Înapoi la Pagina Principală' | i18n }}</a>
      </div>
    </div>
  `,
  styles: `
    .segment {
      padding: 1.5em;
    }
  `,
  imports: [RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class NotFoundComponent {}
