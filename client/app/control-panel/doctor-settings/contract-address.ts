/*
 * Draws the address fields of a contract form under a heading. The parent owns the form group and
 * passes it in, so whatever is typed lands directly in the parent's form and no event is needed.
 * Content marked with `above` appears over the heading, other content between the heading and the
 * fields.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormGroup, ReactiveFormsModule } from '@angular/forms';
import { FormField } from '@app/kit/form/form-field';

@Component({
  selector: 'contract-address',
  template: `
    <ng-content select="[above]" />
    <h3>Adresa</h3>
    <ng-content />
    <div [formGroup]="address()">
      <div class="two fields">
        <form-field label="Localitate sediu" [placeholder]="localityHint()">
          <input formControlName="locality" />
        </form-field>
        <form-field label="Strada"><input formControlName="street" /></form-field>
      </div>
      <div class="short">
        @for (field of shortFields; track field.name) {
          <form-field [label]="field.label"><input [formControlName]="field.name" /></form-field>
        }
      </div>
    </div>
  `,
  styles: `
    :host {
      display: block;
      margin: 1rem 0;
    }
    .short {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(6.5rem, 1fr));
      gap: 0.75rem;
    }
    .short > * {
      margin: 0;
    }
  `,
  imports: [FormField, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ContractAddressFields {
  /**
   * Must contain `locality`, `street` and the names in `shortFields`, because Angular throws an
   * error for a name without a control. Groups built from `getAddressValues` have exactly these.
   */
  readonly address = input.required<FormGroup>();
  readonly localityHint = input('Localitate');

  protected readonly shortFields = [
    { name: 'number', label: 'Numar' },
    { name: 'unit', label: 'Bloc' },
    { name: 'stair', label: 'Scara' },
    { name: 'floor', label: 'Etaj' },
    { name: 'apartment', label: 'Apartament' },
  ];
}
