/*
 * Draws a panel list as a table with filter buttons, a search box and page links. The parent's row
 * template carries the list: the table finds the directive in its content, reads the list from it
 * and renders the same template for each record. Choices, searches and page changes go back to the
 * list, whose signals then redraw the table. A loader shows until records exist, and former
 * records stay visible but inert while new ones load.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  Directive,
  ElementRef,
  inject,
  input,
  TemplateRef,
} from '@angular/core';
import { BreakpointService } from '@app/kit/breakpoint.service';
import { KvDropdownDirective } from '@app/kit/dropdown/dropdown';
import { SearchBox } from '@app/services/search-box';
import { AdminPaginationComponent } from './admin-pagination';
import type { PanelList } from './panel-list';

/** Marks the template for the row of a record: `<tr *panelRow="let user of list">`. */
@Directive({ selector: '[panelRow]' })
export class PanelRow<T extends { _id: string }> {
  /**
   * Angular joins the directive's name with "of", so "let user of list" binds the list to this
   * input. Renaming either one breaks the row syntax.
   */
  readonly panelRowOf = input.required<PanelList<T>>();
  /**
   * Available because the asterisk syntax puts the directive on an ng-template.
   */
  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);

  /**
   * Matters only to the template type checker: it gives the row variable the record type of the
   * bound list. At run time nothing is checked.
   */
  static ngTemplateContextGuard<T extends { _id: string }>(
    _row: PanelRow<T>,
    _context: unknown,
  ): _context is { $implicit: T } {
    return true;
  }
}

/** Shows a `panelList` with its filters, search field and page links. Projected content appears next to the search. */
@Component({
  selector: 'panel-table',
  template: `
    <div class="head">
      @for (group of filterGroups(); track group.key) {
        @if (isMobile() && group.choices.length > 3) {
          <select
            kv-dropdown
            [attr.aria-label]="group.name"
            [value]="group.chosen"
            (valueChange)="list().choose(group.key, $event)"
          >
            @for (choice of group.choices; track choice.value) {
              <option [value]="choice.value">{{ choice.text }}</option>
            }
          </select>
        } @else {
          <div class="ui buttons" role="group" [attr.aria-label]="group.name">
            @for (choice of group.choices; track choice.value) {
              <button
                type="button"
                class="ui button"
                [class.all]="choice.value === 'all'"
                [attr.aria-pressed]="choice.value === group.chosen"
                (click)="list().choose(group.key, choice.value)"
              >
                {{ choice.text }}
              </button>
            }
          </div>
        }
      }
      <search-box
        [search]="list().search"
        [hint]="searchHint()"
        [iconFirst]="searchIconFirst()"
        [found]="list().found()"
      />
      <ng-content />
    </div>
    <table class="ui panel table">
      <thead>
        <tr>
          @for (column of columns(); track column) {
            <th scope="col">{{ column }}</th>
          }
        </tr>
      </thead>
      <tbody [inert]="list().isFormer()" [attr.aria-busy]="list().isFormer()">
        @for (record of list().records(); track record._id) {
          <ng-container
            [ngTemplateOutlet]="row().template"
            [ngTemplateOutletContext]="{ $implicit: record }"
          />
        } @empty {
          <tr>
            <td class="nothing" [colSpan]="columns().length">
              @if (list().records()) {
                Niciun rezultat
                @if (list().search.term() && isFiltered()) {
                  <p>Caută și cu alte filtre.</p>
                }
              } @else {
                <span class="ui active centered inline loader"></span>
              }
            </td>
          </tr>
        }
      </tbody>
    </table>
    @if (list().records()) {
      <admin-pagination
        [currentPage]="list().page()"
        [pageCount]="list().pageCount()"
        (onPageChanged)="goToPage($event)"
      />
    }
  `,
  styleUrl: './panel-table.css',
  imports: [KvDropdownDirective, NgTemplateOutlet, SearchBox, AdminPaginationComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class PanelTable {
  /**
   * Header texts in column order. They are also the tracking keys, so they should be unique, and
   * their number sets the width of the row for empty or loading lists.
   */
  readonly columns = input.required<readonly string[]>();
  readonly searchHint = input.required<string>();
  readonly searchIconFirst = input(false, { transform: booleanAttribute });

  /**
   * On mobile, a group with more than three choices becomes a dropdown: four choices give a
   * select, three stay buttons.
   */
  protected readonly isMobile = inject(BreakpointService).isMobile;
  /**
   * Required, since the list itself comes from this directive. A table without a panelRow template
   * fails when the row is read.
   */
  protected readonly row = contentChild.required<PanelRow<{ _id: string }>>(PanelRow);
  protected readonly list = computed(() => this.row().panelRowOf());
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Prepares the filters for the template. A filter with an isOffered rule appears only if the
   * rule accepts the current values, so a choice in one group can show or hide another.
   */
  protected readonly filterGroups = computed(() => {
    const { filters, ...list } = this.list();
    const chosen = list.chosen();
    // A filter without a chosen value shows as "all", which presses the button with that value if
    // there is one. Choices with an empty text are dropped here but remain valid values in the
    // URL.
    return Object.entries(filters)
      .filter(([, { isOffered }]) => isOffered?.(chosen) ?? true)
      .map(([key, { name, choices }]) => ({
        key,
        name,
        chosen: chosen[key] ?? 'all',
        choices: Object.entries(choices)
          .filter(([, text]) => text)
          .map(([value, text]) => ({ value, text })),
      }));
  });

  /**
   * Decides whether an empty search result suggests trying other filters. Only visible groups
   * count, and a default other than "all" counts as a filter too.
   */
  protected readonly isFiltered = computed(() => this.filterGroups().some(({ chosen }) => chosen !== 'all'));

  /** Opens a page and scrolls up, because the page links are below the list. */
  protected goToPage(page: number): void {
    // Goes through the list, which writes the page to the URL; the table then follows from the
    // list's signals.
    this.list().goToPage(page);
    this.element.scrollIntoView();
  }
}
