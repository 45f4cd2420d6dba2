/*
 * Edits one repeated section of the doctor's career, such as education, as a list of small form
 * groups. The list description supplies the headings, fields and messages, while the form array
 * holds the values, so the two inputs must describe the same section. Adding and removing change
 * the parent's array directly, and there is no output to listen to.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormArray, ReactiveFormsModule } from '@angular/forms';
import { FormField } from '@app/kit/form/form-field';
import { partsOf } from '@app/kit/form/form-value';
import type { EntryList } from './career-lists';
import { CareerEntry, careerEntry } from './profile-form';

/**
 * Rows are tracked by their form group, so removing one from the middle keeps the inputs of the
 * others. The delete button is hidden for the last entry if the list keeps one: two entries show
 * two buttons, one entry shows none. Each field name must exist as a control in the group, or
 * Angular can't bind the input.
 */
@Component({
  selector: 'career-entries',
  template: `
    <h2>{{ list().heading }}</h2>
    @for (entry of rows(); track entry) {
      <div
        class="entry"
        role="group"
        [attr.aria-label]="list().heading + ' ' + ($index + 1)"
        [formGroup]="entry"
      >
        @if (!list().keepsOne || entries().length > 1) {
          <button type="button" class="plain-button link" title="Șterge" (click)="remove($index)">
            <i class="remove icon" aria-hidden="true"></i>
            Șterge
          </button>
        }
        @for (field of list().fields; track field.name) {
          <form-field
            errorsAtOnce
            [label]="field.label"
            [placeholder]="field.placeholder"
            [errors]="{ wholeNumber: field.error ?? '', pattern: field.error ?? '' }"
          >
            <input [formControlName]="field.name" [attr.maxlength]="field.most" />
          </form-field>
        }
      </div>
    }
    <button type="button" class="ui button" (click)="add()">
      <i class="plus icon" aria-hidden="true"></i>
      {{ list().add }}
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    h2 {
      margin-top: 0;
    }
    .entry {
      position: relative;
      margin-bottom: 1.5rem;
      padding-bottom: 1.5rem;
      border-bottom: 1px solid var(--line);
    }
    .entry > .link {
      position: absolute;
      top: -0.75rem;
      right: 0;
    }
  `,
  imports: [ReactiveFormsModule, FormField],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CareerEntries {
  readonly list = input.required<EntryList>();
  readonly entries = input.required<FormArray<CareerEntry>>();

  protected readonly rows = partsOf(this.entries);

  protected add(): void {
    // The new group is built from the same list description that the template uses for its inputs.
    this.entries().push(careerEntry(this.list()));
    // Changing a form array in code doesn't mark it as dirty. The mark also reaches the parent
    // form, which the profile page uses to detect unsaved changes.
    this.entries().markAsDirty();
  }

  protected remove(index: number): void {
    // Doesn't check whether one entry must remain; the template ensures that by hiding the button.
    this.entries().removeAt(index);
    this.entries().markAsDirty();
  }
}
