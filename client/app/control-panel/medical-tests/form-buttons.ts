/*
 * The pair of buttons at the end of the catalogue's forms. Cancel closes the form through the
 * store and has the type `button`, so it submits nothing. Save has no type, which makes it submit
 * the form around it.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { BusyDirective } from '@app/kit/busy';
import { CatalogueStore } from './catalogue-store';

@Component({
  selector: 'form-buttons',
  template: `
    <button type="button" class="ui button" (click)="store.openForm.set(undefined)">
      <i class="close icon" aria-hidden="true"></i>
      Anulează
    </button>
    <button class="ui primary button" [busy]="isSaving()">
      <i class="check icon" aria-hidden="true"></i>
      Salvează
    </button>
  `,
  host: { class: 'form-actions' },
  imports: [BusyDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FormButtons {
  protected readonly store = inject(CatalogueStore);
  readonly isSaving = input.required<boolean>();
}
