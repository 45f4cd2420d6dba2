import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { BackBar } from '@app/kit/back-bar';
import type { ReferralProgramme } from './referral-programme';

/** A line of the invitation. `name` is shown in bold after the text. */
export type InvitationLine = readonly [text: string, name: string];

/**
 * Shows the user's referral code, an invitation to copy, and who has used the code. Projected content appears at the
 * top, or below the invitation if it has the class `after-invitation`.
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
  // The parent must pass translated texts.
  readonly title = input.required<string>();
  readonly copyLabel = input.required<string>();
  readonly usesHeading = input.required<string>();
  readonly errorText = input('');
  /** In percent. */
  readonly discount = input.required<number>();
  /** The first lines of the invitation, in Romanian for all users. */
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
