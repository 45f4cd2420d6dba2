import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BackBar } from '@app/kit/back-bar';
import type { ReferralProgramme } from './referral-programme';

/** A line of the invitation: what it says, and what it names. */
export type InvitationLine = readonly [text: string, name: string];

/**
 * The page of a referral programme: the user's code, an invitation to pass on, and who used the code. What its owner
 * puts inside stands on top; what has the class `after-invitation` follows the invitation.
 */
@Component({
  selector: 'referral-page',
  templateUrl: './referral-page.html',
  styleUrl: './referral-page.css',
  imports: [DatePipe, TranslatePipe, BackBar],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ReferralPage {
  readonly programme = input.required<ReferralProgramme>();
  // All texts are translated already.
  readonly title = input.required<string>();
  /** On the button that copies the code. */
  readonly copyLabel = input.required<string>();
  /** Heads the list of those who used the code. */
  readonly usesHeading = input.required<string>();
  /** Said when there is no code to be had. */
  readonly errorText = input('');
  /** In percent, for those who use the code. */
  readonly discount = input.required<number>();
  /** How the invitation begins, in Romanian: it goes out as it stands. */
  readonly invitation = input.required<readonly InvitationLine[]>();

  protected readonly invitationLines = computed((): readonly InvitationLine[] => [
    ...this.invitation(),
    [`Și folosește codul meu pentru o reducere de ${this.discount()}%:`, this.programme().referralCode()!],
  ]);

  protected shareDiscountCode(): void {
    void this.programme().copy(this.programme().referralCode()!, false);
  }

  protected shareDiscountCodeMessage(): void {
    void this.programme().copy(
      this.invitationLines()
        .map((line) => line.join(' '))
        .join('\n'),
      true,
    );
  }
}
