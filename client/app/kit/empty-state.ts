/*
 * Fills an empty screen or list with a decorative picture, a title and the content that the parent
 * puts inside. The picture has an empty alt text, so screen readers skip it and start with the
 * title, which is a second-level heading by default.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';

@Component({
  selector: 'empty-state',
  template: `
    <img [src]="'assets/empty/' + picture() + '.svg'" alt="" width="72" height="72" />
    @if (namesScreen()) {
      <h1>{{ title() }}</h1>
    } @else {
      <h2>{{ title() }}</h2>
    }
    <ng-content />
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 0.75rem;
      max-width: 26rem;
      margin: 0 auto;
      padding: 2.5rem 1rem;
      color: var(--muted);
      text-align: center;
      text-wrap: balance;
    }
    h1,
    h2 {
      margin: 0;
      font-size: var(--text-large);
      overflow-wrap: anywhere;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EmptyState {
  /**
   * The name becomes part of the image path, so 'search' loads assets/empty/search.svg. A new name
   * needs a file there too.
   */
  readonly picture = input.required<
    'calendar' | 'conversations' | 'documents' | 'money' | 'notifications' | 'people' | 'search'
  >();
  /** Expects translated text. */
  readonly title = input.required<string>();
  /** Makes the title an `<h1>`, for screens without another heading. */
  readonly namesScreen = input(false, { transform: booleanAttribute });
}
