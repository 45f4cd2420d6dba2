/*
 * Fills the shared `PseudoDoctorPane` with the texts and the response time of `autoDoctor`. The
 * pane does the asking; this component only supplies inputs, and hands it the explanation
 * component through the `#howItWorks` reference. As `wizardQuery` isn't set, the pane's null
 * applies and opening the form clears the query parameters.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { HowItWorksComponent } from '@app/how-it-works/how-it-works';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { DEFAULT_AUTO_RESPONSE_TIME_HOURS } from '@model/tables/limits';
import { autoDoctor } from '@model/tables/pseudo-doctors';
import { PseudoDoctorPane } from './pseudo-doctor-pane';

/** The page for patients who don't know which specialty to ask. */
@Component({
  selector: 'doctor-auto',
  template: `
    <pseudo-doctor-pane
      [doctor]="doctor"
      [subtitle]="'Te ajutăm să ajungi la specialitatea de care ai nevoie' | i18n"
      [askLabel]="'Scrie întrebare' | i18n"
      [responseTime]="(responseTime | i18n) + ' ' + ('(estimat)' | i18n)"
      [question]="'Cum se alege doctorul' | i18n"
      [howItWorks]="howItWorks"
    >
      <p>
        {{
          'Dacă nu ești sigur ce specialitate sau doctor să alegi pentru întrebarea ta, selectează această opțiune.'
            | i18n
        }}
      </p>
      <p>{{ 'Kelvora îți va trimite întrebarea către doctorul potrivit.' | i18n }}</p>
    </pseudo-doctor-pane>
    <how-it-works #howItWorks [selectedDoctor]="doctor._id" />
  `,
  imports: [TranslatePipe, HowItWorksComponent, PseudoDoctorPane],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorAutoComponent {
  protected readonly doctor = autoDoctor;
  /**
   * Translated by itself before the translated "(estimat)" is appended.
   */
  protected readonly responseTime = DEFAULT_AUTO_RESPONSE_TIME_HOURS;
}
