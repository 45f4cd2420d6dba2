import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/** Ends an order whose doctor has left, or may not answer any more. */
@Component({
  selector: 'doctor-unavailable',
  template: `
    <div class="ui info message" role="alert">
      <h2 class="header">
        <i class="exclamation triangle icon" aria-hidden="true"></i>
        {{ 'Doctorul nu mai este disponibil' | i18n }}
      </h2>
      <p>
        {{
          'Ne cerem scuze pentru inconveniența creată. Doctorul momentan este offline. Între timp puteți alege alți doctori din listă care sunt disponibili.'
            | i18n
        }}
      </p>
    </div>
  `,
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorUnavailable {}
