/*
 * Shows an error message as an alert, with a button whose click emits `retry`. Content projected
 * by the parent replaces the translated default message, and the parent decides what a retry does.
 */
import { ChangeDetectionStrategy, Component, output } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

@Component({
  selector: 'load-failure',
  template: `
    <p role="alert">
      <ng-content>{{ 'Pagina nu a putut fi încărcată. Verifică conexiunea la internet.' | i18n }}</ng-content>
    </p>
    <button type="button" class="ui button" (click)="retry.emit()">{{ 'Încearcă din nou' | i18n }}</button>
  `,
  styles: `
    :host {
      display: block;
      padding: 1.5rem 1rem;
      text-align: center;
    }
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LoadFailure {
  readonly retry = output();
}
