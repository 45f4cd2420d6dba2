/*
 * Prints a value as indented JSON that wraps long lines and, on wide screens, scrolls beyond
 * 540px; the tabindex lets keyboard users focus the block and scroll it.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { JsonPipe } from '@angular/common';

@Component({
  selector: 'record-text',
  template: `<pre tabindex="0">{{ record() | json }}</pre>`,
  styles: `
    pre {
      margin: 0;
      font-size: var(--text-small);
      white-space: pre-wrap;
      overflow-wrap: anywhere;
    }
    @media (min-width: 991px) {
      pre {
        max-height: 540px;
        overflow-y: auto;
      }
    }
  `,
  imports: [JsonPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RecordText {
  readonly record = input.required<unknown>();
}
