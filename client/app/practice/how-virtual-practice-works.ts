/*
 * Explains in a dialog how a doctor's virtual practice works and what it costs. The prices and the
 * consultations on offer are computed from the selected doctor, so they follow a change of that
 * input. A parent opens the dialog through `showModal`, which also records the opening for
 * analytics.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, viewChild } from '@angular/core';
import { DialogSection } from '@app/how-it-works/dialog-section';
import { ValueTable } from '@app/how-it-works/value-table';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { MailLink } from '@app/kit/mail-link';
import { KV_MODAL, KvModalComponent } from '@app/kit/modal/modal';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import type { User } from '@model/records/user';

@Component({
  selector: 'how-virtual-practice-works',
  templateUrl: './how-virtual-practice-works.html',
  imports: [MailLink, TranslatePipe, DialogSection, ValueTable, ...KV_MODAL],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class HowVirtualPracticeWorksComponent {
  private readonly analytics = inject(AnalyticsService);
  private readonly translate = inject(TranslateService);

  readonly selectedDoctor = input.required<User>();
  readonly howItWorksModal = viewChild.required(KvModalComponent);

  private readonly practice = computed(() => this.selectedDoctor().doctorProfile?.virtualPractice);
  protected readonly prices = computed(() => {
    const { basePrice = '', followupPrice = '' } = this.practice() ?? {};
    // A doctor who answers for free has both prices shown as 0, whatever the practice has stored.
    const isFree = this.selectedDoctor().doctorProfile?.freeAnswer;
    return isFree ? { first: 0, further: 0 } : { first: basePrice, further: followupPrice };
  });
  protected readonly consultations = computed(() => {
    const { phoneCall, videoCall } = this.practice()?.remoteConsultation ?? {};
    // A consultation without settings spreads nothing into its entry, so it has no `enabled` and
    // is filtered out like one that is switched off.
    return [
      { name: 'Consultație telefonică', ...phoneCall },
      { name: 'Consultație video', ...videoCall },
    ].filter(({ enabled }) => enabled);
  });
  /**
   * Makes a label and a price for each row: a duration of 20 and a price of 100 give "Consultație
   * video (20 minute)" and "100 lei" before translation. Without a duration the parentheses are
   * left out.
   */
  protected readonly consultationPrices = computed(() =>
    this.consultations().map(({ name, duration, price }): [string, string] => [
      this.translate.instant(name) + (duration ? ` (${duration} ${this.translate.instant('minute')})` : ''),
      `${price ?? ''} lei`,
    ]),
  );

  /**
   * Call this only after the view has been created: reading a required `viewChild` earlier throws
   * an error.
   */
  showModal(): void {
    this.howItWorksModal().show();
    this.analytics.log(
      'ClickHowVirtualPracticeWorks',
      analyticsAction`doctorId: ${{ doctorId: this.selectedDoctor()._id }}`,
    );
    this.analytics.segmentTrack('How It Works Modal', {});
  }
}
