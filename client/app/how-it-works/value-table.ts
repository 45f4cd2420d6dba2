/*
 * Renders pairs of strings as a two-column table with an optional caption. Parents supply both
 * through signal inputs, and the template reads them directly, so the component holds no state of
 * its own.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';

/**
 * Rows are tracked by index, so two rows may share a name; after a reordering the existing table
 * rows stay in place and get new text. The first string of a pair becomes the row's header cell,
 * which ties it to its value for screen readers. The host is set to block because custom elements
 * are inline by default.
 */
@Component({
  selector: 'value-table',
  template: `
    <table>
      @if (heading()) {
        <caption [textContent]="heading()"></caption>
      }
      <tbody>
        @for (row of rows(); track $index) {
          <tr>
            <th scope="row">{{ row[0] }}</th>
            <td>{{ row[1] }}</td>
          </tr>
        }
      </tbody>
    </table>
  `,
  styleUrl: './ruled-table.css',
  styles: `
    :host {
      display: block;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ValueTable {
  /**
   * The empty default is falsy, so the caption element is left out altogether unless the parent
   * passes a heading.
   */
  readonly heading = input('');
  /**
   * Must be bound by the parent, as a required input has no default and throws if read before it
   * is set. Pass a new array to change the content: altering the old one in place doesn't notify
   * the signal.
   */
  readonly rows = input.required<readonly (readonly [name: string, value: string])[]>();
}
