/*
 * Explains to a doctor how proposing consultation times works, and mentions the length of a
 * consultation if the parent supplies it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

@Component({
  selector: 'consultation-dates-checklist',
  template: `
    <div id="consultation-dates-checklist" class="ui info message">
      <h3>Propune pacientului câteva intervale de timp în care ai fi disponibil pentru consultație:</h3>
      <ul>
        @if (consultationDuration(); as minutes) {
          <li>
            Intervalele propuse sunt de <b>{{ minutes }}</b> minute;
          </li>
        }
        <li>
          Primele intervale din listă sunt cele propuse inițial de către pacient și recomandăm să ții cont de
          aceste propuneri;
        </li>
        <li>Dacă acest lucru nu este totuși posibil, aceste intervale pot fi șterse;</li>
        <li>Ulterior, pacientul va alege unul dintre aceste intervale pentru programarea consultației;</li>
        <li>După alegerea intervalului de către pacient, vei primi detaliile pentru consultație.</li>
      </ul>
    </div>
  `,
  styleUrl: './guidance.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ConsultationDatesChecklistComponent {
  /** In minutes. */
  readonly consultationDuration = input<number>();
}
