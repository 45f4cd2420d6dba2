/*
 * Shows one user as a table row, with labels that follow the user's record, the chats and the
 * clock. Clicks on labels don't open anything here: the row emits the name of a dialog, and the
 * panel around it opens that dialog for this user. Two switches for doctors call the server
 * directly.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { liveTime } from '@app/data/clock';
import { PlatformConnection } from '@app/data/platform-connection';
import { DoctorPortrait } from '@app/kit/doctor-portrait';
import { clipboard } from '@app/kit/clipboard';
import { IconButton } from '@app/kit/icon-button';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { DisplayNamePipe } from '@app/pipes/display-name.pipe';
import { ProfilePicturePipe } from '@app/pipes/profile-picture.pipe';
import type { User } from '@model/records/user';
import { questionsPanelQuery } from '../shared/questions-panel-query';
import { RowLabels } from '../shared/row-labels';
import { StoredSwitch } from '../stored-switch';
import { openChatOf } from './user-chat';
import { accountLabels, dayAndTime, identityLabels, noteLabel, UserDialogName } from './user-labels';

@Component({
  selector: 'tr[userRow]',
  templateUrl: './user-row.html',
  styleUrl: './user-row.css',
  imports: [
    IconButton,
    RouterLink,
    DisplayNamePipe,
    DoctorPortrait,
    KvTooltipDirective,
    ProfilePicturePipe,
    RowLabels,
    StoredSwitch,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UserRow {
  private readonly connection = inject(PlatformConnection);
  private readonly copy = clipboard();

  readonly user = input.required<User>({ alias: 'userRow' });
  readonly opened = output<UserDialogName>();

  protected readonly questionsPanelQuery = questionsPanelQuery;
  protected readonly role = computed(() => this.user().roles?.[0]);
  /**
   * Uses the same lookup as the chat dialog, so "Deschide conversația" appears just when a click
   * would go straight to the chat.
   */
  protected readonly identity = computed(() => identityLabels(this.user(), !!openChatOf(this.user()._id)));
  protected readonly note = computed(() => [noteLabel(this.user())]);
  private readonly now = liveTime();
  /**
   * The only label list that reads the clock, so a tick doesn't recompute the identity labels or
   * the note.
   */
  protected readonly account = computed(() => accountLabels(this.user(), this.now()));
  protected readonly contactedAt = computed(() => {
    const date = this.user().doctorProfile?.onboarding?.updatedAt;
    return date && dayAndTime(date);
  });

  protected copyId(): void {
    void this.copy(this.user()._id, 'UserID copied to clipboard');
  }

  /**
   * An arrow function keeps `this` when the template hands it over as a value.
   */
  protected readonly toggleDoctorOnboardingStatus = (doctorId: string, status: boolean) =>
    this.connection.call('updateDoctorOnboardingStatus', doctorId, status);
  /**
   * Takes the doctor's id first like the handler above, but the server method expects the value
   * first.
   */
  protected readonly toggleForceShowContract = (doctorId: string, value: boolean) =>
    this.connection.call('updateForceShowContract', value, doctorId);
}
