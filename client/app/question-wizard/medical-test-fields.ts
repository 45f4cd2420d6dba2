/*
 * Edits one medical test of the question: the kind of test, its subtype and the files of its
 * report. The parent hands in the row, and the controls write straight into that row's form and
 * uploads, so the component has no outputs and keeps no copy. The subtype options come from the
 * chosen type, and the report section appears only once there is a type. A missing report is shown
 * as an error only after `wasSubmitted` turns true.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { FormField } from '@app/kit/form/form-field';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import { InterpretationChoice } from './interpretation-choice';
import type { MedicalTestRow } from './interpretation-rows';
import { isSameRecord, QuestionInterpretations } from './question-interpretations';
import { ReportPicker } from './report-picker';
import { WizardContext } from './wizard-context';

@Component({
  selector: 'medical-test',
  template: `
    <interpretation-choice
      [row]="row()"
      [index]="index()"
      [label]="'Tipul investigației medicale' | i18n"
      [examples]="'Ecografie, RMN, CT, Mamografie etc.' | i18n"
    />
    <div class="ui divider"></div>
    <form-field [label]="'Specificul investigației medicale' | i18n">
      <select
        [formControl]="row().form.controls.medicalTestSubtype"
        [compareWith]="isSameRecord"
        (change)="trackSubtype()"
      >
        <option [ngValue]="null" disabled>{{ 'Coloană, Craniu, Picior, Abdomen etc.' | i18n }}</option>
        @for (subtype of row().type()?.subtypes; track subtype._id) {
          <option [ngValue]="subtype">{{ subtype.name | bilingual }}</option>
        }
      </select>
    </form-field>
    @if (row().type()) {
      <div class="ui divider"></div>
      <div class="reports">
        <p>{{ 'Încarcă fișierele raportului medical în format PNG / JPG / PDF' | i18n }}</p>
        @if (isFreeWithImages()) {
          <p class="muted">
            {{
              'Trimiți și imaginile? Încarcă raportul la „Adaugă imagistică medicală”, unde este gratuit.'
                | i18n
            }}
          </p>
        }
        <report-picker kind="medical report" [index]="index()" [uploads]="row().reports" />
        @if (wasSubmitted() && row().reports.isEmpty()) {
          <p class="field-error">
            {{ 'Trebuie să încarci cel puțin un fișier!' | i18n }}
            @if (isFreeWithImages()) {
              {{ 'Dacă raportul este deja la imagistică, apasă „Șterge analiză”.' | i18n }}
            }
          </p>
        }
      </div>
    }
  `,
  styleUrl: './interpretation-row.css',
  imports: [BilingualPipe, FormField, InterpretationChoice, ReactiveFormsModule, ReportPicker, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MedicalTestFields {
  private readonly analytics = inject(AnalyticsService);
  private readonly context = inject(WizardContext);
  private readonly interpretations = inject(QuestionInterpretations);
  /**
   * Templates can reach only class members, so the imported function is exposed here for
   * `compareWith`. It compares by `_id`, which keeps a subtype selected when the options hold
   * another object for the same record.
   */
  protected readonly isSameRecord = isSameRecord;

  readonly row = input.required<MedicalTestRow>();
  /**
   * Counts from zero, while analytics counts from one: the row with index 0 is logged as item 1.
   */
  readonly index = input.required<number>();
  readonly wasSubmitted = input.required<boolean>();

  /** True if the report costs nothing when the patient adds it to the images of the same test. */
  protected readonly isFreeWithImages = computed(
    () =>
      !this.context.includesExtras() &&
      this.interpretations.takesImaging() &&
      this.interpretations.offers.imaging().some(({ name }) => name.ro === this.row().type()?.name.ro),
  );

  /**
   * Reads the subtype from the row's form rather than from the DOM event, and changes nothing
   * itself.
   */
  protected trackSubtype(): void {
    // Stays undefined when no subtype is chosen or the subtype has no name. The Romanian name is
    // used whatever the interface language, so one subtype is logged under one name.
    const subtype = this.row().value().medicalTestSubtype?.name?.ro.toLowerCase();
    this.analytics.log(
      'ChangeMedicalTestSubtype',
      analyticsAction`{ item: ${this.index() + 1}, subtype: ${{ subtype }} }`,
    );
  }
}
