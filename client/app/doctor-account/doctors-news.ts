import { ChangeDetectionStrategy, Component, computed, effect, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { answerOf } from '@app/data/answer-of';
import { PlatformConnection } from '@app/data/platform-connection';
import { BackBar } from '@app/kit/back-bar';
import { PaginationBarComponent } from '@app/kit/pagination/pagination-bar';
import { navigateWhen } from '@app/services/navigate-when';
import { NewsPage } from './news-page';

/** What the administrators write for doctors, newest first. Opening it leaves nothing unread. */
@Component({
  selector: 'doctors-news',
  template: `
    <back-bar link="/profile/overview" title="Noutăți" />
    <div class="ui text container">
      <!-- Each page has records of its own. -->
      @for (number of [page()]; track number) {
        <news-page [page]="number" (changed)="count.ask()" />
      }
      @if (count.value(); as total) {
        <pagination-bar path="/profile/news" [totalItems]="total" />
      }
    </div>
  `,
  styles: `
    pagination-bar {
      margin-top: 1rem;
    }
  `,
  imports: [BackBar, NewsPage, PaginationBarComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorsNewsComponent {
  private readonly user = inject(Accounts).user;
  private readonly query = toSignal(inject(ActivatedRoute).queryParamMap);

  protected readonly page = computed(() => Math.max(parseInt(this.query()?.get('page') ?? '', 10) || 1, 1));
  protected readonly count = answerOf('newsCount');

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
