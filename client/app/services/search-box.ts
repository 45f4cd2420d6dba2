/*
 * Shows a search field whose state lives in the parent's `search` object, not in the component.
 * Typing sets `text` at once; the object brings it to the URL after a pause, and `term` then
 * follows the URL. The number of results is announced only when both `term` and `found` have a
 * value.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import type { SearchInUrl } from './search-in-url';

/**
 * The clear button and the search icon share the right edge, so the icon gives way while there is
 * text, unless `iconFirst` moves it to the left. Clearing removes the button that was clicked, so
 * the focus goes back to the field. The status element stays in the page and only its content
 * changes, because screen readers may miss a live region that is added together with its text.
 */
@Component({
  selector: 'search-box',
  template: `
    <div class="ui fluid input" role="search">
      <input
        #box
        type="text"
        autocomplete="off"
        enterkeyhint="search"
        [placeholder]="hint()"
        [attr.aria-label]="hint()"
        [value]="search().text()"
        (input)="search().text.set(box.value)"
      />
      @if (search().text()) {
        <button
          type="button"
          [attr.aria-label]="'Șterge căutarea' | i18n"
          (click)="search().clear(); box.focus()"
        >
          <i class="close icon" aria-hidden="true"></i>
        </button>
      }
      @if (iconFirst() || !search().text()) {
        <i class="search icon" aria-hidden="true"></i>
      }
    </div>
    <span class="visually-hidden" role="status">
      @if (search().term() && found()) {
        {{ 'Rezultate' | i18n }}: {{ found() }}
      }
    </span>
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      position: relative;
    }
    input {
      padding-right: var(--touch);
      text-overflow: ellipsis;
    }
    div > :not(input) {
      position: absolute;
      top: 0;
      right: 0;
      width: var(--touch);
      height: 100%;
      margin: 0;
      border: 0;
      background: none;
      color: var(--muted);
    }
    div > .icon {
      display: grid;
      place-content: center;
    }
    button {
      cursor: pointer;
    }
    button > .icon {
      margin: 0;
    }
    .search.icon {
      pointer-events: none;
    }
    :host(.icon-first) input {
      padding-left: var(--touch);
    }
    :host(.icon-first) .search.icon {
      right: auto;
      left: 0;
    }
  `,
  host: { '[class.icon-first]': 'iconFirst()' },
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SearchBox {
  readonly search = input.required<SearchInUrl>();
  /** Placeholder and accessible name of the field. */
  readonly hint = input.required<string>();
  readonly iconFirst = input(false, { transform: booleanAttribute });
  /** The number of results, for screen readers. Empty while loading. */
  readonly found = input('');
}
