import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { rememberedForUser } from '@app/services/remembered-for-user';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { BackBar } from '@app/kit/back-bar';
import { FormField } from '@app/kit/form/form-field';
import { textControl } from '@app/kit/form/form-rules';
import { followRecord, valueOf } from '@app/kit/form/form-value';
import { KvSwitchDirective } from '@app/kit/switch';
import { Toasts } from '@app/kit/toast/toasts';
import { Accounts } from '@app/data/accounts';
import { createOnce } from '@app/data/create-once';
import { PlatformConnection } from '@app/data/platform-connection';
import { AnalyticsService } from '@app/services/analytics.service';
import type { ConsentKey } from '@model/records/user';
import { PhoneRegex } from '@model/tables/limits';
import {
  consentKey,
  MarketingCommunicationOption,
  MarketingCommunicationOptions,
  NotificationChannel,
} from '@model/tables/notification-options';
import { storedChoice } from '@app/services/stored-choice';
import { userAction } from '@app/services/user-action';

/** Of what a patient or a doctor is told by e-mail and by SMS, and the number that the SMS go to. */
@Component({
  selector: 'marketing-communication',
  templateUrl: './marketing-communication.html',
  styleUrl: './marketing-communication.css',
  imports: [ReactiveFormsModule, TranslatePipe, BackBar, FormField, KvSwitchDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MarketingCommunicationComponent {
  private readonly accounts = inject(Accounts);
  private readonly analytics = inject(AnalyticsService);
  private readonly connection = inject(PlatformConnection);
  private readonly toasts = inject(Toasts);
  private readonly translate = inject(TranslateService);

  protected readonly user = this.accounts.user;
  protected readonly isDoctor = computed(() => !!this.user()?.doctorProfile);
  protected readonly email = computed(() => this.user()?.emails?.[0]?.address ?? '');
  /** The stored number, not the one being typed, opens the SMS switches. */
  protected readonly phone = computed(
    () => (this.user()?.doctorProfile ?? this.user()?.patientProfile)?.phone ?? '',
  );

  protected readonly contactForm = new FormGroup({
    phone: textControl(Validators.pattern(PhoneRegex)),
  });
  protected readonly typedPhone = valueOf(this.contactForm.controls.phone);

  private readonly isRefusedDynamicQuestions = signal<boolean | undefined>(undefined);
  private readonly lacksDynamicQuestions = rememberedForUser(
    'lacks-dynamic-questions',
    this.isRefusedDynamicQuestions,
  );
  protected readonly marketingCommunicationOptions = computed(() => {
    const isOffered = this.isDoctor() ? !this.lacksDynamicQuestions() : !this.user()?.patientProfile;
    return MarketingCommunicationOptions.filter(({ id }) => id !== 'dynamic' || isOffered);
  });
  private readonly shownKeys = computed(() =>
    this.marketingCommunicationOptions().flatMap((option) =>
      option.channels.map((channel) => consentKey(option, channel)),
    ),
  );

  private readonly userOptions = storedChoice<readonly ConsentKey[]>(
    () => this.user()?.marketingCommunicationOptions ?? [],
  );
  protected readonly hasConsentForAll = computed(() =>
    this.shownKeys().every((key) => this.userOptions.value().includes(key)),
  );

  constructor() {
    followRecord(this.contactForm, () => ({ phone: this.phone() }));
    effect(() => {
      const user = this.user();
      if (user?.doctorProfile)
        untracked(() => this.askForDynamicQuestions(user._id, user.doctorProfile!.category));
    });
  }

  protected hasConsent(option: MarketingCommunicationOption, channel: NotificationChannel): boolean {
    return this.userOptions.value().includes(consentKey(option, channel));
  }

  /** Without a number nobody can ask for SMS, but everybody can call them off. */
  protected canChange(option: MarketingCommunicationOption, channel: NotificationChannel): boolean {
    return channel.id !== 'sms' || !!this.phone() || this.hasConsent(option, channel);
  }

  protected changeConsent(option: MarketingCommunicationOption, channel: NotificationChannel): void {
    const isToggled = !this.hasConsent(option, channel);
    this.analytics.segmentTrack('Consent Toggle', { option: option.id, isToggled, channel: channel.id });
    const key = consentKey(option, channel);
    const others = this.userOptions.value().filter((other) => other !== key);
    this.save(isToggled ? [...others, key] : others);
  }

  protected changeConsentForAll(): void {
    this.analytics.segmentTrack('Consent Toggle', { option: 'all', isToggled: true });
    this.save(this.shownKeys());
  }

  protected readonly updateContactInfo = userAction(async () => {
    const { phone } = this.contactForm.getRawValue();
    const method = this.isDoctor() ? 'updateDoctorPhoneNumber' : 'updatePatientPhoneNumber';
    await createOnce(
      () => this.connection.call(method, phone, this.user()!._id),
      () => this.phone() === phone,
    );
    if (this.typedPhone() === phone) this.contactForm.markAsPristine();
    this.toasts.success(
      `${this.translate.instant('Numărul de telefon a fost actualizat cu succes')}.`,
      `${this.translate.instant('Număr de telefon actualizat')}!`,
    );
  });

  private save(options: ConsentKey[]): void {
    const saving = this.connection.call('updateMarketingCommunicationOptions', this.user()!._id, options);
    void this.userOptions.save(options, saving);
  }

  private askForDynamicQuestions(userId: string, category = ''): void {
    this.connection.call('doctorCanReceiveDynamicQuestions', userId, category).then(
      // Once gone, the option stays away while the user is here.
      (canReceive) => this.isRefusedDynamicQuestions.update((isRefused) => isRefused || !canReceive),
      (error: unknown) => console.warn('Not known whether dynamic questions may come', error),
    );
  }
}
