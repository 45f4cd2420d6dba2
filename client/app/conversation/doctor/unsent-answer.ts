import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { clipboard } from '@app/kit/clipboard';

/** What a doctor wrote for a patient who can't get it any more: it is never lost, and can be used elsewhere. */
@Component({
  selector: 'unsent-answer',
  template: `
    <section class="ui segment">
      <h2>Textul tău nu a fost trimis</h2>
      <button type="button" class="ui button" (click)="copy(text(), 'Textul a fost copiat.')">
        <i class="copy icon" aria-hidden="true"></i> Copiază textul
      </button>
      <p>{{ text() }}</p>
    </section>
  `,
  styles: `
    :host {
      display: block;
      margin-top: 1rem;
    }
    h2 {
      margin-top: 0;
    }
    p {
      margin: 1rem 0 0;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UnsentAnswer {
  readonly text = input.required<string>();

  protected readonly copy = clipboard();
}
