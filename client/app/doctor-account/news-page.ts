/*
 * Loads one page of the doctors' news and lists the public items, newest first. The page number
 * goes only into the subscription, while the list is a live query over the local collection. Until
 * the subscription is ready a tall loader is shown, and afterwards either the items or an
 * empty-state picture. The parent is told through an output whenever the shown items may have
 * changed.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, effect, input, output } from '@angular/core';
import { liveQuery } from '@app/data/collection';
import { DoctorsNews } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { EmptyPlace } from '@app/kit/empty-place';
import { Loader } from '@app/kit/loader';
import { NewsContent } from './news-content';

/** One page of the doctors' news. */
@Component({
  selector: 'news-page',
  template: `
    @if (!subscription.ready()) {
      <div class="to-come"><div class="ui active centered inline loader"></div></div>
    } @else {
      @for (item of news(); track item._id) {
        <article class="ui segment">
          <h2>{{ item.title }}</h2>
          <p class="muted">{{ item.meta }}</p>
          <news-content [content]="item.content" />
          <footer>
            <span
              ><i class="calendar icon" aria-hidden="true"></i
              >{{ item.createdAt | date: 'dd/MM/yyyy' : 'UTC' }}</span
            >
            <span><i class="info circle icon" aria-hidden="true"></i>v{{ item.appVersion }}</span>
          </footer>
        </article>
      } @empty {
        <empty-place picture="notifications" title="Momentan nu sunt noutăți" />
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    /* Keeps the page links below the news. */
    .to-come {
      min-height: 100vh;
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
      justify-content: space-between;
      color: var(--muted);
      font-size: var(--text-small);
    }
  `,
  imports: [DatePipe, EmptyPlace, Loader, NewsContent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NewsPage {
  readonly page = input.required<number>();
  /** The items are here, or others than before. */
  readonly changed = output();

  /**
   * The argument is a function that reads the page input, which has no value yet while the fields
   * are being initialised.
   */
  protected readonly subscription = subscribeTo('doctors-news', () => [this.page()]);
  /**
   * The filter checks only that an item is public and knows nothing of the page. Which items are
   * listed therefore depends on what the collection holds.
   */
  protected readonly news = liveQuery(DoctorsNews, ({ isPublic }) => isPublic, { createdAt: -1 });

  constructor() {
    effect(() => {
      // Read for the dependency alone, and before the condition, so that the effect runs again
      // when the items change. With only the readiness check, a later change to the list would not
      // emit.
      this.news();
      if (this.subscription.ready()) this.changed.emit();
    });
  }
}
