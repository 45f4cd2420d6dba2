/*
 * Combines a checkbox with one upload section for each imaging row. The rows come from
 * `QuestionInterpretations` and the checkbox's control from `WizardStore`, so other parts of the
 * wizard see the same choices. Unchecking the option also clears the imaging data.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BilingualPipe } from '@app/pipes/bilingual.pipe';
import { ExtraCheckbox } from './extra-checkbox';
import { ImagingSource } from './imaging-source';
import { QuestionInterpretations } from './question-interpretations';
import { WizardStore } from './wizard-store';

/** Lets the patient send medical images again, free of charge. */
@Component({
  selector: 'clarified-imaging',
  template: `
    <extra-option
      [control]="store.form.controls.medicalImagisticsInterpretation"
      [name]="'Trimite imagistica din nou' | i18n"
      event="ToggleMedicalImagisticsInterpretation"
      (toggled)="toggle($event)"
    >
      @for (row of interpretations.imaging.list(); track row; let at = $index) {
        <section>
          <h2>{{ interpretations.resendableImaging()[at]?.medicalImagisticType | bilingual }}</h2>
          <imaging-source
            [row]="row"
            [index]="at"
            [wasSubmitted]="wasSubmitted() && store.lacksInterpretation()"
          />
        </section>
      }
    </extra-option>
  `,
  styleUrl: './extra-content.css',
  imports: [BilingualPipe, ExtraCheckbox, ImagingSource, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ClarifiedImaging {
  /**
   * The template matches `imaging.list()` and `resendableImaging()` by position: the row at index
   * 0 gets its heading from the entry at index 0. Both must keep the same order, or images appear
   * under the wrong type.
   */
  protected readonly interpretations = inject(QuestionInterpretations);
  protected readonly store = inject(WizardStore);

  /**
   * A row counts as submitted only if `store.lacksInterpretation()` is true as well.
   */
  readonly wasSubmitted = input.required<boolean>();

  protected toggle(isOn: boolean): void {
    // Only switching off needs a step here, because hiding the sections alone would keep their
    // data.
    if (!isOn) this.interpretations.imaging.clear();
  }
}
