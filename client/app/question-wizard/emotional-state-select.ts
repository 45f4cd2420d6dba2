/*
 * Offers a fixed list of moods in a select element bound to a control that the parent owns. The
 * control holds the id of the chosen mood, or null if there is none.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { EmotionalStates } from '@model/tables/emotional-states';

@Component({
  selector: 'emotional-state',
  template: `
    <form-field [label]="'Stare emoțională (opțional)' | i18n">
      <select [formControl]="control()">
        <option [ngValue]="null">{{ 'Stare emoțională' | i18n }}</option>
        @for (mood of emotionalStates; track mood.id) {
          <option [ngValue]="mood.id">{{ mood.state | i18n }}</option>
        }
      </select>
    </form-field>
  `,
  styleUrl: './question-fields.css',
  imports: [FormField, ReactiveFormsModule, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EmotionalStateSelect {
  /**
   * The options use `ngValue`, which keeps the type: an id of 3 arrives as the number 3, and the
   * first option as null. A plain `value` would give strings.
   */
  readonly control = input.required<FormControl<number | null>>();

  protected readonly emotionalStates = EmotionalStates;
}
