/*
 * Fills the shared referral page with the ambassador programme's texts, discount and current
 * level. The programme object supplies the referrals; their number selects a level, and the
 * language selects which of that level's texts appear. The level's block has a minimum height, so
 * its space is reserved while there is no level to show.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { InvitationLine, ReferralPage } from '@app/services/referral/referral-page';
import { referralProgramme } from '@app/services/referral/referral-programme';
import { publicSiteUrl } from '@model/deployment';
import { AMBASSADOR_LEVELS } from '@model/tables/ambassador-levels';
import { AMBASSADOR_REFERRAL_DISCOUNT_PERCENTAGE } from '@model/tables/prices';

@Component({
  selector: 'ambassador-referral',
  template: `
    <referral-page
      [programme]="programme"
      [title]="'Invită oameni' | i18n"
      [copyLabel]="'Copiază' | i18n"
      [usesHeading]="'Invitați' | i18n"
      [errorText]="
        'Pentru a genera un cod de recomandare trebuie să trimiți cel puțin o întrebare unui doctor' | i18n
      "
      [discount]="discount"
      [invitation]="invitation"
    >
      <div class="level">
        @if (ambassadorLevel(); as level) {
          <img alt="" width="150" height="150" [src]="level.badge" />
          <h2>{{ isRomanian() ? level.name : level.nameEn }}</h2>
          <div [innerHTML]="isRomanian() ? level.description : level.descriptionEn"></div>
        }
      </div>
      <p class="offer">
        {{ 'Trimite codul de mai jos iar invitații tăi vor primi o reducere de' | i18n }} {{ discount }}%
        {{ 'la prima utilizare.' | i18n }}
      </p>
    </referral-page>
  `,
  styles: `
    .level {
      min-height: 20.5rem;
    }
    @media (max-width: 767px) {
      .level {
        min-height: 23.5rem;
      }
    }
    img {
      display: block;
      margin: 0 auto;
      border-radius: 50%;
    }
    h2 {
      margin: 0.75rem 0;
      text-align: center;
    }
    .offer {
      margin-top: 1rem;
      padding-top: 1rem;
      border-top: 1px solid var(--line);
    }
  `,
  imports: [TranslatePipe, ReferralPage],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class AmbassadorReferralComponent {
  private readonly translate = inject(TranslateService);

  /**
   * Used both in the offer text and as an input of the referral page, so the two show the same
   * percentage.
   */
  protected readonly discount = AMBASSADOR_REFERRAL_DISCOUNT_PERCENTAGE;
  protected readonly programme = referralProgramme('ambassador');
  /**
   * One flag chooses both the name and the description, so they can't appear in different
   * languages.
   */
  protected readonly isRomanian = computed(() => this.translate.isDefaultLang);
  /**
   * Undefined until the referrals are known, and also when the count is below every threshold; the
   * template then leaves the block empty.
   */
  protected readonly ambassadorLevel = computed(() => {
    const count = this.programme.referrals()?.length;
    // `findLast` takes the highest level reached only if the table is sorted by ascending
    // `referredUsers`. With thresholds of 0, 5 and 10, for instance, 7 referrals would select the
    // level at 5. Zero is a real count here, hence the comparison with undefined.
    return count === undefined
      ? undefined
      : AMBASSADOR_LEVELS.findLast(({ referredUsers }) => referredUsers <= count);
  });
  /**
   * Shows just the host, without scheme or path. `new URL` throws on a relative address, so
   * `publicSiteUrl` must return an absolute one.
   */
  protected readonly invitation: InvitationLine[] = [['Intră pe', new URL(publicSiteUrl('')).host]];
}
