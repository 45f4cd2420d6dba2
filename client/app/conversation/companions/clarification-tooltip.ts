import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';

/** The rules of a request for clarifications, for the doctor who writes one. */
@Component({
  selector: 'clarification-tooltip',
  template: `
    <div id="clarification-tooltip" class="ui info message">
      <h3>{{ 'Puteți cere clarificări, adresând întrebări utilizatorului' | i18n }}:</h3>
      <ul>
        <li>
          <i class="caret right icon" aria-hidden="true"></i>
          <span>
            {{ 'Utilizatorul' | i18n }} <b>{{ 'NU poate încărca imagini' | i18n }}</b>
            {{ 'în cadrul clarificărilor decât dacă bifați opțiunea de mai jos' | i18n }}
            <b>"{{ 'Permite utilizatorului să includă imagini' | i18n }}"</b>
          </span>
        </li>
        <li>
          <i class="caret right icon" aria-hidden="true"></i>
          <span>
            <b>{{ 'NU oferiți răspunsuri complete sau parțiale' | i18n }}</b>
            {{ 'în cadrul acestui mesaj' | i18n }};
            {{ 'veți avea ocazia să oferiți răspunsul după primirea clarificărilor' | i18n }}
          </span>
        </li>
        <li>
          <i class="caret right icon" aria-hidden="true"></i>
          <span>
            {{ 'Clarificările' | i18n }} <b>{{ 'NU implică costuri suplimentare' | i18n }}</b>
            {{ 'pentru utilizator' | i18n }}
          </span>
        </li>
        <li>
          <i class="caret right icon" aria-hidden="true"></i>
          <span>
            {{ 'Cererile de clarificare' | i18n }} <b>{{ 'NU sunt compensate' | i18n }}</b>
            {{ 'prin' | i18n }} <b>{{ 'onorarii suplimentare' | i18n }}</b>
          </span>
        </li>
      </ul>
    </div>
  `,
  styleUrl: './guidance.css',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ClarificationTooltipComponent {}
