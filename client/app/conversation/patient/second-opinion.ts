import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { liveQuery } from '@app/data/collection';
import { Users } from '@app/data/collections';
import { subscribeTo } from '@app/data/subscribe-to';
import { DoctorPortrait } from '@app/doctor-profile/doctor-portrait';
import { TranslatePipe } from '@app/i18n/translate.pipe';
import { TranslateService } from '@app/i18n/translate.service';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { shownTitle } from '@app/pipes/specialty-line.pipe';
import type { DoctorProfile } from '@model/records/doctor-profile';
import type { User } from '@model/records/user';
import { doctorsOf } from '@model/rules/question-doctors';
import { NgOptionTemplateDirective, NgSelectComponent } from '@ng-select/ng-select';
import { ConversationStore } from '../conversation-store';
import { SecondOpinionCheckout } from './second-opinion-checkout';

/** The patient asks another doctor the same question. */
@Component({
  selector: 'second-opinion',
  templateUrl: './second-opinion.html',
  styleUrls: ['./patient-panel.css', './second-opinion.css'],
  imports: [
    DisplayNamePipe,
    DoctorPortrait,
    FormsModule,
    NgOptionTemplateDirective,
    NgSelectComponent,
    NgTemplateOutlet,
    SecondOpinionCheckout,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SecondOpinion {
  private readonly store = inject(ConversationStore);
  private readonly translate = inject(TranslateService);

  protected readonly selectedDoctor = signal<User | undefined>(undefined);
  protected readonly isCheckingOut = signal(false);

  /** The doctors are asked for once the patient looks for one. */
  protected readonly isWanted = signal(false);
  private readonly subscription = subscribeTo('duplicateQuestionDoctors', () =>
    this.isWanted() ? [] : null,
  );
  protected readonly isLoading = computed(() => this.isWanted() && !this.subscription.ready());
  private readonly onlineDoctors = liveQuery(
    Users,
    ({ _id, roles, doctorProfile }) =>
      roles?.includes('doctor') &&
      doctorProfile?.status === 'green' &&
      !doctorsOf(this.store.question()).includes(_id),
  );
  protected readonly doctors = computed(() =>
    this.isLoading() || !this.isWanted() ? [] : this.onlineDoctors(),
  );

  protected readonly doctorGroupBy = ({ doctorProfile }: User): string => doctorProfile?.category ?? '';

  protected detailsOf(profile: DoctorProfile): string {
    const details = [profile.category, shownTitle(profile), profile.supraCategory, profile.about];
    return details
      .filter(Boolean)
      .map((detail) => this.translate.instant(detail))
      .join(', ');
  }

  protected readonly doctorListSearch = (term: string, { _id, doctorProfile }: User): boolean => {
    const wanted = term.toLowerCase();
    const { firstName, lastName, summary, category, titleCategory, supraCategory, about } =
      doctorProfile ?? {};
    const texts = [
      firstName,
      lastName,
      summary?.specialty,
      summary?.title,
      category,
      titleCategory,
      supraCategory,
      about,
    ];
    return _id.toLowerCase() === wanted || texts.some((text) => text?.toLowerCase().includes(wanted));
  };
}
