import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/** What patients value in an answer, for the doctor who writes one. */
@Component({
  selector: 'answer-checklist',
  template: `
    <div id="answer-checklist" class="ui info message">
      <h3>{{ 'Utilizatorii apreciază mult dacă' | i18n }}:</h3>
      <ul>
        <li>
          <i class="check icon" aria-hidden="true"></i>
          <span>
            {{ 'Răspundeți' | i18n }} <b>{{ 'tuturor întrebărilor' | i18n }}</b> {{ 'adresate' | i18n }}
          </span>
        </li>
        <li>
          <i class="check icon" aria-hidden="true"></i>
          <span>
            {{ 'Oferiți' | i18n }} <b>{{ 'explicații detaliate' | i18n }}</b>
            {{ 'pentru problema lor medicală' | i18n }}
          </span>
        </li>
        <li>
          <i class="check icon" aria-hidden="true"></i>
          <span>
            {{ 'Încercați să anticipați eventuale' | i18n }} <b>{{ 'întrebări suplimentare' | i18n }}</b>
          </span>
        </li>
        <li>
          <i class="check icon" aria-hidden="true"></i>
          <span>
            {{ 'Menționați' | i18n }} <b>{{ 'diagnosticul' | i18n }}</b>
            {{ 'pentru care ați formulat recomandările medicale' | i18n }}
          </span>
        </li>
        <li>
          <i class="check icon" aria-hidden="true"></i>
          <span>
            {{ 'Încercați să țineți cont de' | i18n }} <b>{{ 'starea lor emoțională' | i18n }}</b> ({{
              'ex: anxietate' | i18n
            }})
          </span>
        </li>
        <li>
          <i class="check icon" aria-hidden="true"></i>
          <span>
            {{ 'Încărcați toate' | i18n }} <b>{{ 'documentele necesare' | i18n }}</b> ({{
              'ex: rețete, trimiteri, recomandări scrise etc.' | i18n
            }})
          </span>
        </li>
      </ul>
    </div>
  `,
  styleUrl: './guidance.css',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AnswerChecklistComponent {}
