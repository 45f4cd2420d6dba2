import { ChangeDetectionStrategy, Component, computed, Directive, inject, signal } from '@angular/core';
import { currentTime } from '@app/data/clock';
import { Users } from '@app/data/collections';
import { PlatformConnection } from '@app/data/platform-connection';
import { BusyDirective } from '@app/kit/busy';
import { FormField } from '@app/kit/form/form-field';
import { KV_MODAL } from '@app/kit/modal/modal';
import { Toasts } from '@app/kit/toast/toasts';
import type { PatientProfile } from '@model/records/user';
import { monthsAfter } from '@model/rules/months-after';
import { homeDay, homeDayKey } from '@model/rules/time-zones';
import { UserHeading } from '../shared/user-heading';
import { UserDialog } from '../shared/user-dialog';

const inOneYear = () => monthsAfter(currentTime(), 12);

/** The base class of dialogs that give a patient a paid feature for free until a date. */
@Directive()
abstract class FreeFeatureDialog extends UserDialog {
  private readonly toasts = inject(Toasts);
  protected readonly connection = inject(PlatformConnection);

  protected abstract readonly texts: { title: string; name: string };
  protected abstract expiryDateOf(profile: PatientProfile): Date | null | undefined;
  /** Switches the feature on until a date, or off if `until` is null. Resolves with true if the feature is on. */
  protected abstract save(userId: string, until: Date | string | null): Promise<boolean>;

  protected readonly expiryDate = computed(() => this.storedDate(this.userId()));
  protected readonly chosen = signal<Date | string>('');
  protected readonly day = computed(() => {
    const chosen = this.chosen();
    return typeof chosen === 'string' ? chosen : homeDayKey(chosen);
  });
  protected readonly isPast = computed(() => this.day() && this.day() < homeDayKey(currentTime()));
  protected readonly homeDay = homeDay;

  override open(userId: string): void {
    this.chosen.set(this.storedDate(userId) ?? inOneYear());
    super.open(userId);
  }

  protected setExpiryDateOneYear(): void {
    this.chosen.set(inOneYear());
  }

  protected readonly toggle = this.action(async (userId, until: Date | string | null) => {
    const isOn = await this.save(userId, until);
    this.toasts.success(`${this.texts.name} este ${isOn ? 'ACITVĂ' : 'INACITVĂ'}!`);
  }, 'Funcția gratuită nu a putut fi schimbată.');

  private storedDate(userId: string | undefined): Date | undefined {
    const profile = Users.get(userId)?.patientProfile;
    return (profile && this.expiryDateOf(profile)) ?? undefined;
  }
}

const imports = [BusyDirective, FormField, UserHeading, ...KV_MODAL];

@Component({
  selector: 'free-characters-feature',
  templateUrl: './free-feature.html',
  styleUrl: './free-feature.css',
  imports,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FreeCharactersFeatureComponent extends FreeFeatureDialog {
  protected readonly texts = { title: 'Funcție caractere gratuită', name: 'Funcția caractere gratuite' };
  protected expiryDateOf = (profile: PatientProfile) => profile.freeCharactersFeatureExpiryDate;
  protected save = (userId: string, until: Date | string | null) =>
    this.connection.call('toggleFreeCharactersFeature', userId, until);
}

@Component({
  selector: 'free-priority-feature',
  templateUrl: './free-feature.html',
  styleUrl: './free-feature.css',
  imports,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class FreePriorityFeatureComponent extends FreeFeatureDialog {
  protected readonly texts = { title: 'Funcție prioritate gratuită', name: 'Funcția prioritate gratuită' };
  protected expiryDateOf = (profile: PatientProfile) => profile.freePriorityFeatureExpiryDate;
  protected save = (userId: string, until: Date | string | null) =>
    this.connection.call('toggleFreePriorityFeature', userId, until);
}
