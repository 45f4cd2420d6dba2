/*
 * Shows a doctor fixed guidance on asking the patient for clarification, without inputs or state.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';

/**
 * `guidance.css` also styles the checklist for consultation dates, so a change there affects both.
 * The list marker is set inline because it is meant for this component alone, and Angular scopes
 * it accordingly.
 */
@Component({
  selector: 'clarification-tooltip',
  template: `
    <div id="clarification-tooltip" class="ui info message">
      <h3>Puteți cere clarificări, adresând întrebări utilizatorului:</h3>
      <ul>
        <li>
          Utilizatorul <b>NU poate încărca imagini</b> în cadrul clarificărilor decât dacă bifați opțiunea de
          mai jos <b>"Permite utilizatorului să includă imagini"</b>
        </li>
        <li>
          <b>NU oferiți răspunsuri complete sau parțiale</b> în cadrul acestui mesaj; veți avea ocazia să
          oferiți răspunsul după primirea clarificărilor
        </li>
        <li>Clarificările <b>NU implică costuri suplimentare</b> pentru utilizator</li>
        <li>Cererile de clarificare <b>NU sunt compensate</b> prin <b>onorarii suplimentare</b></li>
      </ul>
    </div>
  `,
  styleUrl: './guidance.css',
  styles: `
    ul {
      list-style: '›  ';
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ClarificationTooltipComponent {}
