import { DatePipe } from '@angular/common';
import { booleanAttribute, ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { DoctorsNewsItem } from '@model/records/doctors-news-item';
import { NewsContent } from './news-content';

/** A news item as doctors read it. What can be done with it goes inside, or what its text is edited in. */
@Component({
  selector: 'news-item',
  template: `
    @if (!isEdited()) {
      <h2>{{ item().title }}</h2>
      <p class="muted">{{ item().meta }}</p>
      <news-content [content]="item().content" />
    }
    <ng-content />
    <footer>
      <span
        ><i class="calendar icon" aria-hidden="true"></i
        >{{ item().createdAt | date: 'dd/MM/yyyy' : 'UTC' }}</span
      >
      <span><i class="info circle icon" aria-hidden="true"></i>v{{ item().appVersion }}</span>
    </footer>
  `,
  styles: `
    :host {
      display: block;
    }
    h2,
    h2 + p {
      margin: 0;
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
  readonly isEdited = input(false, { transform: booleanAttribute });
}
