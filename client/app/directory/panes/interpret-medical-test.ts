/*
 * Fills the shared `PseudoDoctorPane` for patients who want their medical tests interpreted.
 * Clicking the button runs the pane's own action, so login and role checks aren't repeated here.
 * The explanation component sits next to the pane and reaches it through the `#howItWorks`
 * reference.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { HowItWorksInterpretMedicalTestComponent } from '@app/how-it-works/how-it-works-interpret-medical-test';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { DEFAULT_LAB_TEST_RESPONSE_TIME_HOURS } from '@model/tables/limits';
import { interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';
import { PseudoDoctorPane } from './pseudo-doctor-pane';

@Component({
  selector: 'interpret-medical-test',
  template: `
    <pseudo-doctor-pane
      [doctor]="doctor"
      [subtitle]="'Te ajutăm să trimiți analizele către medicul potrivit' | i18n"
      [askLabel]="'Interpretează analize' | i18n"
      [responseTime]="(responseTime | i18n) + ' ' + ('(estimat)' | i18n)"
      [question]="'Cum poți să obții o interpretare de analize' | i18n"
      [howItWorks]="howItWorks"
    >
      <p>{{ 'Apasă butonul "Interpretează analize" de mai sus și urmează pașii.' | i18n }}</p>
      <p>{{ 'Kelvora îți va trimite analizele către doctorul potrivit.' | i18n }}</p>
    </pseudo-doctor-pane>
    <how-it-works-interpret-medical-test #howItWorks [selectedDoctor]="doctor._id" />
  `,
  imports: [TranslatePipe, HowItWorksInterpretMedicalTestComponent, PseudoDoctorPane],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class InterpretMedicalTestComponent {
  /**
   * Its `_id` also goes to the explanation as `selectedDoctor`, so both parts refer to the same
   * pseudo-doctor.
   */
  protected readonly doctor = interpretMedicalTestDoctor;
  /**
   * An estimate, which is why the template appends "(estimat)".
   */
  protected readonly responseTime = DEFAULT_LAB_TEST_RESPONSE_TIME_HOURS;
}
