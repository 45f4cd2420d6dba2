/*
 * Holds the logic that the how-it-works variants share: it finds the doctor and prices for the
 * selected id and opens the dialog. showModal() copies them into signals, which the derived values
 * read, then shows the modal and logs the click. A subclass template must contain a
 * HowItWorksDialog, because the required view query throws without one.
 */
import { computed, Directive, inject, input, signal, viewChild } from '@angular/core';
import { Users } from '@app/data/collections';
import { TranslateService } from '@app/i18n/translate.service';
import { AnalyticsService } from '@app/services/analytics.service';
import { analyticsAction } from '@app/services/analytics-fields';
import type { PriceSettings } from '@model/records/doctor-profile';
import type { User } from '@model/records/user';
import { getPriceSettingsForDoctor } from '@model/rules/prices';
import { AutoPriceSettings, DefaultPriceSettings, DynamicPriceSettings } from '@model/tables/prices';
import { autoDoctor, dynamicDoctor, interpretMedicalTestDoctor } from '@model/tables/pseudo-doctors';
import { QuestionPrices } from '@model/tables/question-kinds';
import { HowItWorksDialog } from './how-it-works-dialog';

/**
 * Options that stand for a way of choosing a doctor have fixed prices, which take precedence over
 * prices from a profile.
 */
const pseudoDoctorPrices: Partial<Record<string, PriceSettings>> = {
  [autoDoctor._id]: AutoPriceSettings,
  [dynamicDoctor._id]: DynamicPriceSettings,
  [interpretMedicalTestDoctor._id]: AutoPriceSettings,
};

@Directive()
export abstract class HowItWorksBase {
  private readonly analytics = inject(AnalyticsService);
  private readonly dialog = viewChild.required(HowItWorksDialog);
  protected readonly translate = inject(TranslateService);

  /** The id of a doctor, or of an option such as "first available doctor". */
  readonly selectedDoctor = input.required<string>();

  // Set when the dialog opens, so that prices don't change while the user reads them.
  protected readonly doctor = signal<User | undefined>(undefined);
  protected readonly priceSettings = signal<PriceSettings>(DefaultPriceSettings);
  protected readonly extrasPrice = computed(() =>
    this.doctor()?.doctorProfile?.freeAnswer ? 0 : QuestionPrices.EXTRA_CHARACTERS,
  );

  showModal(): void {
    const id = this.selectedDoctor();
    const doctor = Users.get(id);
    this.doctor.set(doctor);
    // Falls back in order: the fixed prices of an option, the prices from the doctor's profile,
    // then the defaults.
    const prices =
      pseudoDoctorPrices[id] ?? getPriceSettingsForDoctor(doctor?.doctorProfile) ?? DefaultPriceSettings;
    const isFree = doctor?.doctorProfile?.freeAnswer;
    // The spread makes a copy, so zeroing the prices doesn't alter the shared price tables. Fields
    // other than these two keep their values.
    this.priceSettings.set(isFree ? { ...prices, basePrice: 0, followupPrice: 0 } : prices);
    // The signals are set before this, so the dialog doesn't open with the previous doctor's
    // prices.
    this.dialog().howItWorksModal().show();
    this.analytics.log('ClickHowItWorks', analyticsAction`doctorId: ${{ doctorId: id }}`);
    this.analytics.segmentTrack('How It Works Modal', {});
  }

  /** Returns, for example, "de la 60 lei". */
  protected from(lei: number): string {
    // Zero gives plain "0 lei", without the words for "from".
    return lei ? `${this.translate.instant('de la')} ${lei} lei` : '0 lei';
  }
}
