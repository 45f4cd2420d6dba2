/*
 * Derives from the user record, the feature flags and the doctor's fees what the template needs to
 * list the entries of a doctor's profile. The badge signals are true while something is still to
 * be filled in, and turn off by themselves when the record changes.
 */
import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { Loader } from '@app/kit/loader';
import { cachedFlag } from '@app/services/feature-flag';
import { ownFees } from '@app/services/own-doctor';
import type { User } from '@model/records/user';
import { doctorDocumentsComplete } from '@model/rules/documents';
import { MEDICAL_IMAGING_RESTRICTED_VISIBILITY } from '@model/tables/specialties';
import { HelpButton } from '@app/kit/help-button';
import { ProfileEntry } from './profile-entry';

@Component({
  selector: 'doctor-entries',
  templateUrl: './doctor-entries.html',
  styleUrl: './profile-groups.css',
  imports: [DecimalPipe, RouterLink, HelpButton, Loader, ProfileEntry],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class DoctorEntries {
  readonly user = input.required<User>();
  /**
   * Render this component only for users with a doctor profile. The `!` merely satisfies the type
   * checker, and the computed values below would throw without a profile.
   */
  protected readonly profile = computed(() => this.user().doctorProfile!);

  protected readonly doctorDocumentsFlag = cachedFlag('doctorsDocumentsFlag');
  protected readonly videoMeetingsFlag = cachedFlag('videoMeetingsFlag');

  protected readonly interpretsMedicalTests = computed(
    () => !MEDICAL_IMAGING_RESTRICTED_VISIBILITY.includes(this.profile().category ?? ''),
  );
  /**
   * A missing list and an empty one both show the badge; a single test is enough to remove it.
   */
  protected readonly showMedicalAnalysisBadge = computed(() => !this.profile().medicalTests?.length);
  protected readonly showDocumentsBadge = computed(() => !doctorDocumentsComplete(this.profile()));
  protected readonly fees = ownFees().value;
}
