import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/**
 * Stands in a `@defer` block's `@error`: the code could not be had, since the network is gone or the server has a
 * newer build of the client. The block never asks again, but a new page does.
 */
@Component({
  selector: 'not-loaded',
  template: `
    <p>{{ 'Pagina nu a putut fi încărcată. Verifică conexiunea la internet.' | i18n }}</p>
    <button type="button" class="ui button" (click)="reload()">{{ 'Încearcă din nou' | i18n }}</button>
  `,
  styles: `
    :host {
      display: block;
      padding: 1.5rem 1rem;
      text-align: center;
    }
  `,
  host: { role: 'alert' },
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NotLoaded {
  protected reload(): void {
    location.reload();
  }
}
