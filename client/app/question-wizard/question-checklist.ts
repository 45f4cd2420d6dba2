/*
 * Shows fixed advice on what a good question contains, in an accordion item that shows a short
 * preview while closed. Whether it is open is a two-way model, so both the accordion and the
 * parent can change it.
 */
import { ChangeDetectionStrategy, Component, model } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { KvAccordionComponent, KvAccordionItemComponent } from '@app/kit/accordion/accordion';

/**
 * The two-way binding of `active` takes the signal itself, so the accordion can write to it, while
 * `preview` calls it for its value. In the styles, the negative `text-indent` pulls the tick into
 * the left padding, so wrapped lines align with the text. `text-indent` is inherited, so the tick
 * must set it back to 0 or it would shift inside its own box.
 */
@Component({
  selector: 'question-checklist',
  template: `
    <sm-accordion class="styled fluid info">
      <sm-accordion-item
        [preview]="!isOpen()"
        [(active)]="isOpen"
        [previewText]="('Asigurați-vă că includeți detaliile:' | i18n) + '&nbsp;...'"
      >
        <span class="accordion-title">{{ 'Instrucțiuni compunere întrebare' | i18n }}</span>
        <div class="accordion-content">
          <b>{{ 'Asigurați-vă că includeți detaliile:' | i18n }}</b>
          <ul>
            <li>
              <b>{{ 'Contextul' | i18n }}</b> {{ 'apariției problemei medicale (cum și când)' | i18n }}
            </li>
            <li>
              <b>{{ 'Simptomele' | i18n }}</b> {{ 'resimțite în detaliu' | i18n }}
            </li>
            <li>
              <b>{{ 'Evoluția' | i18n }}</b> {{ 'problemei în timp' | i18n }}
            </li>
            <li>
              <b>{{ 'Investigații' | i18n }}</b> {{ 'sau' | i18n }} <b>{{ 'intervenții' | i18n }}</b>
              {{ 'medicale făcute în acest sens' | i18n }}
            </li>
            <li>
              <b>{{ 'Alte informații relevante' | i18n }}</b>
              {{ '(boli cronice, medicație pe termen lung, sarcină, alergii etc.)' | i18n }}
            </li>
          </ul>
        </div>
      </sm-accordion-item>
    </sm-accordion>
  `,
  styles: `
    :host {
      display: block;
    }
    ul {
      margin: 0.5rem 0 0;
      padding: 0;
      list-style: none;
    }
    li {
      padding: 0.15rem 0 0.15rem 1.5rem;
      text-indent: -1.5rem;
    }
    li::before {
      content: '✓';
      display: inline-block;
      width: 1.5rem;
      color: var(--success);
      font-weight: 600;
      text-indent: 0;
    }
  `,
  imports: [TranslatePipe, KvAccordionComponent, KvAccordionItemComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuestionChecklistComponent {
  /**
   * Closed unless the parent says otherwise.
   */
  readonly isOpen = model(false);
}
