/*
 * Lists the public news for doctors page by page, newest first, and resets the unread count once a
 * doctor can see the list. The page number from the URL selects the records, and the total sets
 * the size of the pagination bar. Users with a patient profile are sent to their profile instead.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { DoctorsNews } from '@app/data/collections';
import { isPageVisible } from '@app/data/page-visibility';
import { onFirstValue } from '@app/data/on-first-value';
import { PlatformConnection } from '@app/data/platform-connection';
import { recordsPage } from '@app/data/records-page';
import { BackBar } from '@app/kit/back-bar';
import { EmptyState } from '@app/kit/empty-state';
import { Loader } from '@app/kit/loader';
import { pageInUrl } from '@app/kit/pagination/page-in-url';
import { PaginationBarComponent } from '@app/kit/pagination/pagination-bar';
import { navigateWhen } from '@app/services/navigate-when';
import { newestFirst } from '@model/rules/sort-order';
import { NewsItem } from './news-item';

@Component({
  selector: 'doctors-news',
  template: `
    <back-bar link="/profile/overview" title="Noutăți" />
    <div class="ui text container">
      @for (item of news(); track item._id) {
        <news-item [item]="item" />
      } @empty {
        @if (news()) {
          <empty-state picture="notifications" title="Momentan nu sunt noutăți" />
        } @else {
          <div class="ui active centered inline loader"></div>
        }
      }
    </div>
    @if (count.value(); as total) {
      <pagination-bar class="ui container" path="/profile/news" [totalItems]="total" />
    }
  `,
  styles: `
    pagination-bar {
      margin-top: 1rem;
      text-align: center;
    }
  `,
  imports: [BackBar, EmptyState, Loader, NewsItem, PaginationBarComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorsNewsComponent {
  private readonly user = inject(Accounts).user;

  private readonly page = pageInUrl();
  /**
   * Undefined until the page has arrived, which lets the template tell a loader from an empty
   * list.
   */
  protected readonly news = recordsPage({
    publication: 'doctors-news',
    // A function, so that turning the page is noticed and the other records are requested.
    args: () => [this.page()],
    records: DoctorsNews,
    belongs: ({ isPublic }) => isPublic,
    order: newestFirst,
  });
  /**
   * Tied to the list, so that the total doesn't lag behind when the news changes.
   */
  protected readonly count = methodResource('newsCount', () => [], { reloadOn: this.news });

  constructor() {
    // Injected here because inject() fails in the callbacks below, which run after construction.
    const connection = inject(PlatformConnection);
    const router = inject(Router);
    navigateWhen(
      () => !!this.user()?.patientProfile,
      () => router.navigate(['/profile']),
    );
    // Yields the user's id only when the page is visible and a doctor profile has loaded. A tab
    // opened in the background therefore doesn't mark news as read.
    onFirstValue(
      () => isPageVisible() && this.user()?.doctorProfile && this.user()!._id,
      (userId) => connection.callUnlessImpersonating('resetUnreadNewsCount', userId),
    );
  }
}
