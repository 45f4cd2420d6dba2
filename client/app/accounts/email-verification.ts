/*
 * Redeems the token from a verification link as soon as the component starts, and reports the
 * result through `state`, which moves once from 'waiting' to 'verified' or 'failed'. After a
 * success it replaces the current URL and opens the profile page three seconds later. After a
 * failure the user stays here, and `reason` holds the explanation.
 */
import { Location } from '@angular/common';
import { ChangeDetectionStrategy, Component, DestroyRef, inject, input, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { Accounts } from '@app/data/accounts';
import { isRefused, ConnectionError } from '@app/data/connection-errors';
import { HelpersService } from '@app/services/helpers.service';
import { timer } from 'rxjs';

const TIME_TO_READ = 3000;
const NEXT_PAGE = '/profile/overview';

@Component({
  selector: 'email-verification',
  templateUrl: './email-verification.html',
  host: { class: 'lone-form' },
  imports: [RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class EmailVerificationComponent implements OnInit {
  private readonly accounts = inject(Accounts);
  private readonly helpers = inject(HelpersService);
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);

  readonly token = input.required<string>();
  protected readonly state = signal<'waiting' | 'verified' | 'failed'>('waiting');
  protected readonly reason = signal(
    'Linkul a fost folosit deja, a expirat sau este pentru un cont în care nu ești acum.',
  );
  protected readonly userId = this.accounts.userId;

  async ngOnInit(): Promise<void> {
    try {
      await this.accounts.verifyEmail(this.token());
    } catch (error) {
      // A refusal keeps the default text, which lists the usual causes of an unusable link. Other
      // failures bring their own reason, which is set before `state` so that the explanation is
      // ready when the failure shows.
      if (!isRefused(error)) this.reason.set((error as ConnectionError).reason!);
      return this.state.set('failed');
    }
    this.state.set('verified');
    // The user may have left while the token was being verified. Going on would then overwrite the
    // URL and meta tags of the page that they have moved to.
    if (this.destroyRef.destroyed) return;
    // The link works only once, so remove its URL from the browser's history.
    this.location.replaceState(NEXT_PAGE);
    this.helpers.setMetaTags(
      'Verificare email reușită | Kelvora',
      'Contul tău pe Kelvora a fost creat cu succes',
    );
    timer(TIME_TO_READ)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.router.navigateByUrl(NEXT_PAGE));
  }
}
