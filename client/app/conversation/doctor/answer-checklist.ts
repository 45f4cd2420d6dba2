/*
 * Shows doctors a fixed list of what patients value in an answer, such as covering every question
 * and attaching the necessary documents. It has no inputs or state, and its text is written
 * directly in Romanian without passing through the translation pipe.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';

@Component({
  selector: 'answer-checklist',
  template: `
    <div id="answer-checklist" class="ui info message">
      <h3>Utilizatorii apreciază mult dacă:</h3>
      <ul>
        <li>Răspundeți <b>tuturor întrebărilor</b> adresate</li>
        <li>Oferiți <b>explicații detaliate</b> pentru problema lor medicală</li>
        <li>Încercați să anticipați eventuale <b>întrebări suplimentare</b></li>
        <li>Menționați <b>diagnosticul</b> pentru care ați formulat recomandările medicale</li>
        <li>Încercați să țineți cont de <b>starea lor emoțională</b> (ex: anxietate)</li>
        <li>Încărcați toate <b>documentele necesare</b> (ex: rețete, trimiteri, recomandări scrise etc.)</li>
      </ul>
    </div>
  `,
  styleUrl: './guidance.css',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnswerChecklistComponent {}
