/*
 * Lets users choose which messages they receive on which channel. Each pair of option and channel
 * has one consent key, and the user's record stores a flat list of the keys that are switched on.
 * The switches read `consents`, where choices still being saved take precedence over that list.
 * Both ways of changing a consent end in `save`, which sends the complete new list and not just
 * the difference.
 */
import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal } from '@angular/core';
import { cachedForUser } from '@app/services/cached-for-user';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BackBar } from '@app/kit/back-bar';
import { FormField } from '@app/kit/form/form-field';
import { KvSwitchDirective } from '@app/kit/switch';
import { Toasts } from '@app/kit/toast/toasts';
import { Accounts } from '@app/data/accounts';
import { methodResource } from '@app/data/method-resource';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import type { ConsentKey } from '@model/records/user';
import { phoneOf } from '@model/rules/phone-of';
import {
  allConsentKeys,
  consentKey,
  MarketingCommunicationOption,
  MarketingCommunicationOptions,
  NotificationChannel,
} from '@model/tables/notification-options';
import { optimisticValue } from '@app/services/optimistic-value';
import { PhoneNumber } from './phone-number';

@Component({
  selector: 'marketing-communication',
  templateUrl: './marketing-communication.html',
  styleUrl: './marketing-communication.css',
  imports: [TranslatePipe, BackBar, FormField, KvSwitchDirective, PhoneNumber],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export default class MarketingCommunicationComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  protected readonly loadedUser = this.accounts.loadedUser;
  private readonly user = this.accounts.user;
  protected readonly isDoctor = computed(() => !!this.user()?.doctorProfile);
  protected readonly email = computed(() => this.user()?.emails?.[0]?.address ?? '');
  private readonly storedPhone = computed(() => phoneOf(this.user()));

  private readonly canReceiveDynamicQuestions = methodResource(
    'doctorCanReceiveDynamicQuestions',
    () => {
      const { _id, doctorProfile } = this.user() ?? {};
      // Only a doctor has arguments for this question. For other users, and until the record has
      // loaded, the result is null.
      return _id && doctorProfile ? [_id, doctorProfile.category ?? ''] : null;
    },
    { reloadOn: this.user },
  ).value;
  /** Never changes from true to false, so that a hidden option doesn't reappear while the page is open. */
  private readonly cannotReceiveDynamicQuestions = linkedSignal<boolean | undefined, boolean | undefined>({
    source: this.canReceiveDynamicQuestions,
    // Undefined means that the answer isn't known yet. Once the value is true, the first operand
    // keeps it: the answers true, false, true give false, true, true.
    computation: (canReceive, earlier) =>
      earlier?.value || (canReceive === undefined ? undefined : !canReceive),
  });
  private readonly lacksDynamicQuestions = cachedForUser(
    'lacks-dynamic-questions',
    this.cannotReceiveDynamicQuestions,
  );
  protected readonly marketingCommunicationOptions = computed(() => {
    // An unknown answer counts as offered for a doctor, because only a true value hides the
    // option. Other users are offered it unless they have a patient profile.
    const isOffered = this.isDoctor() ? !this.lacksDynamicQuestions() : !this.user()?.patientProfile;
    return MarketingCommunicationOptions.filter(({ id }) => id !== 'dynamic' || isOffered);
  });
  /**
   * Leaves out the keys of a hidden option, so neither `hasConsentForAll` nor switching everything
   * on takes them into account.
   */
  private readonly shownKeys = computed(() =>
    this.marketingCommunicationOptions().flatMap((option) =>
      option.channels.map((channel) => consentKey(option, channel)),
    ),
  );

  private readonly stored = computed(() => this.user()?.marketingCommunicationOptions ?? []);
  /** The value of each switch: the user's choice while it is being saved, otherwise the stored value. */
  private readonly choices = new Map(
    allConsentKeys.map((key) => [
      key,
      optimisticValue(() => this.stored().includes(key), 'Preferințele nu au putut fi salvate.'),
    ]),
  );
  /**
   * Starts with the stored keys, which keeps their order, and adds newly chosen ones; the set
   * removes the overlap. A stored key that isn't in `allConsentKeys` has no entry in `choices` and
   * drops out.
   */
  private readonly consents = computed(() =>
    [...new Set([...this.stored(), ...allConsentKeys])].filter((key) => this.choices.get(key)?.value()),
  );
  protected readonly hasConsentForAll = computed(() =>
    this.shownKeys().every((key) => this.consents().includes(key)),
  );

  protected hasConsent(option: MarketingCommunicationOption, channel: NotificationChannel): boolean {
    return this.consents().includes(consentKey(option, channel));
  }

  /** Without a phone number, an SMS switch can only be switched off. */
  protected canChange(option: MarketingCommunicationOption, channel: NotificationChannel): boolean {
    return channel.id !== 'sms' || !!this.storedPhone() || this.hasConsent(option, channel);
  }

  protected changeConsent(option: MarketingCommunicationOption, channel: NotificationChannel): void {
    // Must be read before `save`, which may change what `hasConsent` returns.
    const isToggled = !this.hasConsent(option, channel);
    this.analytics.segmentTrack('Consent Toggle', { option: option.id, isToggled, channel: channel.id });
    this.save([consentKey(option, channel)], isToggled);
  }

  protected changeConsentForAll(): void {
    this.analytics.segmentTrack('Consent Toggle', { option: 'all', isToggled: true });
    // With no others, the list sent consists of exactly the keys shown on the page.
    this.save(this.shownKeys(), true, () => []);
  }

  protected readonly showPhoneSaved = () =>
    this.toasts.success(
      `${this.translate.instant('Numărul de telefon a fost actualizat cu succes')}.`,
      `${this.translate.instant('Număr de telefon actualizat')}!`,
    );

  /**
   * Sends the unchanged consents plus, if given, the changed ones. With A and B switched on,
   * adding C sends A, B, C, and removing A sends B. `others` is a function, so it is evaluated
   * when the arguments are built and includes other choices that are still being saved.
   */
  private save(
    changed: readonly ConsentKey[],
    isGiven: boolean,
    others = () => this.consents().filter((key) => !changed.includes(key)),
  ): void {
    const userId = this.user()!._id;
    // Takes the place of the new choice when `withEdits` is false: the changed keys are then
    // included only if the record already holds all of them.
    const isStored = () => changed.every((key) => this.stored().includes(key));
    const saving = this.connection.callFromRecords('updateMarketingCommunicationOptions', (withEdits) => [
      userId,
      (withEdits ? isGiven : isStored()) ? [...others(), ...changed] : others(),
    ]);
    // One request covers all changed keys. Each switch follows the same promise on its own, so
    // they all share its outcome.
    changed.forEach((key) => void this.choices.get(key)!.save(isGiven, saving));
  }
}
