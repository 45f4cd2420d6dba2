/*
 * Fills the shared referral page with the texts, discount and invitation for doctors who invite
 * patients. The referral programme handles the code, while the signed-in user's profile supplies
 * the name, the testimonial count and whether the virtual practice link appears.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { Accounts } from '@app/data/accounts';
import { InvitationLine, ReferralPage } from '@app/services/referral/referral-page';
import { referralProgramme } from '@app/services/referral/referral-programme';
import { publicSiteUrl } from '@model/deployment';
import { DOCTOR_REFERRAL_DISCOUNT_PERCENTAGE } from '@model/tables/prices';

@Component({
  selector: 'doctor-referral',
  template: `
    <referral-page
      [programme]="programme"
      title="Invită pacienți"
      copyLabel="Copiază cod"
      usesHeading="Pacienți invitați"
      [discount]="discount"
      [invitation]="invitation()"
    >
      <img src="assets/gift.png" alt="" width="120" height="120" />
      <h2>
        Invită pacienți noi să te contacteze pe Kelvora oferindu-le acest cod de discount de {{ discount }}%.
      </h2>
      <p>Îl poți distribui pe pagini personale, pe Facebook/Instagram etc.</p>
      <p>
        Este valabil doar pe profilul tău public și nu îți afectează onorariile. Codul poate fi folosit o
        singura dată per pacient nou.
      </p>
      @if (profile()?.virtualPractice?.enabled) {
        <p>
          Pentru pacienții tăi folosește „<a routerLink="/profile/doctor-virtual-practice-share"
            >Invită în cabinetul virtual</a
          >”.
        </p>
      }
      <div class="after-invitation">
        <p>
          Genrează imagini cu testimonialele tale incluzând codul de invitație, apoi distribuie pe rețele
          sociale (Instagram, Facebook etc.)
        </p>
        @if (testimonials(); as count) {
          <a class="ui button" routerLink="/profile/doctor-feedbacks">
            <i class="star icon" aria-hidden="true"></i>
            Vezi testimonialele tale ({{ count }})
          </a>
        }
      </div>
    </referral-page>
  `,
  styles: `
    img {
      display: block;
      margin: 0 auto 1rem;
    }
    h2 {
      text-align: center;
    }
    .after-invitation {
      display: block;
      margin-top: 1.5rem;
    }
  `,
  imports: [RouterLink, ReferralPage],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class DoctorReferralComponent {
  /**
   * May refer to accounts before that field is declared, because a computed runs only when first
   * read, after the fields are set. Reading it in an earlier field initializer would fail.
   */
  protected readonly profile = computed(() => this.accounts.user()?.doctorProfile);
  private readonly accounts = inject(Accounts);

  protected readonly discount = DOCTOR_REFERRAL_DISCOUNT_PERCENTAGE;
  protected readonly programme = referralProgramme('doctor');
  /**
   * The template treats both undefined and 0 as false, so the link to the testimonials appears
   * only from the first one on.
   */
  protected readonly testimonials = computed(() => this.profile()?.feedbacks?.length);
  /**
   * Pairs of a label and its text, which tell a patient where to search and for whom. Taking the
   * host drops the scheme and path from the site's address; the URL constructor throws unless that
   * address is absolute.
   */
  protected readonly invitation = computed((): InvitationLine[] => [
    ['Mă găsești pe', new URL(publicSiteUrl('')).host],
    ['Caută:', `${this.profile()?.firstName} ${this.profile()?.lastName}`],
  ]);
}
