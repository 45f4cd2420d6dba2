import { Location } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  OnInit,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BusyDirective } from '@app/kit/busy';
import { Accounts } from '@app/data/accounts';
import { PlatformConnection } from '@app/data/platform-connection';
import { isRefused } from '@app/data/unanswered';
import { HelpersService } from '@app/services/helpers.service';
import { userAction } from '@app/services/user-action';
import type { LinkOwner } from '@model/contract/passwords';
import { timer } from 'rxjs';

const TIME_TO_READ = 3000;
const NEXT_PAGE = '/profile/overview';

/**
 * Where the link of the verification mail leads. It confirms the address to whoever is in the account, and signs nobody
 * in: the reader of the mail and the one who made the account may be strangers.
 */
@Component({
  selector: 'email-verification',
  templateUrl: './email-verification.html',
  imports: [BusyDirective, RouterLink, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class EmailVerificationComponent implements OnInit {
  private readonly accounts = inject(Accounts);
  private readonly connection = inject(PlatformConnection);
  private readonly helpers = inject(HelpersService);
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);

  readonly token = input.required<string>();
  protected readonly state = signal<
    'waiting' | 'verified' | 'elsewhere' | 'invalid' | 'sent' | 'unreachable'
  >('waiting');
  protected readonly address = signal('');
  protected readonly userId = this.accounts.userId;
  protected readonly ownEmail = computed(() => this.accounts.user()?.emails?.[0]);
  protected readonly nextPage = NEXT_PAGE;

  async ngOnInit(): Promise<void> {
    let owner: LinkOwner;
    try {
      owner = await this.connection.call('verifyEmail', this.token());
    } catch (error) {
      console.warn('Verification failed', error);
      this.state.set(isRefused(error) ? 'invalid' : 'unreachable');
      return;
    }
    if (this.destroyRef.destroyed) return;
    this.address.set(owner.address);
    this.state.set(owner.isOwn ? 'verified' : 'elsewhere');
    if (!owner.isOwn) return;
    // The link is used up: neither the way back nor a reload may lead to it.
    this.location.replaceState(NEXT_PAGE);
    this.helpers.setMetaTags(
      'Verificare email reușită | Kelvora',
      'Contul tău pe Kelvora a fost creat cu succes',
    );
    timer(TIME_TO_READ)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.router.navigateByUrl(NEXT_PAGE));
  }

  protected readonly sendAnother = userAction(async () => {
    await this.connection.call('sendVerificationMail');
    this.state.set('sent');
  }, 'Linkul nu a putut fi trimis.');
}
