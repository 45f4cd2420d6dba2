import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { Users } from '@app/data/collections';
import { KvTooltipDirective } from '@app/kit/tooltip/tooltip';
import { listedUsers } from '@model/rules/panel-lists';
import { FreeQuestionCodeComponent } from '../codes/free-question-code';
import { panelList } from '../shared/panel-list';
import { PanelRow, PanelTable } from '../shared/panel-table';
import { UserNotifyComponent } from '../shared/user-notify';
import { AmbassadorFeatureComponent } from './ambassador-feature';
import { BulkContactSyncComponent } from './bulk-contact-sync';
import { ContactSyncComponent } from './contact-sync';
import { DoctorCommitTransferComponent } from './doctor-commit-transfer';
import { FreeCharactersFeatureComponent, FreePriorityFeatureComponent } from './free-feature';
import { UserDeleteComponent } from './user-delete';
import { UserDetailsComponent } from './user-details';
import { UserImpersonateComponent } from './user-impersonate';
import { UserRow } from './user-row';

/** The accounts of one role. */
@Component({
  selector: 'users-panel',
  template: `
    <h1 class="visually-hidden">Utilizatori</h1>
    <panel-table searchHint="Caută utilizator ..." [columns]="['Nume', 'Detalii', 'Acțiuni']">
      @if (contactRole(); as role) {
        <button
          type="button"
          class="ui icon button"
          kvTooltip="Sincronizare contacte"
          (click)="bulkContactSync.open(role)"
        >
          <i class="exchange icon" aria-hidden="true"></i>
        </button>
      }
      <tr *panelRow="let user of list" [userRow]="user" (opened)="open[$event](user._id)"></tr>
    </panel-table>
    <ambassador-feature #ambassador />
    <bulk-contact-sync #bulkContactSync />
    <contact-sync #contactSync />
    <doctor-commit-transfer #transfer />
    <free-characters-feature #freeCharacters />
    <free-priority-feature #freePriority />
    <free-question-code-generate #gift />
    <user-delete #deletion />
    <user-details #details />
    <user-impersonate #impersonate />
    <user-notify #notify />
    @let open =
      {
        ambassador: (id) => ambassador.open(id),
        contactSync: (id) => contactSync.open(id),
        delete: (id) => deletion.open(id),
        details: (id) => details.open(id),
        freeCharacters: (id) => freeCharacters.open(id),
        freePriority: (id) => freePriority.open(id),
        gift: (id) => gift.showModal(id),
        impersonate: (id) => impersonate.open(id),
        notify: (id) => notify.open(id),
        transfer: (id) => transfer.open(id),
      };
  `,
  imports: [
    KvTooltipDirective,
    PanelRow,
    PanelTable,
    UserRow,
    AmbassadorFeatureComponent,
    BulkContactSyncComponent,
    ContactSyncComponent,
    DoctorCommitTransferComponent,
    FreeCharactersFeatureComponent,
    FreePriorityFeatureComponent,
    FreeQuestionCodeComponent,
    UserDeleteComponent,
    UserDetailsComponent,
    UserImpersonateComponent,
    UserNotifyComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class UsersPanelComponent {
  protected readonly list = panelList({
    filters: {
      role: { choices: { patient: 'Pacienți', doctor: 'Doctori', admin: 'Admini' }, fallback: 'patient' },
      activated: {
        choices: { false: 'Dezactivați', true: 'Activați' },
        fallback: 'false',
        isOptional: true,
        isOffered: ({ role }) => role === 'doctor',
      },
      patientType: {
        choices: { all: 'Toți', ambassadors: 'Ambasadori' },
        fallback: 'all',
        isOptional: true,
        isOffered: ({ role }) => role === 'patient',
      },
    },
    publication: 'users',
    args: ({ role, activated, patientType, search }, skip, limit) => [
      role,
      activated,
      patientType,
      search,
      skip,
      limit,
    ],
    count: 'usersCount',
    countArgs: ({ role, search, activated, patientType }) => [role, search, activated, patientType],
    records: Users,
    // The administrator is always here, and the dialogs bring others.
    belongs: (user, filter) => listedUsers(filter)(user),
  });

  /** Whose contacts the e-mail service knows. */
  protected readonly contactRole = computed(() => {
    const { role } = this.list.chosen();
    return role === 'admin' ? undefined : role;
  });
}
