import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { answerOf } from '@app/data/answer-of';
import { DoctorsNews } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { recordsPage } from '@app/data/records-page';
import { BackBar } from '@app/kit/back-bar';
import { EmptyPlace } from '@app/kit/empty-place';
import { Loader } from '@app/kit/loader';
import { PaginationBarComponent } from '@app/kit/pagination/pagination-bar';
import { navigateWhen } from '@app/services/navigate-when';
import { NewsContent } from './news-content';

/** What the administrators write for doctors, newest first. Opening it leaves nothing unread. */
@Component({
  selector: 'doctors-news',
  template: `
    <back-bar link="/profile/overview" title="Noutăți" />
    <div class="ui text container">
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
        @if (news()) {
          <empty-place picture="notifications" title="Momentan nu sunt noutăți" />
        } @else {
          <div class="ui active centered inline loader"></div>
        }
      }
      @if (count.value(); as total) {
        <pagination-bar path="/profile/news" [totalItems]="total" />
      }
    </div>
  `,
  styles: `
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
    pagination-bar {
      margin-top: 1rem;
    }
  `,
  imports: [BackBar, DatePipe, EmptyPlace, Loader, NewsContent, PaginationBarComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorsNewsComponent {
  private readonly user = inject(Accounts).user;
  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap);

  protected readonly page = computed(() => Math.max(parseInt(this.query()?.get('page') ?? '', 10) || 1, 1));
  protected readonly news = recordsPage({
    publication: 'doctors-news',
    args: () => [this.page()],
    records: DoctorsNews,
    belongs: ({ isPublic }) => isPublic,
    order: { createdAt: -1 },
  });
  /** Items may have come or gone since. */
  protected readonly count = answerOf('newsCount', () => [], { anewWith: this.news });

  constructor() {
    const connection = inject(PlatformConnection);
    const router = inject(Router);
    navigateWhen(
      () => !!this.user()?.patientProfile,
      () => router.navigate(['/profile']),
    );
    effect(() => {
      const { _id, doctorProfile } = this.user() ?? {};
      if (doctorProfile?.unreadNewsCount) connection.notify('resetUnreadNewsCount', _id!);
    });
  }
}
