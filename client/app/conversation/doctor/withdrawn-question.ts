/*
 * Replaces a conversation that the doctor can no longer answer with a short notice and a way back
 * to the list, and shows the text they had written, which the parent must pass in.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { BackBar } from '@app/kit/back-bar';
import { UnsentText } from '../unsent-text';

@Component({
  selector: 'withdrawn-question',
  template: `
    <back-bar link="/conversations" title="Conversația nu mai este valabilă" />
    <div class="ui text container">
      <p role="status">Întrebarea a fost dată altui doctor sau nu mai așteaptă un răspuns.</p>
      <unsent-text heading="Textul tău nu a fost trimis" [text]="unsentText()" />
    </div>
  `,
  imports: [BackBar, UnsentText],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class WithdrawnQuestion {
  readonly unsentText = input.required<string>();
}
