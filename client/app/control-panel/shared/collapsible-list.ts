/*
 * Draws an accordion with a single item whose content exists only while it is open. Entries go
 * through an infinite list that starts with 12 rows, and a hidden last row asks for more when its
 * end comes near. Plain values skip that step and appear all at once. The parent supplies the
 * template for a row and gets the entry as its implicit context.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  input,
  signal,
  TemplateRef,
} from '@angular/core';
import { KvAccordionComponent, KvAccordionItemComponent } from '@app/kit/accordion/accordion';
import { infiniteList } from '@app/kit/infinite-list';
import { NearEndDirective } from '@app/kit/near-end';

/**
 * A list that opens with a click on its title. The template inside draws each entry.
 *
 *     <collapsible-list title="Doctori" [entries]="doctors">
 *       <ng-template let-doctor><doctor-line [doctor]="doctor" /> <stored-switch … /></ng-template>
 *     </collapsible-list>
 */
@Component({
  selector: 'collapsible-list',
  template: `
    <sm-accordion>
      <sm-accordion-item [(active)]="isOpen">
        <span class="accordion-title">{{ title() }}</span>
        <div class="accordion-content">
          @if (isOpen()) {
            <ul>
              @for (entry of shown(); track keyOf(entry)) {
                <li>
                  <ng-container
                    [ngTemplateOutlet]="line()"
                    [ngTemplateOutletContext]="{ $implicit: entry }"
                  />
                </li>
              }
              @if (shown().length < entries().length) {
                <li aria-hidden="true" (nearEnd)="rows.showMore()"></li>
              }
            </ul>
            <ng-content />
          }
        </div>
      </sm-accordion-item>
    </sm-accordion>
  `,
  styles: `
    ul {
      max-height: 300px;
      margin: 0;
      padding: 0 0.5rem 0 1rem;
      overflow-y: auto;
      list-style: none;
    }
    li {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: 0.5rem;
      min-height: var(--touch);
    }
  `,
  imports: [NearEndDirective, KvAccordionComponent, KvAccordionItemComponent, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CollapsibleList<T> {
  readonly title = input.required<string>();
  /** Records with an `_id`, or plain values. */
  readonly entries = input.required<readonly T[]>();

  /**
   * Kept as a field because the template calls its showMore from the hidden row.
   */
  protected readonly rows = infiniteList(this.entries, { atOnce: 12 });
  /**
   * The first entry decides for the whole list, so records and plain values must not be mixed. An
   * empty list takes the second branch, and with equal lengths the hidden row isn't drawn.
   */
  protected readonly shown = computed(() =>
    typeof this.entries()[0] === 'object' ? this.rows.drawn() : this.entries(),
  );
  protected readonly isOpen = signal(false);
  protected readonly line = contentChild.required<TemplateRef<{ $implicit: T }>>(TemplateRef);

  /**
   * Records keep their row when a new object with the same _id arrives. Plain values are their own
   * key, so they should be unique.
   */
  protected keyOf(entry: T): unknown {
    return (entry as { _id?: string })._id ?? entry;
  }
}
