/*
 * Shows one news item as an article with a title, a meta line, the news text and a footer. While
 * the item is being edited, the first three give way to whatever the parent projects, and the
 * footer stays.
 */
import { DatePipe } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { DoctorsNewsItem } from '@model/records/doctors-news-item';
import { NewsContent } from './news-content';

/**
 * Projected elements with the class "actions" go beside the meta line, and other content goes
 * above the footer. During editing the actions slot isn't rendered, so they disappear with the
 * title. The date is formatted in UTC, so 23:30 UTC on 1 May reads 01/05 in every browser.
 */
@Component({
  selector: 'news-item',
  template: `
    @if (!isEdited()) {
      <h2>{{ item().title }}</h2>
      <div class="meta muted">{{ item().meta }}<ng-content select=".actions" /></div>
      <news-content [content]="item().content" />
    }
    <ng-content />
    <footer>
      <span
        ><i class="calendar icon" aria-hidden="true"></i
        >{{ item().createdAt | date: 'dd/MM/yyyy' : 'UTC' }}</span
      >
      @if (item().appVersion; as version) {
        <span><i class="info circle icon" aria-hidden="true"></i>v{{ version }}</span>
      }
    </footer>
  `,
  styles: `
    :host {
      display: block;
    }
    h2 {
      margin: 0;
    }
    .meta {
      display: flex;
      gap: 0.5rem;
      align-items: center;
      justify-content: space-between;
    }
    news-content {
      margin-block: 1rem;
    }
    footer {
      display: flex;
      flex-wrap: wrap;
      gap: 0 1rem;
      justify-content: space-between;
      margin-top: 1rem;
      color: var(--muted);
      font-size: var(--text-small);
    }
  `,
  host: { class: 'ui segment', role: 'article' },
  imports: [DatePipe, NewsContent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NewsItem {
  readonly item = input.required<DoctorsNewsItem>();
  /**
   * The transform lets a parent write the bare attribute, whose empty string becomes true.
   */
  readonly isEdited = input(false, { transform: booleanAttribute });
}
