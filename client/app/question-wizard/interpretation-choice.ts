/*
 * Shows the list from which the patient picks the type of a test or of medical imaging, for either
 * kind of row. The options come from the current offer for the row's kind, and the choice is
 * written straight to the row's form control. A choice that is no longer offered stays visible
 * with an error, so that the patient can replace it. Each change by the patient clears the details
 * that belonged to the former type.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import type { MedicalImagisticRow, MedicalTestRow } from './interpretation-rows';
import { isSameTest, QuestionInterpretations } from './question-interpretations';
import { WizardContext } from './wizard-context';

@Component({
  selector: 'interpretation-choice',
  template: `
    @let chosen = row().type();
    <form-field [label]="label()">
      <select [formControl]="row().choice" [compareWith]="isSameTest" (change)="change()">
        <option [ngValue]="null">{{ examples() }}</option>
        @for (test of offer(); track test.interpretation._id) {
          <option [ngValue]="test">{{ includesExtras() ? (test.name | bilingual) : test.fullName }}</option>
        }
        @if (isGone()) {
          <option [ngValue]="chosen">
            {{ includesExtras() ? (chosen!.name | bilingual) : chosen!.fullName }}
          </option>
        }
      </select>
    </form-field>
    @if (isGone()) {
      <p class="field-error" role="alert">
        {{ 'Doctorul nu mai face această interpretare. Alege alta sau șterge-o.' | i18n }}
      </p>
    }
  `,
  styleUrl: './interpretation-row.css',
  imports: [BilingualPipe, FormField, ReactiveFormsModule, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InterpretationChoice {
  private readonly analytics = inject(AnalyticsService);
  private readonly interpretations = inject(QuestionInterpretations);

  /**
   * Both kinds of row have the members used here: of, choice, type and clearDetails.
   */
  readonly row = input.required<MedicalTestRow | MedicalImagisticRow>();
  readonly index = input.required<number>();
  readonly label = input.required<string>();
  readonly examples = input.required<string>();

  protected readonly includesExtras = inject(WizardContext).includesExtras;
  /**
   * The select compares options with it instead of by identity. A choice that came from a draft is
   * another object than the one offered, and would otherwise match no option.
   */
  protected readonly isSameTest = isSameTest;
  /**
   * The kind of the row picks the signal to read, hence the second call.
   */
  protected readonly offer = computed(() => this.interpretations.offers[this.row().of]());
  /**
   * Adds an extra option for the chosen test, because the offer has none for it and the select
   * would otherwise look empty.
   */
  protected readonly isGone = computed(() => !this.interpretations.isOffered(this.row().type()));

  /**
   * Clearing comes before the check for a choice, so going back to the empty option drops the
   * details too, but logs nothing. A missing Romanian price is logged as 0.
   */
  protected change(): void {
    const row = this.row();
    row.clearDetails();
    const chosen = row.type();
    if (!chosen) return;
    const { name, interpretation } = chosen;
    const type = name.ro.toLowerCase();
    const interpretationType = interpretation.name?.ro.toLowerCase();
    this.analytics.log(
      row.of === 'tests' ? 'ChangeMedicalTestType' : 'ChangeMedicalImagisticType',
      analyticsAction`{ item: ${this.index() + 1}, type: ${{ type }}, interpretationType: ${{ interpretationType }}, price: ${interpretation.price?.ro ?? 0} }`,
    );
  }
}
